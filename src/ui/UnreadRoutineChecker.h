#pragma once

#include "engine/objects/Authored.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace vorlan {

enum class UnreadMessageType { None, Store, Talk };
VORLAN_DESCRIBE_ENUM(UnreadMessageType, None, Store, Talk)

// The badge of a button behind which something new waits.
struct UnreadRoutineChecker {
    bool hideByDefault = true;
    Ref<SceneObject> unreadIcon;
    UnreadMessageType unreadMessageType = UnreadMessageType::None;
    std::vector<std::string> unreadMessageIds;  // any of them

    // The rooms that know the messages fill these in.
    static inline std::map<UnreadMessageType, std::function<bool(const std::string& id)>> HasUnreadMessage;

    bool CheckForUnreadMessages() const;
    void Start() {
        if (hideByDefault) ShowUnreadIcon(false);
    }
    void Update(double now);  // in every frame; looks again from time to time
    void ShowUnreadIcon(bool visible);

private:
    double nextCheck = 0;
};
VORLAN_DESCRIBE(UnreadRoutineChecker, (), (hideByDefault, unreadIcon, unreadMessageType, unreadMessageIds))

}  // namespace vorlan
