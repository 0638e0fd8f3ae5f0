/*
 * Merges two JSON records that both grew out of an earlier one. MergeTexts parses the three texts
 * and hands them to Merge, which goes down the objects key by key and calls itself for what both
 * sides hold. Numbers go to Add, which applies both differences, and lists to MergeLists, which
 * pairs entries by id and returns to Merge for each pair. A null pointer stands for an earlier
 * value that isn't there.
 */
#include "services/accounts/MergedText.h"

#include <boost/json.hpp>

#include <algorithm>
#include <limits>
#include <string>
#include <unordered_map>

namespace vorlan::accounts {

using JsonValue = boost::json::value;

static JsonValue Merge(const JsonValue* before, const JsonValue& after, const JsonValue& now);

static const JsonValue* Find(const JsonValue* record, std::string_view key) {
    return record && record->is_object() ? record->get_object().if_contains(key) : nullptr;
}

// By what the entries of a list are told apart; none for plain values.
static const JsonValue* IdOf(const JsonValue& entry) {
    for (const char* key : {"ItemId", "Character", "StoreType"})
        if (const JsonValue* id = Find(&entry, key)) return id;
    return nullptr;
}

// A list's entries by their ids. Looking for each in the whole list would take a long one seconds, and everybody waits.
using Entries = std::unordered_map<std::string, const JsonValue*>;

static Entries EntriesOf(const JsonValue* list) {
    Entries entries;
    if (!list || !list->is_array()) return entries;
    // Ids are compared as JSON text, so the number 1 and the text "1" stay apart. Where an id
    // stands twice, the first entry counts. The pointers lead into the list, which has to outlive
    // the map.
    for (const JsonValue& entry : list->get_array())
        if (const JsonValue* id = IdOf(entry)) entries.emplace(boost::json::serialize(*id), &entry);
    return entries;
}

static const JsonValue* FindEntry(const Entries& entries, const JsonValue& id) {
    const auto found = entries.find(boost::json::serialize(id));
    return found == entries.end() ? nullptr : found->second;
}

static JsonValue MergeLists(const JsonValue* before, const JsonValue& after, const JsonValue& now) {
    const Entries oldOnes = EntriesOf(before), ownOnes = EntriesOf(&after), theirOnes = EntriesOf(&now);
    boost::json::array merged;
    for (const JsonValue& theirs : now.get_array()) {
        const JsonValue* id = IdOf(theirs);
        // An entry without an id can't be paired, so the whole list is then taken from `after`.
        if (!id) return after;
        const JsonValue *old = FindEntry(oldOnes, *id), *own = FindEntry(ownOnes, *id);
        if (own) merged.push_back(Merge(old, *own, theirs));
        else if (!old) merged.push_back(theirs);  // it is new there, and not gone here
    }
    for (const JsonValue& own : after.get_array()) {
        const JsonValue* id = IdOf(own);
        // What the old list had and theirs lacks was removed there, and stays away even if it was
        // changed here.
        if (!id || (!FindEntry(theirOnes, *id) && !FindEntry(oldOnes, *id))) merged.push_back(own);
    }
    return merged;
}

static JsonValue Add(const JsonValue* before, const JsonValue& after, const JsonValue& now) {
    constexpr double Most = std::numeric_limits<int32_t>::max();  // all that games can read of whole numbers
    // If 10 became 15 here and 12 there, this gives 12 + 15 - 10 = 17.
    const double sum = now.to_number<double>() + after.to_number<double>() - (before ? before->to_number<double>() : 0);
    const bool isWhole = after.is_int64() && now.is_int64() && (!before || before->is_int64());
    if (isWhole) return int64_t(std::clamp(sum, 0.0, Most));
    return std::max(0.0, sum);
}

static JsonValue Merge(const JsonValue* before, const JsonValue& after, const JsonValue& now) {
    // Without an earlier value, equal ones count as one change: 5 and 5 stay 5, where Add would
    // make 10.
    if (before ? after == *before : after == now) return now;
    if (before && before->is_null()) before = nullptr;
    if (after.is_number() && now.is_number() && (!before || before->is_number())) return Add(before, after, now);
    if (after.is_array() && now.is_array()) return MergeLists(before, after, now);
    if (!after.is_object() || !now.is_object()) return after;
    // As this starts from theirs, a key that is missing only here stays, and one that is missing
    // only there is put back below.
    JsonValue merged = now;
    for (const auto& [key, own] : after.get_object()) {
        const JsonValue* theirs = Find(&now, key);
        merged.get_object()[key] = theirs ? Merge(Find(before, key), own, *theirs) : own;
    }
    return merged;
}

std::string MergeTexts(const std::string& before, const std::string& after, const std::string& now) {
    if (after == before) return now;
    boost::json::error_code unreadable;
    // A text that can't be parsed becomes null, in which no key is found, so whatever both sides
    // hold is merged as if it had no earlier value.
    const JsonValue old = boost::json::parse(before, unreadable);
    const JsonValue own = boost::json::parse(after, unreadable), theirs = boost::json::parse(now, unreadable);
    if (!own.is_object() || !theirs.is_object()) return after;
    return boost::json::serialize(Merge(&old, own, theirs));
}

}  // namespace vorlan::accounts
