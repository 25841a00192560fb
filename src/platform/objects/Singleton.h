#pragma once

#include "platform/objects/Scenes.h"
#include "platform/objects/WorldValue.h"

// Base of long-lived components that exist only once in the loaded scenes.
template <class T>
class Singleton : public Component {
public:
    // The first one found on an active object; null while there is none. Never makes one.
    static T* Instance()
    {
        Ref<T>& instance = *s_instance;
        if (!instance) instance = Scenes::FindComponent<T>();
        return instance.Get();
    }

protected:
    // A derived class that overrides these calls them first.
    void OnWake() override { Instance(); }
    void OnStart() override { Instance(); }

private:
    static inline const WorldValue<Ref<T>> s_instance;
};
