#pragma once

#include "app/DebuggableComponent.h"

#include <map>
#include <string>

namespace vorlan {

// A message that somebody has sent to this device.
struct PushMessage {
    std::string From;
    std::map<std::string, std::string> Data;
    std::string Title, Body;  // of what players are to read; empty for none
};

// Lets the service send messages to this device, and shows those that come while the game runs. The system tells token and
// messages; desktops have neither.
class PlayFabPushNotificationManager : public DebuggableComponent {
public:
    void OnTokenReceived(const std::string& token);
    static void OnMessageReceived(const PushMessage& message);

private:
    Routine CRRegisterForPush(std::string token);

    RoutineHandle registration;
};

}  // namespace vorlan
