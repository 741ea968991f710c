#pragma once

#include "engine/motion/Ease.h"
#include "engine/motion/TweenValue.h"
#include "engine/objects/Callback.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/Time.h"

#include <functional>
#include <optional>
#include <vector>

namespace eng {

class Curve;
class ReusableTween;
class TweenState;

enum class Along { X, Y, Z };
ENUMERATION(Loop,
    Again, // from the start values
    BackAndForth)

/// A name that several tweens may share: the address of something that the owner has.
struct TweenId {
    const void* value = nullptr;
    bool operator==(const TweenId&) const = default;
};

/// Moves a value over time; made by the functions in Tweens.h:
///
///     tween::scale(star, 1, 0.26f).ease(Ease::InQuad).on(Clock::Real).onCompleted({this, &Stars::Shake});
///
/// It starts by itself, with the values that it finds then, and is killed without a word when the object that
/// it moves, or is bound to, is gone. This class only names it: copy it, keep it, forget it. Calls to one
/// that has ended do nothing.
class Tween {
public:
    using Call = std::function<void()>;

    Tween() = default;
    explicit Tween(const TweenState& state);

    // --- how it moves
    const Tween& ease(Ease ease) const; // OutQuad without this
    const Tween& ease(const Curve& curve) const; // times and values 0..1
    const Tween& easeElastic(float amplitude, float periodInSeconds) const; // out-elastic, wilder
    const Tween& only(Along axis) const; // leaves the others to somebody else
    const Tween& on(Clock clock) const; // game time without this
    const Tween& delay(double seconds) const;
    const Tween& speed(float factor) const;
    const Tween& loop(int times, Loop kind = Loop::Again) const; // 0: without end

    // --- whom it belongs to
    const Tween& bindTo(const Thing& owner) const;
    const Tween& id(TweenId id) const;
    /// Without this a tween is forgotten when it ends. The answer owns it from now on.
    [[nodiscard]] ReusableTween reusable() const;

    // --- notices; one call of each kind
    const Tween& onStarted(Call call) const; // after the delay, before the first step
    const Tween& onStep(Call call) const;
    const Tween& onCompleted(Call call) const; // it has reached its end
    const Tween& onEnded(Call call) const; // for whatever reason
    const Tween& onCompleted(const Callback<>& call) const { return onCompleted(asCall(call)); }
    const Tween& onEnded(const Callback<>& call) const { return onEnded(asCall(call)); }
    Task<> ended() const; // for whatever reason; done at once when it has ended

    // --- while it runs
    void pause() const;
    void play() const; // on after a pause, or forwards again
    void playBackwards() const;
    void rewind() const; // to its start values, and pauses there
    void restart() const; // from its start values
    void kill() const; // everything stays as it is
    void complete() const; // jumps to the end

    bool isRunning() const; // it has not ended, and isn't paused
    bool isOver() const; // ended, or never was
    bool exists() const { return state() != nullptr; } // it runs, or can be restarted
    double seconds() const; // of one pass, without the delay

protected:
    TweenState* state() const;
    static Call asCall(const Callback<>& callback);

private:
    friend TweenState* stateOf(const Tween& tween);
    uint32_t m_slot = 0;
    uint64_t m_birth = 0;
};

/// Plays other tweens in their order. What it takes over runs on its clock, and finds its start values when
/// its turn comes. It lives as long as one of the objects that it has yet to move.
class Sequence final : public Tween {
public:
    using Tween::Tween;

    const Sequence& append(const Tween& part) const; // at the end
    const Sequence& join(const Tween& part) const; // together with the one before
    const Sequence& insert(double at, const Tween& part) const;
    const Sequence& interval(double seconds) const;
    const Sequence& call(Call call) const; // at the end
    const Sequence& callAt(double at, Call call) const;
    const Sequence& call(const Callback<>& callback) const { return call(asCall(callback)); }
};

/// Owns a tween that runs again and again without allocating. Killing it only stops it.
class ReusableTween : public Tween {
public:
    ReusableTween() = default;
    explicit ReusableTween(const Tween& tween)
        : Tween(tween)
    {
    }
    ReusableTween(ReusableTween&& other) noexcept
        : Tween(std::exchange(static_cast<Tween&>(other), Tween()))
    {
    }
    ReusableTween& operator=(ReusableTween&& other) noexcept
    {
        std::swap(static_cast<Tween&>(*this), static_cast<Tween&>(other));
        return *this;
    }
    ~ReusableTween();

    using Tween::restart;
    template <class Value> void restart(Value from, Value to, double seconds) const
    {
        restartBetween(packTween(from), packTween(to), seconds);
    }
    template <class Value> void restartTo(Value to, double seconds) const // from where things are now
    {
        restartBetween({}, packTween(to), seconds);
    }

private:
    void restartBetween(std::optional<Vec4> from, const Vec4& to, double seconds) const;
};

} // namespace eng
