#pragma once

#include "base/Describe.h"
#include "engine/objects/Component.h"

#include <functional>
#include <string>

namespace vorlan {

enum class ToastLocation { Top, Bottom };
VORLAN_DESCRIBE_ENUM(ToastLocation, Top, Bottom)

// Where short messages appear. The interface's library has the component for it.
class ToastContainer : public Component {
public:
    // Without a header there is only the text, without a click it just goes by.
    virtual void ShowMessage(const std::string& text, const std::string& header, std::function<void()> onClick) = 0;
};

}  // namespace vorlan
