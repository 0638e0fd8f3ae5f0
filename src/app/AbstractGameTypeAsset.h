#pragma once

#include "app/SimAssetHolder.h"

#include <string>
#include <string_view>

namespace vorlan {

namespace sim {
struct AbstractGameType;
}  // namespace sim

// A game type as players read of it in rooms. Its texts stand below "menu.room.gamemodes.", by its name, and
// may tell its lives as "{0}" and its minutes as "{1}".
class AbstractGameTypeAsset : public SimAssetHolder {
public:
    explicit AbstractGameTypeAsset(const sim::AbstractGameType& type);

    std::string IconText() const { return Text("icon"); }
    std::string LocalizedName() const { return Text("name"); }
    std::string LocalizedDesciption() const { return Text("text"); }

private:
    std::string Text(std::string_view key) const;

    const sim::AbstractGameType& type;
};

}  // namespace vorlan
