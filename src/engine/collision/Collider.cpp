/*
 * Ties a collider's life to the Colliders field and works out its shape in the world from its
 * object's placement. Creation joins the field, enabling and disabling switch the solid on and off
 * there, and destruction leaves it. The field calls place() to refresh its stored shape.
 */
#include "engine/collision/Collider.h"

#include "engine/collision/Colliders.h"

namespace eng {

void Collider::setOwner(Component* owner)
{
    // Assigned as a reference inside a tree: unlike a plain handle, it outlasts the owner's pooled lives.
    static_cast<const ReferenceValue&>(Handle<Component>::valueType()).assign(&m_owner, owner);
}

Shape Collider::shape() const
{
    return isRunning() ? Colliders::current().shapeOf(*this) : place();
}

void Collider::created()
{
    Colliders::current().join(*this);
}

void Collider::enabled()
{
    Colliders::current().switchOn(*this);
}

void Collider::disabled()
{
    // The field may already be gone at shutdown, and then there is nothing to undo.
    if (Colliders* colliders = Colliders::currentOrNone())
        colliders->switchOff(*this);
}

void Collider::destroyed()
{
    if (Colliders* colliders = Colliders::currentOrNone())
        colliders->leave(*this);
}

Shape SphereCollider::place() const
{
    const Vec3 scale = object().scale();
    return Shape::sphere(object().toWorld(centre), std::abs(radius) * std::max({scale.x, scale.y, scale.z}));
}

Shape BoxCollider::place() const
{
    return Shape::box(object().toWorld(centre), glm::abs(size) * object().scale() / 2.f, object().rotation());
}

Shape CapsuleCollider::place() const
{
    const Vec3 scale = object().scale();
    const float width = std::abs(radius) * std::max(scale.x, scale.z);
    // Half the straight part: height 2 and radius 0.5 at scale 1 leave 0.5.
    const float half = std::max(0.f, std::abs(height) * scale.y / 2 - width);
    // The matrix column carries the scale, so dividing makes it a unit vector; without a straight
    // part the division is skipped, as scale.y may be 0.
    const Vec3 up = half > 0 ? Vec3(object().worldMatrix()[1]) / scale.y : Vec3(0);
    return Shape::capsule(object().toWorld(centre), up * half, width);
}

} // namespace eng
