#pragma once

#include <string>
#include <string_view>

// Texts in every script.
namespace vorlan {

std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
std::string CapitalOf(const std::string& letter);  // on a key, which has one: "ß" would become two
std::string InitCap(std::string_view text);        // the first letter alone
std::string ToTitleCase(std::string_view text);    // "hello big WORLD" becomes "Hello Big WORLD"

// What others call themselves, as it may be shown beside anything else: without line breaks and signs that nobody sees, and no
// longer than the accounts let a name be.
std::string OneLine(std::string_view text, int mostLetters = 64);

// What has no blanks, such as an ID or an address, however it was typed: keyboards add them, and so do texts that it is copied
// from.
std::string WithoutBlanks(std::string_view text);

bool EqualsIgnoreCase(std::string_view text, std::string_view other);
bool ContainsIgnoreCase(std::string_view text, std::string_view part);

}  // namespace vorlan
