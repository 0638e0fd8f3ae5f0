#pragma once

#include "base/JsonText.h"
#include "services/accounts/ServiceContent.h"

// What authors of content/services may get wrong. It stops the start with the file, the key and the reason.
namespace vorlan::accounts {

inline constexpr const char* CatalogueFile = "catalogue.service.json";
inline constexpr const char* StoresFile = "stores.service.json";
inline constexpr const char* TablesFile = "tables.service.json";
inline constexpr const char* TitleFile = "title.service.json";
inline constexpr const char* RulesFile = "rules.service.json";
inline constexpr const char* NewsFile = "news.service.json";

inline void Require(bool isGood, const char* file, const std::string& key, const std::string& reason) {
    if (!isGood) throw JsonError(std::string(file) + ": " + key + ": " + reason);
}

// A record that stands as a text within others.
template <class Record>
Record ReadAuthoredText(const char* file, const std::string& key, const std::string& text) {
    Record record;
    if (text.empty()) return record;
    JsonDocument document = ParseJson(std::string(file) + ": " + key, text);
    document.RefuseUnknownKeys = true;
    ReadJson(JsonPlace(document), record);
    return record;
}

void CheckContent(const ServiceContent& content);

}  // namespace vorlan::accounts
