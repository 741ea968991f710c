/*
 * Creates tweens and sequences in the list of the current Motion, and finds them again by target
 * or id. A placement tween pairs a mover, which reads and writes one property as packed numbers,
 * with an end value or a way, and goes through make(). Sequences take their parts through
 * handOver(), which must happen before they begin. Killing and completing in bulk gather the
 * matching tweens first and then act on each.
 */
#include "engine/motion/Tweens.h"

#include "engine/motion/Motion.h"
#include "engine/motion/TweenList.h"

namespace eng {

namespace {

TweenList& list()
{
    return Motion::current().tweens();
}

// Builds a mover from a getter and a setter; the getter's return type decides how numbers are
// unpacked. Both functions refer to the object without owning it, so the target goes along to tell
// when it is gone.
template <auto Get, auto Set> tween::Mover moverOf(Object& object)
{
    using Value = std::remove_cvref_t<std::invoke_result_t<decltype(Get), Object&>>;
    return {&object, [&object] { return packTween(std::invoke(Get, object)); },
        [&object](const Vec4& value) { std::invoke(Set, object, unpackTween<Value>(value)); }};
}

constexpr auto position = moverOf<&Object::position, &Object::setPosition>;
constexpr auto localPosition = moverOf<&Object::localPosition, &Object::setLocalPosition>;
constexpr auto localScale = moverOf<&Object::localScale, &Object::setLocalScale>;
constexpr auto angles = moverOf<&Object::angles, &Object::setAngles>;
constexpr auto localAngles = moverOf<&Object::localAngles, &Object::setLocalAngles>;
constexpr auto rotation = moverOf<&Object::rotation, &Object::setRotation>;
constexpr auto localRotation = moverOf<&Object::localRotation, &Object::setLocalRotation>;

/// Takes over what is still free; a part belongs to one sequence.
void handOver(TweenState* sequence, TweenState* part, double at)
{
    // A forgotten tween on either side makes this do nothing.
    if (!sequence || !part)
        return;
    // Time starts at minus the delay: with a delay of 0.5, a sequence at -0.5 still takes parts,
    // but one at -0.4 doesn't.
    if (part->sequence || sequence->time > -sequence->delay)
        throw Error(ErrorKind::InvalidState, "a tween joins one sequence, before that one has begun");
    // Zero loops means endless, so the sequence could never count on its end.
    if (part->loops == 0)
        throw Error(ErrorKind::Argument, "a tween without end can't be a part of a sequence");
    part->at = at;
    list().handOver(*part, *sequence);
}

// Collects handles rather than acting during the walk, so callers can end tweens without
// disturbing it.
template <class Fits> std::vector<Tween> tweensThat(Fits&& fits)
{
    std::vector<Tween> found;
    list().forEach([&](TweenState& tween) {
        if (fits(tween))
            found.emplace_back(tween);
    });
    return found;
}

template <class Fits> bool anyRuns(Fits&& fits)
{
    bool runs = false;
    // The walk goes on to the end, but after the first match `fits` isn't asked again.
    list().forEach([&](TweenState& tween) { runs = runs || fits(tween); });
    return runs;
}

// Holds the target by reference, so use it only within the call that made it.
auto moving(const Thing& target)
{
    return [&target](const TweenState& tween) { return tween.moves(target); };
}
auto named(TweenId id)
{
    return [id](const TweenState& tween) { return tween.id == id; };
}

} // namespace

const Sequence& Sequence::append(const Tween& part) const
{
    return insert(seconds(), part);
}

const Sequence& Sequence::join(const Tween& part) const
{
    // Starts together with the part that came last. A forgotten sequence gives 0, which doesn't
    // matter, as handOver() then does nothing.
    const TweenState* sequence = state();
    return insert(sequence ? sequence->lastAt : 0, part);
}

const Sequence& Sequence::insert(double at, const Tween& part) const
{
    handOver(state(), stateOf(part), at);
    return *this;
}

const Sequence& Sequence::interval(double seconds) const
{
    // Checked before the rest is made; otherwise one would be left in the list with no sequence to
    // hold it.
    if (TweenState* sequence = state()) {
        TweenState& rest = list().add(TweenState::Kind::Rest);
        rest.seconds = seconds;
        handOver(sequence, &rest, sequence->seconds);
    }
    return *this;
}

const Sequence& Sequence::call(Call call) const
{
    return callAt(seconds(), std::move(call));
}

const Sequence& Sequence::callAt(double at, Call call) const
{
    if (TweenState* sequence = state()) {
        TweenState& rest = list().add(TweenState::Kind::Rest);
        // A call is a rest of 0 seconds that runs it on completion.
        rest.completed = std::move(call);
        handOver(sequence, &rest, at);
    }
    return *this;
}

namespace tween {

Tween make(Mover mover, const Vec4& to, double seconds, std::shared_ptr<TweenWay> way)
{
    TweenState& state = list().add(TweenState::Kind::Value);
    // Without a target the tie stays unset and never counts as gone; such a tween has to be bound
    // to an owner instead.
    if (mover.target)
        state.target = LifeTie(*mover.target);
    state.read = std::move(mover.read);
    state.write = std::move(mover.write);
    state.to = to;
    state.seconds = seconds;
    state.way = std::move(way);
    return Tween(state);
}

Tween make(Mover mover, const Vec4& from, const Vec4& to, double seconds)
{
    // The state was added just now, so it is there to be found.
    TweenState& state = *stateOf(make(std::move(mover), to, seconds));
    // A given start takes the place of reading one when the tween begins.
    state.givenStart = from;
    return Tween(state);
}

Tween move(Object& object, Vec3 to, double seconds)
{
    return make(position(object), packTween(to), seconds);
}

Tween moveLocal(Object& object, Vec3 to, double seconds)
{
    return make(localPosition(object), packTween(to), seconds);
}

Tween moveThrough(Object& object, std::vector<Vec3> points, double seconds)
{
    // The end stays empty because the path takes its end from the last point.
    return make(position(object), {}, seconds, pathThrough(std::move(points)));
}

Tween scale(Object& object, Vec3 to, double seconds)
{
    return make(localScale(object), packTween(to), seconds);
}

Tween rotate(Object& object, Vec3 degrees, double seconds, Turn turn)
{
    // Whole angles are blended as plain numbers, rotations by the shorter arc. From 0 to 270
    // degrees about one axis, the first turns 270 forwards, the second 90 backwards.
    if (turn == Turn::WholeAngle)
        return make(angles(object), packTween(degrees), seconds);
    return make(rotation(object), packTween(fromAngles(degrees)), seconds, shortTurn());
}

Tween rotateLocal(Object& object, Vec3 degrees, double seconds, Turn turn)
{
    // The same choice as in rotate(), relative to the parent.
    if (turn == Turn::WholeAngle)
        return make(localAngles(object), packTween(degrees), seconds);
    return make(localRotation(object), packTween(fromAngles(degrees)), seconds, shortTurn());
}

Tween punchPosition(Object& object, Vec3 strength, double seconds, float vibrations, float elasticity)
{
    // The end value is left empty, since swings only add offsets to the start; the same holds for
    // the punches and shakes below.
    return make(localPosition(object), {}, seconds, punch(strength, vibrations, elasticity));
}

Tween punchScale(Object& object, Vec3 strength, double seconds, float vibrations, float elasticity)
{
    return make(localScale(object), {}, seconds, punch(strength, vibrations, elasticity));
}

Tween punchRotation(Object& object, Vec3 degrees, double seconds, float vibrations, float elasticity)
{
    // Uses angles, not the rotation: offsets can be added to angles number by number, but not to a
    // quaternion.
    return make(localAngles(object), {}, seconds, punch(degrees, vibrations, elasticity));
}

Tween shakePosition(Object& object, Vec3 strength, double seconds, const ShakeStyle& style)
{
    return make(localPosition(object), {}, seconds, shake(strength, style));
}

Tween shakeScale(Object& object, Vec3 strength, double seconds, const ShakeStyle& style)
{
    return make(localScale(object), {}, seconds, shake(strength, style));
}

Tween shakeRotation(Object& object, Vec3 degrees, double seconds, const ShakeStyle& style)
{
    return make(localAngles(object), {}, seconds, shake(degrees, style));
}

Sequence sequence()
{
    // Starts empty; parts join through the methods of Sequence.
    return Sequence(list().add(TweenState::Kind::Sequence));
}

bool isRunning(const Thing& target)
{
    return anyRuns(moving(target));
}
bool isRunning(TweenId id)
{
    return anyRuns(named(id));
}

std::vector<Tween> all(const Thing& target)
{
    return tweensThat(moving(target));
}
std::vector<Tween> all(TweenId id)
{
    return tweensThat(named(id));
}

void kill(const Thing& target)
{
    // all() has finished its own list before the first kill, so tweens that a call-back starts
    // meanwhile aren't killed with these.
    for (const Tween& tween : all(target))
        tween.kill();
}
void kill(TweenId id)
{
    for (const Tween& tween : all(id))
        tween.kill();
}

void complete(const Thing& target)
{
    // As with kill(), only tweens found before the first completion are touched.
    for (const Tween& tween : all(target))
        tween.complete();
}
void complete(TweenId id)
{
    for (const Tween& tween : all(id))
        tween.complete();
}

} // namespace tween

} // namespace eng
