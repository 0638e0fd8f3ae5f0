#pragma once

#include "base/Describe.h"
#include "engine/objects/Component.h"

#include <functional>
#include <string>

namespace vorlan {

enum class ToastLocation { Top, Bottom };
VORLAN_DESCRIBE_ENUM(ToastLocation, Top, Bottom)

// A short message. All but the text may be missing.
struct Toast {
    std::string text;
    std::string header;
    std::function<void()> onClick;  // leads somewhere
    std::function<void()> onRefuse;
    std::function<bool()> isTrue;  // it goes as soon as this no longer holds
    float seconds = 0;             // until it goes anyway, if not as usual
};

// Where they appear. The interface's library has the component for it.
class ToastContainer : public Component {
public:
    virtual void ShowMessage(Toast toast) = 0;
    virtual void Clear() = 0;  // at once, but for questions
};

}  // namespace vorlan
