#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <variant>

namespace vorlan {

// Small values that the game remembers on this device. Reads come from memory; Save writes all of them. Without a file
// they last as long as the engine.
class Preferences {
public:
    static Preferences& Current();

    void Open(std::filesystem::path file);  // an unreadable one is put aside, not overwritten
    bool Save() const;

    bool HasKey(std::string_view key) const { return values.contains(key); }
    std::string GetString(std::string_view key, std::string otherwise = "") const;
    int GetInt(std::string_view key, int otherwise = 0) const;
    float GetFloat(std::string_view key, float otherwise = 0) const;
    void SetString(std::string_view key, std::string value) {
        values.insert_or_assign(std::string(key), std::move(value));
    }
    void SetInt(std::string_view key, int value) { values.insert_or_assign(std::string(key), value); }
    void SetFloat(std::string_view key, float value) { values.insert_or_assign(std::string(key), value); }
    void DeleteKey(std::string_view key);

private:
    std::filesystem::path file;
    std::map<std::string, std::variant<std::string, int, float>, std::less<>> values;
};

}  // namespace vorlan
