#pragma once

#include "engine/base/Maths.h"
#include "engine/objects/Handle.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace eng {

class Component;
class Placer;
class Scene;
class Type;
class Object;

/// A tree that sleeps outside every scene: the stuff of templates. Whoever holds it owns it.
std::unique_ptr<Object> createAsleep(std::string_view name);
/// Adds a sleeping child to a sleeping object.
Object& createAsleep(std::string_view name, Object& parent);
/// Makes a new sleeping object the root of a copy of that tree.
void copyAsleep(const Object& source, Object& to);
/// Moves a sleeping tree into a scene (or below a parent there) and wakes it.
Object& wake(std::unique_ptr<Object> tree, Object* parent = nullptr, Scene* scene = nullptr);
/// The same with all children of an object that itself isn't wanted: the top level of a scene. All of them
/// stand in the scene before the first hook runs.
void wakeChildren(std::unique_ptr<Object> holder, Scene& scene);

/// From now on handles read the thing as gone, and look-ups skip it. Its hooks and its removal follow at the
/// end of the frame. Doing it twice is harmless.
void destroy(Object* object);
void destroy(Component* component);

/// Moves the object to the top level and lets it survive changes of the scene.
void keep(Object& object);

enum class KeepPlace { Local, World };
enum class Inactive { Skip, Include };

/// A named node of a scene with a placement, children and components. Made by `create` or `copy`, ended by
/// `destroy`; its scene owns it.
class Object final : public Thing {
public:
    ~Object() override;

    const std::string& name() const { return m_name; }
    void setName(std::string_view name) { m_name = name; }
    int layer() const { return m_layer; }
    void setLayer(int layer);

    /// The own flag; `isActive` also asks all parents.
    bool isOn() const { return m_on; }
    bool isActive() const { return m_active; }
    void setActive(bool on); // the hooks that follow run before it returns

    // --- components
    template <class T> T& add(); // a component class; its `created` runs before the call returns
    Component& add(const Type& type);
    Component& add(std::string_view className);
    template <class T> T* get() const; // on this object only, the first that fits: a class or an interface
    template <class T> T& getOrAdd();
    template <class T> T* above() const; // itself, then its parents
    template <class T>
    T* below(Inactive inactive = Inactive::Skip) const; // itself, then depth first, children in order
    template <class T>
    void below(std::vector<T*>& found, Inactive inactive = Inactive::Skip) const; // adds to the list
    const std::vector<Component*>& components() const { return m_components; }

    // --- tree
    Object* parent() const { return m_parent; }
    void setParent(Object* parent, KeepPlace keep = KeepPlace::World);
    int childCount() const { return static_cast<int>(m_children.size()); }
    Object* child(int index) const { return m_children[static_cast<size_t>(index)]; }
    const std::vector<Object*>& children() const { return m_children; }
    int index() const; // among its siblings; later ones are drawn above
    void setIndex(int index);
    void setFirst() { setIndex(0); }
    void setLast();
    bool isBelow(const Object& other) const; // also true for itself
    Scene* scene() const { return m_scene; } // none for templates
    bool isDying() const { return m_dying; }
    bool isTemplate() const { return m_asleep; }
    uint32_t timesSwitchedOff() const { return m_timesSwitchedOff; } // tells that it was off in between

    // --- placement
    Vec3 localPosition() const;
    Quat localRotation() const { return m_rotation; }
    Vec3 localAngles() const { return toAngles(m_rotation); }
    Vec3 localScale() const { return m_scale; }
    void setLocalPosition(Vec3 position);
    void setLocalRotation(const Quat& rotation);
    void setLocalAngles(Vec3 degrees) { setLocalRotation(fromAngles(degrees)); }
    void setLocalScale(Vec3 scale);

    Vec3 position() const { return Vec3(worldMatrix()[3]); }
    Quat rotation() const;
    Vec3 angles() const { return toAngles(rotation()); }
    Vec3 scale() const;
    void setPosition(Vec3 position);
    void setRotation(const Quat& rotation);
    void setAngles(Vec3 degrees) { setRotation(fromAngles(degrees)); }
    Vec3 forward() const { return rotation() * Vec3(0, 0, 1); }
    Vec3 right() const { return rotation() * Vec3(1, 0, 0); }
    Vec3 up() const { return rotation() * Vec3(0, 1, 0); }
    void setForward(Vec3 direction) { setRotation(look(direction)); }

