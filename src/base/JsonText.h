#pragma once

#include "base/Json.h"

// Records as texts: so they travel, and so they are kept.
namespace vorlan {

template <class Record>
Record ParseRecord(std::string name, std::string text) {  // throws JsonError
    Record record;
    ReadJson(JsonPlace(ParseJson(std::move(name), std::move(text))), record);
    return record;
}

template <class Record>
std::string ToJsonText(const Record& record) {
    return boost::json::serialize(WriteJson(record));
}

}  // namespace vorlan
