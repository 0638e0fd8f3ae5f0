#pragma once

#include "engine/platform/StoredRecord.h"
#include "services/accounts/PlayerRecords.h"

namespace vorlan {

// A record among the texts that the service keeps for a player or a fighter.
template <class Record>
Record ReadText(const accounts::UserData& data, const char* key, Record otherwise = {}) {
    const auto found = data.find(key);
    return found == data.end() ? otherwise : ReadStored<Record>(key, found->second.Value).value_or(otherwise);
}

}  // namespace vorlan
