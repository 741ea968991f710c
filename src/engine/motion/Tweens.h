#pragma once

#include "engine/motion/Tween.h"
#include "engine/motion/TweenWay.h"
#include "engine/objects/Object.h"

#include <string_view>

/// Everything that can be tweened. Start values are read when the tween begins, in a sequence at its turn;
/// several may run on one object. More for the interface in engine/ui/Tweens.h.
namespace eng::tween {

// --- the placement of an object
Tween move(Object& object, Vec3 to, double seconds); // in the world
Tween moveLocal(Object& object, Vec3 to, double seconds);
Tween moveThrough(Object& object, std::vector<Vec3> points, double seconds); // in the world, at even speed
Tween scale(Object& object, Vec3 to, double seconds);
inline Tween scale(Object& object, float to, double seconds)
{
    return scale(object, Vec3(to), seconds);
}

enum class Turn {
    ShortWay,
    WholeAngle, // as far as the angles say: 720 degrees are two turns
};
Tween rotate(Object& object, Vec3 degrees, double seconds, Turn turn = Turn::ShortWay); // in the world
Tween rotateLocal(Object& object, Vec3 degrees, double seconds, Turn turn = Turn::ShortWay);

// --- away from where it is and back; `vibrations` are swings a second, elasticity says how far it swings to
// the other side, 0..1. With 0 and 0 it goes out and back once.
Tween punchPosition(
    Object& object, Vec3 strength, double seconds, float vibrations = 0, float elasticity = 0);
Tween punchScale(Object& object, Vec3 strength, double seconds, float vibrations = 0, float elasticity = 0);
Tween punchRotation(Object& object, Vec3 degrees, double seconds, float vibrations = 0, float elasticity = 0);
Tween shakePosition(Object& object, Vec3 strength, double seconds, const ShakeStyle& style = {});
Tween shakeScale(Object& object, Vec3 strength, double seconds, const ShakeStyle& style = {});
Tween shakeRotation(Object& object, Vec3 degrees, double seconds, const ShakeStyle& style = {});

// --- any value
struct Mover {
    Thing* target = nullptr; // it is killed with it
    std::function<Vec4()> read;
    std::function<void(const Vec4&)> write;
};
Tween make(Mover mover, const Vec4& to, double seconds, std::shared_ptr<TweenWay> way = {});
Tween make(Mover mover, const Vec4& from, const Vec4& to, double seconds);

/// A property of a component, by its getter and setter:
///     tween::property<&Group::alpha, &Group::setAlpha>(group, 0, 0.3);
template <auto Get, auto Set, class Owner>
Tween property(
    Owner& owner, std::remove_cvref_t<std::invoke_result_t<decltype(Get), Owner&>> to, double seconds)
{
    using Value = std::remove_cvref_t<decltype(to)>;
    return make({&owner, [&owner] { return packTween(std::invoke(Get, owner)); },
                    [&owner](const Vec4& value) { std::invoke(Set, owner, unpackTween<Value>(value)); }},
        packTween(to), seconds);
}

/// By call-backs alone: bind it to whoever they belong to.
template <class Value, std::invocable<Value> Set> Tween value(Value from, Value to, double seconds, Set set)
{
    return make({nullptr, {}, [set](const Vec4& value) { set(unpackTween<Value>(value)); }}, packTween(from),
        packTween(to), seconds);
}
template <std::invocable Get, class Value, std::invocable<Value> Set>
Tween value(Get get, Value to, double seconds, Set set)
{
    return make({nullptr, [get] { return packTween(static_cast<Value>(get())); },
                    [set](const Vec4& value) { set(unpackTween<Value>(value)); }},
        packTween(to), seconds);
}

Sequence sequence();

// --- all that move this object, one of its components, or are bound to it; asked for a component, only its
// own
bool isRunning(const Thing& target);
void kill(const Thing& target);
void complete(const Thing& target);
std::vector<Tween> all(const Thing& target);
// --- all with this id
bool isRunning(TweenId id);
void kill(TweenId id);
void complete(TweenId id);
std::vector<Tween> all(TweenId id);

} // namespace eng::tween
