#pragma once

#include "engine/collision/Shape.h"
#include "engine/objects/Component.h"

namespace eng {

/// A solid that collision queries find. It moves, turns and scales with its object; changes of its fields
/// count from the next `Colliders::sync` on, like movements.
class Collider : public Component {
    DESCRIBED(Collider, Component)
public:
    FIELD(Vec3, centre) = Vec3(0); // in the object's space
    FIELD(bool, trigger) = false; // only a mark: queries find both kinds

    /// Whom the solid belongs to. Stays through pooled lives, until it is changed or the owner is gone.
    Component* owner() const { return m_owner.get(); }
    void setOwner(Component* owner);

    /// As queries see it; switched off, at its present place.
    Vec3 closestPoint(Vec3 point) const { return shape().closestPoint(point); } // itself when inside
    Vec3 boundsCentre() const { return shape().centre; }

protected:
    virtual Shape place() const = 0; // in the world, by its object's present placement

private:
    friend class Colliders;
    static constexpr size_t NoNumber = SIZE_MAX;

    Shape shape() const;
    void created() override;
    void enabled() override;
    void disabled() override;
    void destroyed() override;

    Handle<Component> m_owner;
    size_t m_number = NoNumber; // among the colliders
};

/// Stays round: the largest of the object's scales counts.
class SphereCollider final : public Collider {
    DESCRIBED(SphereCollider, Collider)
public:
    FIELD(float, radius) = 0.5f;

private:
    Shape place() const override;
};

class BoxCollider final : public Collider {
    DESCRIBED(BoxCollider, Collider)
public:
    FIELD(Vec3, size) = Vec3(1);

private:
    Shape place() const override;
};

/// Stands along the object's y.
class CapsuleCollider final : public Collider {
    DESCRIBED(CapsuleCollider, Collider)
public:
    FIELD(float, radius) = 0.5f;
    FIELD(float, height) = 1; // with both round ends

private:
    Shape place() const override;
};

} // namespace eng
