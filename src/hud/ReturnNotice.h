#pragma once

#include "engine/canvas/Label.h"
#include "sim/records/EntityRef.h"

namespace vorlan {

// Tells whoever has lost a life who struck him last, and when he returns.
class ReturnNotice : public Component {
public:
    Ref<Label> back;
    Ref<Label> felledBy;

private:
    void OnFrame() override;
    void RememberStriker(const sim::Frame& frame, const sim::Character& player);

    sim::EntityRefCharacter lastStriker = sim::EntityRefCharacter::None();
    std::string felled;  // says who he was, since he may be gone or another one soon
};

}  // namespace vorlan