    const Mat4& worldMatrix() const;
    Vec3 toWorld(Vec3 localPoint) const { return Vec3(worldMatrix() * Vec4(localPoint, 1)); }
    Vec3 toLocal(Vec3 worldPoint) const { return Vec3(glm::inverse(worldMatrix()) * Vec4(worldPoint, 1)); }
    Vec3 directionToWorld(Vec3 local) const { return rotation() * local; }
    Vec3 directionToLocal(Vec3 world) const { return glm::conjugate(rotation()) * world; }

    /// What decides the local position instead of the object itself: in a canvas, its rectangle.
    Placer* placer() const { return m_placer; }
    void setPlacer(Placer* placer);
    void placementChanged(); // the placer tells it when its answer has changed

private:
    friend class Component;
    friend class Scenes;
    friend struct TreeCopy;
    friend std::unique_ptr<Object> createAsleep(std::string_view name);
    friend Object& createAsleep(std::string_view name, Object& parent);
    friend Object& wake(std::unique_ptr<Object> tree, Object* parent, Scene* scene);
    friend void wakeChildren(std::unique_ptr<Object> holder, Scene& scene);
    friend void destroy(Object* object);
    friend void destroy(Component* component);
    friend void keep(Object& object);

    explicit Object(std::string_view name);
    void attach(Object* parent, Scene* scene, size_t index);
    void detach();
    void setScene(Scene* scene);
    void refreshActive();
    void forgetWorldMatrix();
    void forgetWorldTurn();
    void tellTreeChanged();
    std::vector<Object*>& siblings() const;

    std::string m_name;
    Object* m_parent = nullptr;
    Scene* m_scene = nullptr;
    std::vector<Object*> m_children;
    std::vector<Component*> m_components;
    Placer* m_placer = nullptr;

    Vec3 m_position{0};
    Vec3 m_scale{1};
    Quat m_rotation{1, 0, 0, 0};
    mutable Mat4 m_world{1};
    mutable bool m_worldIsValid = false;
    mutable bool m_worldTurnIsValid = false; // its first three columns are: most things only move

    int m_layer = 0;
    bool m_on = true;
    bool m_active = false; // switched on in the whole chain of parents, and awake
    bool m_asleep = false; // templates and half-built trees: none of their hooks run
    uint32_t m_timesSwitchedOff = 0;
    bool m_dying = false;
};

/// Decides an object's local position from outside.
class Placer {
public:
    virtual Vec3 localPosition() const = 0;
    virtual void setLocalPosition(Vec3 position) = 0;
    /// The object was moved, turned or scaled, or a parent without a placer was.
    virtual void moved() { }
    /// The object, or one below it without a placer, comes, goes or has a new place among its siblings.
    virtual void treeChanged() { }

protected:
    ~Placer() = default;
};

/// A new object, below the parent or at the top of the active scene.
Object& create(std::string_view name, Object* parent = nullptr);

template <class T> void destroy(const Handle<T>& handle)
{
    if (handle.exists())
        destroy(handle.get());
}

/// For pools, when a copy comes back: handles that others took read as gone, though the tree stays.
void endLife(Object& object);

enum class CopyStart {
    AsSource, // switched on or off as the source is
    SwitchedOff, // for pools
};

/// Clones a template or a living object with its tree. References inside the tree point into the copy.
Object& copy(const Object& source, Object* parent = nullptr, KeepPlace keep = KeepPlace::Local,
    CopyStart start = CopyStart::AsSource);
template <class T>
T& copy(const T& component, Object* parent = nullptr, KeepPlace keep = KeepPlace::Local,
    CopyStart start = CopyStart::AsSource)
{
    return *copy(component.object(), parent, keep, start).template get<T>();
}

/// "scene/root/.../object"; empty for a gone one.
std::string path(const Thing* thing);

} // namespace eng

#include "engine/objects/Component.h"
