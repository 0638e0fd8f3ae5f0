#pragma once

#include <string>

namespace vorlan {

namespace sim {
struct AbstractGameType;
}  // namespace sim

// A game type as players read of it in rooms. Its texts stand below "menu.room.gamemodes.", by its name.
class AbstractGameTypeAsset {
public:
    explicit AbstractGameTypeAsset(const sim::AbstractGameType& type) : type(type) {}

    std::string IconText() const { return Text("icon"); }
    std::string LocalizedName() const { return Text("name"); }
    std::string LocalizedDesciption() const { return Text("text"); }

private:
    std::string Text(std::string_view key) const;

    const sim::AbstractGameType& type;
};

}  // namespace vorlan
