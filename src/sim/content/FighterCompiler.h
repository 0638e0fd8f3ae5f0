#pragma once

#include "sim/content/AuthoredFighter.h"
#include "sim/content/Content.h"

namespace vorlan::sim {

// Turns what an author says of a fighter or a creature into the assets of the simulation: its states, their attacks,
// the graph that leads from one to the next, and what its bots know of it.
class FighterCompiler {
public:
    explicit FighterCompiler(AssetList& assets) : assets(assets) {}

    // States that several fighters share come before these.
    void AddStateGroup(const JsonPlace& file);
    void AddFighter(const JsonPlace& file);

private:
    template <class Asset>
    Asset& Make(std::string guid);
    std::string CompileState(const JsonPlace& place, const std::string& owner, AuthoredState& state);
    std::vector<const AuthoredState*> CollectStates(const AuthoredFighter& fighter) const;
    void AddCreature(const JsonPlace& file, const AuthoredFighter& fighter);
    void AddPlayer(const JsonPlace& file, const AuthoredFighter& fighter);
    void FillCharacter(const JsonPlace& file, const AuthoredFighter& fighter, CharacterData& data);

    AssetList& assets;
    std::map<std::string, AuthoredStateGroup> groups;
    std::map<const AuthoredState*, std::string> guids;
};

}  // namespace vorlan::sim
