#pragma once

#include "engine/objects/Object.h"
#include "engine/types/Described.h"

namespace eng {

/// What gives an object its behaviour. All hooks are optional and guarded: a failure is reported, and the
/// others go on. Every component class is DESCRIBED.
class Component : public Thing {
    DESCRIBED(Component)
    FIELD(bool, m_enabled, storedAs("enabled")) = true;

public:
    Object& object() const { return *m_object; }
    bool isEnabled() const { return m_enabled; }
    void setEnabled(bool enabled); // the hooks that follow run before it returns
    /// Enabled, on an object that is active in the whole chain of its parents.
    bool isRunning() const { return m_running; }
    bool isDying() const { return m_dying || m_object->isDying(); } // destroyed, though still in its place

    template <class T> T* get() const { return m_object->get<T>(); }

protected:
    Component() = default;

    virtual void attached() { } // at once, in sleeping trees too: for what must hold before any hook
    virtual void created() { } // once, when its whole tree stands with all references set
    virtual void enabled() { }
    virtual void disabled() { }
    virtual void start() { } // once, before the first update
    virtual void update() { }
    virtual void lateUpdate() { }
    virtual void destroyed() { } // once; nothing of the tree is freed before all have had theirs
    virtual void resized() { } // its rectangle has a new size
    virtual void appPaused(bool paused) { static_cast<void>(paused); }
    virtual void appFocused(bool focused) { static_cast<void>(focused); }

private:
    friend class Object;
    friend class Scenes;
    friend struct TreeCopy;
    friend struct HookAccess;
    friend void destroy(Object* object);
    friend void destroy(Component* component);

    void refreshRunning();

    const Type* m_type = nullptr;
    Object* m_object = nullptr;
    bool m_running = false;
    bool m_wasCreated = false;
    bool m_wasStarted = false;
    bool m_dying = false;
    bool m_inUpdates = false, m_inLateUpdates = false;
};

enum Hooks : uint32_t {
    HasUpdate = 1,
    HasLateUpdate = 2,
    HasStart = 4,
    HasResized = 8,
    HasAppPaused = 16,
    HasAppFocused = 32,
};

struct HookAccess {
    template <class T> static constexpr uint32_t find()
    {
        uint32_t hooks = 0;
        if constexpr (!std::is_same_v<decltype(&T::update), void (Component::*)()>)
            hooks |= HasUpdate;
        if constexpr (!std::is_same_v<decltype(&T::lateUpdate), void (Component::*)()>)
            hooks |= HasLateUpdate;
        if constexpr (!std::is_same_v<decltype(&T::start), void (Component::*)()>)
            hooks |= HasStart;
        if constexpr (!std::is_same_v<decltype(&T::resized), void (Component::*)()>)
            hooks |= HasResized;
        if constexpr (!std::is_same_v<decltype(&T::appPaused), void (Component::*)(bool)>)
            hooks |= HasAppPaused;
        if constexpr (!std::is_same_v<decltype(&T::appFocused), void (Component::*)(bool)>)
            hooks |= HasAppFocused;
        return hooks;
    }
};

template <class T>
    requires std::is_base_of_v<Component, T>
struct HooksOf<T> {
    static constexpr uint32_t value = HookAccess::find<T>();
};

// --- templates of Object

template <class T> T& Object::add()
{
    return static_cast<T&>(add(typeOf<T>()));
}

template <class T> T* Object::get() const
{
    for (Component* component : m_components)
        if (!component->m_dying)
            if (T* found = as<T>(component))
                return found;
    return nullptr;
}

template <class T> T& Object::getOrAdd()
{
    T* found = get<T>();
    return found ? *found : add<T>();
}

template <class T> T* Object::above() const
{
    for (const Object* object = this; object; object = object->m_parent)
        if (T* found = object->get<T>())
            return found;
    return nullptr;
}

template <class T> T* Object::below(Inactive inactive) const
{
    if (m_dying || (inactive == Inactive::Skip && !m_active))
        return nullptr;
    if (T* found = get<T>())
        return found;
    for (const Object* child : m_children)
        if (T* found = child->below<T>(inactive))
            return found;
    return nullptr;
}

template <class T> void Object::below(std::vector<T*>& found, Inactive inactive) const
{
    if (m_dying || (inactive == Inactive::Skip && !m_active))
        return;
    for (Component* component : m_components)
        if (!component->m_dying)
            if (T* fitting = as<T>(component))
                found.push_back(fitting);
    for (const Object* child : m_children)
        child->below<T>(found, inactive);
}

} // namespace eng
