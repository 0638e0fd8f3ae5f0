#pragma once

#include "engine/objects/Component.h"
#include "engine/pictures/Sprite.h"

#include <map>
#include <string>
#include <string_view>

namespace vorlan {

// The pictures of groups in charts.
class ChartManager : public Component {
public:
    static ChartManager* Instance() { return instance.Get(); }  // the latest

    std::map<std::string, Ref<Sprite>, std::less<>> chartGroups;  // by their names

    Sprite* GetSprite(std::string_view groupName) const;  // none for an unknown group

private:
    void OnCreate() override { instance = this; }

    static inline Ref<ChartManager> instance;
};

}  // namespace vorlan
