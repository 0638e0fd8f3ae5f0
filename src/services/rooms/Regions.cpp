/*
 * Turns the list of regions into places to connect to: Of narrows it to a region, ForTalk picks
 * one that doesn't depend on the order of the list, and For makes a name and port of an entry.
 */
#include "services/rooms/Regions.h"

#include <algorithm>
#include <charconv>

namespace vorlan {

std::string RegionAddress::For(std::string_view accountsAddress, unsigned player) const {
    std::string host = Host;
    int port = Port > 0 ? Port : 443;
    if (host.empty()) {  // https://name:port/#fingerprint
        std::string_view place = accountsAddress.substr(accountsAddress.find("//") + 2);
        place = place.substr(0, place.find('/'));
        // Without a colon this is the end of the text. Nothing is left to parse then, and
        // from_chars leaves the port as it was.
        const size_t colon = std::min(place.rfind(':'), place.size());
        host = place.substr(0, colon);
        std::from_chars(place.data() + std::min(colon + 1, place.size()), place.data() + place.size(), port);
    }
    // From port 7350 with four ports, player 5 gets 7351.
    return host + ":" + std::to_string(port + int(player % unsigned(PortCount)));
}

std::vector<RegionAddress> Regions::Of(CloudRegionCode region) const {
    std::vector<RegionAddress> places;
    std::ranges::copy_if(All, std::back_inserter(places), [=](const auto& each) { return each.Region == region; });
    return places.empty() ? All : places;
}

// The list must not be empty, since the smallest entry is dereferenced.
const RegionAddress& Regions::ForTalk() const { return *std::ranges::min_element(All, {}, &RegionAddress::Region); }

}  // namespace vorlan
