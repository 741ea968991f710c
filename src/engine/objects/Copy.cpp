/*
 * Clones an object and the tree below it by pairing source things with fresh twins in a map, then
 * going through that map to fill the twins in. The twins are built asleep, so `attached` is the
 * one hook they get while their fields still hold defaults. Values are copied by their described
 * type, down through nested records and containers. `copy` wakes the result; `copyAsleep` fills a
 * sleeping root that its caller already has.
 */
#include "engine/objects/Scene.h"

#include "engine/base/Error.h"

#include <unordered_map>

namespace eng {

/// One copying of a tree. First all objects and components are made, then the fields are taken over: only
/// then can references inside the tree find their targets in the copy.
struct TreeCopy {
    std::unordered_map<const Thing*, Thing*> copies;

    void run(const Object& source, Object& root)
    {
        build(source, root);
        for (const auto& [from, to] : copies) {
            const auto* component = as<const Component>(from);
            if (!component)
                continue;
            // The cast to void* gives the start of the complete object, where the class in
            // `m_type` begins; a Thing pointer may point further in.
            copyFields(
                *component->m_type, dynamic_cast<void*>(to), dynamic_cast<void*>(const_cast<Thing*>(from)));
        }
    }

private:
    void build(const Object& from, Object& to)
    {
        // The root keeps its own name; children get theirs when they are made.
        copies.emplace(&from, &to);
        to.m_layer = from.m_layer;
        to.m_on = from.m_on;
        to.m_position = from.m_position;
        to.m_rotation = from.m_rotation;
        to.m_scale = from.m_scale;
        // What places the object comes first: others add one where it's missing.
        const auto* placer = as<const Component>(from.m_placer);
        if (placer)
            copies.emplace(placer, &to.add(*placer->m_type));
        // A dying component gets no twin here, and the placer already has one.
        for (const Component* component : from.m_components)
            if (!component->m_dying && component != placer)
                copies.emplace(component, &to.add(*component->m_type));
        for (const Object* child : from.m_children)
            if (!child->m_dying)
                build(*child, createAsleep(child->m_name, to));
    }

    void copyFields(const Type& type, void* to, void* from)
    {
        // Fields are reached from the part of the object that declares them, so both pointers move
        // to the base part first.
        if (type.base)
            copyFields(*type.base, type.toBase(to), type.toBase(from));
        for (const Field& field : type.fields)
            copyValue(field.type(), field.in(to), field.in(from));
    }

    // Containers are copied element by element, since a reference may sit at any depth and has to
    // be looked up in `copies`.
    void copyValue(const ValueType& type, void* to, void* from)
    {
        switch (type.kind) {
        case ValueType::Kind::Record: {
            const Type& record = static_cast<const RecordValue&>(type).type();
            copyFields(record, to, from);
            break;
        }
        case ValueType::Kind::List: {
            const auto& list = static_cast<const ListValue&>(type);
            const size_t size = list.size(from);
            list.resize(to, size);
            for (size_t i = 0; i < size; ++i)
                copyValue(list.element(), list.at(to, i), list.at(from, i));
            break;
        }
        case ValueType::Kind::Map: {
            const auto& map = static_cast<const MapValue&>(type);
            // Entries that the new component made for itself must not stay beside the copied ones.
            map.clear(to);
            map.forEach(from, [&](const std::string& key, const void* value) {
                copyValue(map.element(), map.insert(to, key), const_cast<void*>(value));
            });
            break;
        }
        case ValueType::Kind::Optional: {
            const auto& optional = static_cast<const OptionalValue&>(type);
            if (const void* value = optional.get(from))
                copyValue(optional.element(), optional.emplace(to), const_cast<void*>(value));
            else
                optional.reset(to);
            break;
        }
        case ValueType::Kind::Owned: {
            const auto& owned = static_cast<const OwnedValue&>(type);
            const TypedObject source = owned.get(from);
            if (void* target = owned.make(to, source.type))
                copyFields(*source.type, target, source.object);
            break;
        }
        case ValueType::Kind::Reference: {
            const auto& reference = static_cast<const ReferenceValue&>(type);
            // A gone or empty reference reads as null, which is never a key, so it is copied as it
            // stands, like one that points out of the tree.
            const auto inside = copies.find(reference.get(from));
            if (inside != copies.end())
                reference.assign(to, inside->second);
            else
                reference.copy(to, from);
            break;
        }
        default:
            type.copy(to, from);
        }
    }
};

Object& copy(const Object& source, Object* parent, KeepPlace keep, CopyStart start)
{
    auto tree = createAsleep(source.name());
    TreeCopy{}.run(source, *tree);
    // Done before waking, so that the tree doesn't become active on its way into the scene.
    if (start == CopyStart::SwitchedOff)
        tree->setActive(false);
    Object& made = wake(std::move(tree), parent);
    // World placement is worked out from the parent, so it waits until the copy stands below it.
    // The scale stays the local one of the source.
    if (keep == KeepPlace::World) {
        made.setPosition(source.position());
        made.setRotation(source.rotation());
    }
    return made;
}

void copyAsleep(const Object& source, Object& to)
{
    TreeCopy{}.run(source, to);
}

} // namespace eng
