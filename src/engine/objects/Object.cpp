/*
 * Keeps the tree of objects consistent: who is whose child, what is active, and where everything
 * stands. A change of place in the tree runs through `detach`, `attach` and then `refreshActive`,
 * which passes the new state down to components and children. World matrices are cached and worked
 * out only when asked for, parents first. A change merely clears flags downwards, and can stop at
 * the first object whose flag is already cleared.
 */
#include "engine/objects/Object.h"

#include "engine/base/Error.h"
#include "engine/base/Log.h"
#include "engine/objects/Scene.h"

#include <algorithm>

namespace eng {

namespace {

/// As a product of matrices has it, to the bit.
Vec4 productColumn(const Mat4& left, Vec4 right)
{
    // A w of 0 leaves out the translation in left[3], as the axes need; a w of 1 adds it, as the
    // position needs.
    return left[0] * right.x + left[1] * right.y + left[2] * right.z + left[3] * right.w;
}

} // namespace

Object::Object(std::string_view name)
    : m_name(name)
{
}

// Doesn't take itself out of its siblings: a parent that is being freed walks that very list.
Object::~Object()
{
    for (Object* child : m_children)
        delete child;
    for (Component* component : m_components)
        delete component;
}

// Needs a parent or a scene; `attach` and `detach` test for that first.
std::vector<Object*>& Object::siblings() const
{
    return m_parent ? m_parent->m_children : m_scene->m_roots;
}

// An index past the end appends. Whether the object is active isn't worked out here: that is left
// to the caller.
void Object::attach(Object* parent, Scene* scene, size_t index)
{
    m_parent = parent;
    if (m_scene != scene)
        setScene(scene);
    if (!parent && !scene)
        return;
    auto& list = siblings();
    list.insert(list.begin() + static_cast<ptrdiff_t>(std::min(index, list.size())), this);
    forgetWorldTurn();
    placementChanged();
    tellTreeChanged();
}

void Object::detach()
{
    // Told while the chain of parents still leads to the placer above.
    tellTreeChanged();
    if (m_parent || m_scene)
        std::erase(siblings(), this);
    // `m_scene` stays as it is, so that `attach` walks the tree only if the scene really changes.
    m_parent = nullptr;
}

void Object::setScene(Scene* scene)
{
    m_scene = scene;
    for (Object* child : m_children)
        child->setScene(scene);
}

void Object::setLayer(int layer)
{
    if (layer < 0 || layer > 31)
        throw Error(ErrorKind::Argument, "layer " + std::to_string(layer) + " is not within 0 to 31");
    m_layer = layer;
}

void Object::setActive(bool on)
{
    if (m_on == on)
        return;
    m_on = on;
    refreshActive();
}

void Object::refreshActive()
{
    // Reads the parent's result, so parents must be refreshed before children. If a child is
    // switched on below an inactive parent, its own flag changes but this stays false, and nothing
    // below needs a visit.
    const bool active = m_on && !m_asleep && (m_parent ? m_parent->m_active : m_scene != nullptr);
    if (active == m_active)
        return;
    m_active = active;
    if (!active)
        ++m_timesSwitchedOff;
    // Hooks may add components and children or switch this very object: ask the lists anew each time.
    for (size_t i = 0; i < m_components.size(); ++i)
        m_components[i]->refreshRunning();
    for (size_t i = 0; i < m_children.size(); ++i)
        m_children[i]->refreshActive();
}

Component& Object::add(const Type& type)
{
    if (!type.make)
        throw Error(ErrorKind::Argument, type.name + " is abstract");
    if (!type.isA(typeOf<Component>()))
        throw Error(ErrorKind::Argument, type.name + " is no component");
    auto* component = static_cast<Component*>(type.upTo(typeOf<Component>(), type.make()));
    // Set before `attached`, which may already ask for its object or look the component up there.
    component->m_object = this;
    component->m_type = &type;
    m_components.push_back(component);
    component->attached();
    // In a sleeping tree `created` is put off, and `m_wasCreated` stays false to show it.
    if (!m_asleep) {
        component->m_wasCreated = true;
        guard(component, [component] { component->created(); });
        component->refreshRunning();
    }
    return *component;
}

Component& Object::add(std::string_view className)
{
    return add(Type::require(className, typeOf<Component>()));
}

void Object::setParent(Object* parent, KeepPlace keep)
{
    if (parent == m_parent)
        return;
    // `isBelow` is also true for the object itself, so this refuses both itself and its
    // descendants as parent.
    if (parent && parent->isBelow(*this))
        throw Error(ErrorKind::Argument, "\"" + m_name + "\" can't move below itself");
    // Must be read before `detach`, while the old parents still count.
    const Mat4 world = worldMatrix();
    const Quat turned = rotation();
    Scene* scene = parent ? parent->m_scene : m_scene;
    detach();
    attach(parent, scene, SIZE_MAX);
    if (keep == KeepPlace::World) {
        setPosition(Vec3(world[3]));
        setRotation(turned);
        const Vec3 size(
            glm::length(Vec3(world[0])), glm::length(Vec3(world[1])), glm::length(Vec3(world[2])));
        const Vec3 above = parent ? parent->scale() : Vec3(1);
        // Divides the world size by that of the new parent: 6 below a parent of 3 gives a local 2.
        // Below a parent of size 0 the world size itself is taken.
        const auto share = [](float own, float parents) { return parents != 0 ? own / parents : own; };
        setLocalScale({share(size.x, above.x), share(size.y, above.y), share(size.z, above.z)});
    }
    // Comes last, so that hooks find the object at its final place.
    refreshActive();
}

int Object::index() const
{
    const auto& list = siblings();
    return static_cast<int>(std::find(list.begin(), list.end(), this) - list.begin());
}

void Object::setIndex(int index)
{
    auto& list = siblings();
    const auto from = std::find(list.begin(), list.end(), this);
    const auto to = list.begin() + std::clamp<ptrdiff_t>(index, 0, std::ssize(list) - 1);
    // Only the stretch between both places shifts. In A B C D, moving B to 3 gives A C D B, and
    // moving D to 0 gives D A B C.
    if (from < to)
        std::rotate(from, from + 1, to + 1);
    else
        std::rotate(to, from, from + 1);
    tellTreeChanged();
}

void Object::setLast()
{
    setIndex(INT32_MAX);
}

bool Object::isBelow(const Object& other) const
{
    for (const Object* object = this; object; object = object->m_parent)
        if (object == &other)
            return true;
    return false;
}

// --- placement

Vec3 Object::localPosition() const
{
    return m_placer ? m_placer->localPosition() : m_position;
}

void Object::setLocalPosition(Vec3 position)
{
    // `m_position` isn't touched while a placer decides, so it is the older value that counts
    // again once the placer is taken away.
    if (m_placer)
        m_placer->setLocalPosition(position);
    else
        m_position = position;
    placementChanged();
}

void Object::setLocalRotation(const Quat& rotation)
{
    if (m_rotation == rotation)
        return;
    m_rotation = rotation;
    forgetWorldTurn();
    placementChanged();
}

void Object::setLocalScale(Vec3 scale)
{
    if (m_scale == scale)
        return;
    m_scale = scale;
    forgetWorldTurn();
    placementChanged();
}

void Object::setPlacer(Placer* placer)
{
    // The placer is not owned, and a former one isn't told that it was replaced.
    m_placer = placer;
    placementChanged();
}

void Object::placementChanged()
{
    // This runs inside the call, so a placer that calls `placementChanged` from `moved` comes
    // straight back here.
    if (m_placer)
        m_placer->moved();
    forgetWorldMatrix();
}

void Object::forgetWorldMatrix()
{
    // Holds because `worldMatrix` brings the parent up to date before it marks a child as valid.
    if (!m_worldIsValid) // then no child's is either
        return;
    m_worldIsValid = false;
    for (Object* child : m_children) {
        if (child->m_placer && !m_placer)
            child->m_placer->moved();
        child->forgetWorldMatrix();
    }
}

// Not enough by itself: while `m_worldIsValid` is set, `worldMatrix` returns the old matrix.
// Callers therefore go on to `placementChanged`.
void Object::forgetWorldTurn()
{
    if (!m_worldTurnIsValid) // then no child's is either
        return;
    m_worldTurnIsValid = false;
    for (Object* child : m_children)
        child->forgetWorldTurn();
}

// Only the nearest placer hears of it, beginning with the object's own.
void Object::tellTreeChanged()
{
    for (const Object* object = this; object; object = object->m_parent)
        if (object->m_placer)
            return object->m_placer->treeChanged();
}

const Mat4& Object::worldMatrix() const
{
    if (m_worldIsValid)
        return m_world;
    const Mat4* const above = m_parent ? &m_parent->worldMatrix() : nullptr;
    const auto place
        = [&](int column, Vec4 local) { m_world[column] = above ? productColumn(*above, local) : local; };
    // After a mere move the first three columns still hold, and the fourth alone is redone. Below
    // a parent at x 10 with scale 2, a local x of 3 gives 2 * 3 + 10 = 16.
    if (!m_worldTurnIsValid) {
        const glm::mat3 turned = glm::mat3_cast(m_rotation);
        for (int axis = 0; axis < 3; ++axis)
            place(axis, Vec4(turned[axis] * m_scale[axis], 0));
        m_worldTurnIsValid = !m_parent || m_parent->m_worldTurnIsValid; // a placer may ask while that changes
    }
    place(3, Vec4(localPosition(), 1));
    m_worldIsValid = true;
    return m_world;
}

Quat Object::rotation() const
{
    // Multiplied from the turns themselves, as the columns of the matrix also contain the scale.
    return m_parent ? m_parent->rotation() * m_rotation : m_rotation;
}

Vec3 Object::scale() const
{
    const Mat4& world = worldMatrix();
    // Lengths are never negative: a local scale of -2 at the top level reads as 2 here.
    return {glm::length(Vec3(world[0])), glm::length(Vec3(world[1])), glm::length(Vec3(world[2]))};
}

void Object::setPosition(Vec3 position)
{
    // With an identity parent the position is taken as it is, without inverting a matrix.
    const bool isSame = !m_parent || m_parent->worldMatrix() == Mat4(1); // as below pools
    setLocalPosition(isSame ? position : m_parent->toLocal(position));
}

void Object::setRotation(const Quat& rotation)
{
    // The conjugate of a unit quaternion is its inverse, so this undoes the parent's turn that
    // `rotation` puts in front.
    setLocalRotation(m_parent ? glm::conjugate(m_parent->rotation()) * rotation : rotation);
}

// --- life

Object& create(std::string_view name, Object* parent)
{
    auto tree = createAsleep(name);
    return wake(std::move(tree), parent);
}

void* findTarget(Thing& thing, void* (*castComponent)(Thing& component))
{
    if (void* itself = castComponent(thing))
        return itself;
    void* placer = nullptr; // only if nothing else fits: each element of the interface has one
    if (const auto* object = as<Object>(&thing))
        for (Component* component : object->components())
            if (void* found = castComponent(*component)) {
                if (!is<Placer>(component))
                    return found;
                // Kept as a fallback while the search goes on; of several placers that fit, the
                // last one wins.
                placer = found;
            }
    return placer;
}

std::string path(const Thing* thing)
{
    if (!thing)
        return {};
    const auto* component = as<const Component>(thing);
    const Object* object = component ? &component->object() : as<const Object>(thing);
    std::string text;
    const Scene* scene = object ? object->scene() : nullptr;
    // Built from the end: "/c" becomes "/b/c" when its parent b is reached. A component yields the
    // path of its object, and without a scene the text begins with the slash.
    for (; object; object = object->parent())
        text = "/" + object->name() + text;
    return (scene ? scene->name() : "") + text;
}

} // namespace eng
