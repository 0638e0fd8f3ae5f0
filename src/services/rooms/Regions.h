#pragma once

#include "services/rooms/Room.h"

namespace vorlan {

// The services between players have these numbers at every server.
enum class GameServiceNumber : uint32_t { Rooms = 1, Chat = 2 };

// Where players of a region meet.
struct RegionAddress {
    CloudRegionCode Region = CloudRegionCode::eu;
    std::string Host;       // empty for the one that keeps the accounts, and the port in its address if that has one
    int32_t Port = 0;       // the first one
    int32_t PortCount = 1;  // all lead to the same rooms; players spread over them

    // One of them, as "name:port". The accounts' address is as their server prints it.
    std::string For(std::string_view accountsAddress, unsigned player) const;
};
VORLAN_DESCRIBE(RegionAddress, (), (Region, Host, Port, PortCount))

// The accounts service tells all players about them under this key of its title data.
struct Regions {
    static constexpr const char* Key = "REGIONS";
    std::vector<RegionAddress> All;

    // Where players of one meet; everywhere for none, and for one without a place.
    std::vector<RegionAddress> Of(CloudRegionCode region) const;
    // Where everybody talks, whichever server tells them and in which order.
    const RegionAddress& ForTalk() const;
};
VORLAN_DESCRIBE(Regions, (), (All))

}  // namespace vorlan
