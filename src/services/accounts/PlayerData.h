#pragma once

#include "base/JsonText.h"
#include "services/accounts/Transaction.h"

// The records that the service keeps for a player to read: "General" with the chest slots, "StoreInformation" with what he
// has bought today, and "StoreInfo" with his sales.
namespace vorlan::accounts {

std::string ReadOnlyText(Transaction& call, const char* key);
void WriteReadOnlyText(Transaction& call, const char* key, const std::string& text);

template <class Record>
Record ReadOnlyData(Transaction& call, const char* key) {
    return ParseRecord<Record>(key, ReadOnlyText(call, key));
}

template <class Record>
void WriteReadOnlyData(Transaction& call, const char* key, const Record& record) {
    WriteReadOnlyText(call, key, ToJsonText(record));
}

inline constexpr const char* GeneralKey = "General";
inline constexpr const char* StoreInformationKey = "StoreInformation";
inline constexpr const char* SalesKey = "StoreInfo";

// To be called whenever somebody has written something of his own. Accounts may come in thousands, so each of them keeps
// little: its oldest events and reports make way, and then the writer is refused. A game never gets there. Whoever had fought
// in a match with others before this held for everybody may go on as he was used to.
void KeepLittle(Transaction& call);

}  // namespace vorlan::accounts
