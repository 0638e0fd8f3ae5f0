#pragma once

#include "app/DebuggableComponent.h"
#include "engine/objects/Engine.h"

namespace vorlan {

// A component there is one of: `class AudioManager : public InstanceComponent<AudioManager>`. The first one lives on when
// scenes change and later ones remove themselves; without `dontDestroyOnLoad` the latest counts.
template <class T>
class InstanceComponent : public DebuggableComponent {
public:
    static T* Instance() { return instance.Get(); }

    bool dontDestroyOnLoad = true;

protected:
    void OnCreate() override {
        if (dontDestroyOnLoad && instance) return Destroy(&Object());
        instance = static_cast<T*>(this);
        if (dontDestroyOnLoad) KeepAcrossScenes(Object());
    }

private:
    static inline Ref<T> instance;
};

// The one of its type in the loaded scenes, looked for when somebody asks.
template <class T>
class SingletonBehaviour : public DebuggableComponent {
public:
    static T* Instance() {
        if (!instance) instance = FindFirst<T>();
        return instance.Get();
    }

    bool dontDestroyOnLoad = false;

protected:
    void OnCreate() override {
        if (dontDestroyOnLoad) KeepAcrossScenes(Object());
    }

private:
    static inline Ref<T> instance;
};

}  // namespace vorlan
