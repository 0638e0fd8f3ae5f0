#pragma once

#include "app/StoredFlag.h"
#include "match/view/CharacterEventHandler.h"
#include "sim/records/HFSMAgent.h"

// What a bot thinks, drawn over the match, for developers: in development builds alone, and never in matches of
// strangers. The switch is for all bots, "debug" for those of one template.
namespace vorlan {

inline constexpr StoredFlag ShowBotThoughts{"ShowBotThoughts"};

// A line to where the bot wants to go: red to its opponent, else yellow.
class CharacterAIController : public DebuggableComponent {
private:
    void OnCreate() override;
    void OnGui(DeveloperGui& gui) override;

    Ref<CharacterEventHandler> characterEventHandler;
};

// Its way back to the arena as it has planned it, and the place to which that leads.
class CharacterBotRecoveryDebug : public DebuggableComponent {
private:
    void OnCreate() override;
    void OnGui(DeveloperGui& gui) override;

    Ref<CharacterEventHandler> eventHandler;
};

// The states of its graph that it is in, from the outermost on, and for how many seconds.
class HFSMDebugComponent : public DebuggableComponent {
public:
    sim::EntityRef EntityRef() const;  // none without a view
    std::string HFSMGuid() const;      // of the graph, empty while it has none

private:
    void OnCreate() override;
    void OnGui(DeveloperGui& gui) override;

    Ref<EntityTemplateRoot> _templateRoot;
    sim::HFSMData _hfsmData{};
};

}  // namespace vorlan
