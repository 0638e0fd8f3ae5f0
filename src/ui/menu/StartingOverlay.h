#pragma once

#include "app/DebuggableComponent.h"

#include <functional>

namespace vorlan {

// Covers the menu while a match is looked for. If none begins in time, it says so and gives the menu back.
class StartingOverlay : public DebuggableComponent {
public:
    void Begin(const std::function<void()>& search);
    void Fail();

private:
    void OnEnable() override;
    Routine CRGiveUp();
};

}  // namespace vorlan
