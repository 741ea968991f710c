#pragma once

#include "engine/base/Values.h"
#include "engine/objects/Callback.h"
#include "engine/objects/Component.h"
#include "engine/types/Single.h"

namespace eng {

/// A set of top-level objects that come and go together.
class Scene final : public Thing {
public:
    const std::string& name() const { return m_name; }
    const std::vector<Object*>& roots() const { return m_roots; } // in file order, later ones behind
    bool isLoaded() const { return m_loaded; }

    Colour ambient{0.72f, 0.67f, 0.78f, 1};
    Colour shadow{0.56f, 0.48f, 0.62f, 1};

private:
    friend class Object;
    friend class Scenes;
    std::string m_name;
    std::vector<Object*> m_roots;
    bool m_loaded = true;
};

/// All open scenes, and the hooks of what is in them. The engine owns it and calls it in the frame's order.
class Scenes : public Single<Scenes> {
public:
    Scenes();
    ~Scenes();

    Scene& open(std::string_view name); // a new, empty one
    /// Destroys all its objects. Handles read it as gone at once; it leaves with them, in `removeDestroyed`.
    void close(Scene& scene);
    Notice<Handle<Scene>> loaded; // from a file, with all its objects
    Notice<Handle<Scene>> unloaded; // the handle still equals others of that scene
    const std::vector<std::unique_ptr<Scene>>& all() const { return m_scenes; }
    Scene* find(std::string_view name) const;
    Scene& active() const { return *m_active; }
    void setActive(Scene& scene) { m_active = &scene; }
    Scene& kept() { return m_kept; } // holds what survives changes of the scene

    // --- the frame's steps
    void update();
    void lateUpdate();
    void removeDestroyed();
    void tellPaused(bool paused);
    void tellFocused(bool focused);
    void tellResized(Object& object); // the running components of this object only

private:
    friend class Object;
    friend class Component;
    friend void destroy(Object*);
    friend void destroy(Component*);
    friend Object& wake(std::unique_ptr<Object>, Object*, Scene*);
    friend void wakeChildren(std::unique_ptr<Object>, Scene&);

    using Hook = void (Component::*)();
    class Round; // the components that one hook visits each frame, in the order of their creation
    void call(Component& component, Hook hook);
    template <class Call> void tellRunning(uint32_t hook, Call&& call);
    void joinUpdates(Component& component);
    void removeObject(Object& object);
    void removeComponent(Component& component);
    void forget(Component& component);
    void createAll(Object& object);
    void destroyAll(Object& object);

    std::vector<std::unique_ptr<Scene>> m_scenes;
    Scene m_kept;
    Scene* m_active = nullptr;
    std::unique_ptr<Round> m_updates, m_lateUpdates;
    std::vector<Component*> m_starting, m_startingNow;
    std::vector<Object*> m_dyingObjects;
    std::vector<Component*> m_dyingComponents;
    std::vector<Handle<Scene>> m_closing;
};

} // namespace eng
