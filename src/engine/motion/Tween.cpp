/*
 * Lets callers set up and steer a tween through a small name, a slot and a birth number, which is
 * looked up in the current Motion's list at each call. When the lookup finds nothing, setters and
 * controls do nothing. Setters write straight into the state and give back the same name for
 * chaining. Controls change status or time and, where it is to play, list it again; its movement
 * over time happens in the list's advance().
 */
#include "engine/motion/Tween.h"

#include "engine/data/Curve.h"
#include "engine/motion/Motion.h"
#include "engine/motion/TweenList.h"

namespace eng {

namespace {

using Kind = TweenState::Kind;
using Status = TweenState::Status;

TweenList& list()
{
    return Motion::current().tweens();
}

/// The sequence has reckoned with it already.
void refuseInSequence(const TweenState& tween)
{
    if (tween.sequence)
        throw Error(ErrorKind::InvalidState, "a tween's times and loops are set before it joins a sequence");
}

} // namespace

Tween::Tween(const TweenState& state)
    : m_slot(state.slot)
    , m_birth(state.birth)
{
}

TweenState* Tween::state() const
{
    // Births count from 1, so 0 marks a default-made name that never had a tween.
    Motion* motion = m_birth == 0 ? nullptr : Motion::currentOrNone();
    return motion ? motion->tweens().find(m_slot, m_birth) : nullptr;
}

TweenState* stateOf(const Tween& tween)
{
    return tween.state();
}

const Tween& Tween::ease(Ease ease) const
{
    if (TweenState* tween = state()) {
        tween->ease = ease;
        // showValue() prefers easing to ease, so an earlier curve would otherwise stay in force.
        tween->easing = nullptr;
    }
    return *this;
}

const Tween& Tween::ease(const Curve& curve) const
{
    if (TweenState* tween = state())
        tween->easing = [curve](float time) { return curve.at(time); };
    return *this;
}

const Tween& Tween::easeElastic(float amplitude, float periodInSeconds) const
{
    if (TweenState* tween = state()) {
        // As a share of one pass: 0.1 s in a tween of 0.4 s gives 0.25. It is worked out here once
        // and doesn't follow a later change of seconds.
        const float period = periodInSeconds / static_cast<float>(tween->seconds);
        tween->easing = [amplitude, period](float time) { return easeOutElastic(time, amplitude, period); };
    }
    return *this;
}

const Tween& Tween::only(Along axis) const
{
    if (TweenState* tween = state())
        tween->axis = static_cast<int>(axis);
    return *this;
}

const Tween& Tween::on(Clock clock) const
{
    if (TweenState* tween = state())
        tween->clock = clock;
    return *this;
}

const Tween& Tween::delay(double seconds) const
{
    if (TweenState* tween = state()) {
        refuseInSequence(*tween);
        tween->delay = seconds;
        // Time runs up from -delay, and values move from 0 on: a delay of 0.5 starts it at -0.5.
        tween->time = -seconds;
    }
    return *this;
}

const Tween& Tween::speed(float factor) const
{
    if (TweenState* tween = state())
        tween->speed = static_cast<double>(factor);
    return *this;
}

const Tween& Tween::loop(int times, Loop kind) const
{
    if (TweenState* tween = state()) {
        refuseInSequence(*tween);
        tween->loops = times;
        tween->loopKind = kind;
    }
    return *this;
}

const Tween& Tween::bindTo(const Thing& owner) const
{
    if (TweenState* tween = state())
        tween->owner = LifeTie(owner);
    return *this;
}

const Tween& Tween::id(TweenId id) const
{
    if (TweenState* tween = state())
        tween->id = id;
    return *this;
}

ReusableTween Tween::reusable() const
{
    if (TweenState* tween = state()) {
        refuseInSequence(*tween);
        // removeEnded() then only unlists it when it is over, and its state stays for a restart.
        tween->isReusable = true;
    }
    return ReusableTween(*this);
}

const Tween& Tween::onStarted(Call call) const
{
    if (TweenState* tween = state())
        tween->started = std::move(call);
    return *this;
}

const Tween& Tween::onStep(Call call) const
{
    if (TweenState* tween = state())
        tween->stepped = std::move(call);
    return *this;
}

const Tween& Tween::onCompleted(Call call) const
{
    if (TweenState* tween = state())
        tween->completed = std::move(call);
    return *this;
}

const Tween& Tween::onEnded(Call call) const
{
    if (TweenState* tween = state())
        tween->ended = std::move(call);
    return *this;
}

Tween::Call Tween::asCall(const Callback<>& callback)
{
    return [callback] {
        if (!callback.isGone())
            callback();
    };
}

Task<> Tween::ended() const
{
    struct End {
        TweenState* tween;
        Waiter waiter{};
        bool await_ready() const { return !tween || tween->status == Status::Over || Motion::isClosing(); }
        void await_suspend(std::coroutine_handle<> coroutine) { tween->waiters.add(waiter, coroutine); }
        void await_resume() const
        {
            // cancelWaits() resumes waiters whose tweens haven't ended; the throw keeps the code
            // after the await from running.
            if (Motion::isClosing())
                throwCancelled();
        }
    };
    // The lambda is a temporary, so the state goes in as a parameter, which the coroutine's frame
    // keeps; a capture would be gone when it resumes.
    return [](TweenState* tween) -> Task<> { co_await End{tween}; }(state());
}

void Tween::pause() const
{
    // An ended one marked as paused would no longer count as over, and removeEnded() would keep
    // it.
    if (TweenState* tween = state(); tween && tween->status == Status::Running)
        tween->status = Status::Paused;
}

void Tween::play() const
{
    TweenState* tween = state();
    if (!tween)
        return;
    tween->isBackwards = false;
    // A running one isn't started again, as start() would cost it this frame's step.
    if (tween->status != Status::Running)
        list().start(*tween);
}

void Tween::playBackwards() const
{
    TweenState* tween = state();
    if (!tween)
        return;
    tween->isBackwards = true;
    if (tween->status != Status::Running)
        list().start(*tween);
}

void Tween::rewind() const
{
    TweenState* tween = state();
    if (!tween)
        return;
    // goToStart() writes no value while a tie is gone, so the ties are renewed first.
    tween->renewLives();
    tween->goToStart();
    list().start(*tween);
    tween->status = Status::Paused;
}

void Tween::restart() const
{
    TweenState* tween = state();
    if (!tween)
        return;
    tween->renewLives();
    tween->goToStart();
    tween->isBackwards = false;
    list().start(*tween);
}

void Tween::kill() const
{
    if (TweenState* tween = state()) {
        // A sequence places its parts without a look at their status; this flag makes movePart()
        // pass over it.
        tween->isLeftOut = tween->sequence != nullptr;
        tween->stop();
    }
}

void Tween::complete() const
{
    if (TweenState* tween = state(); tween && tween->status != Status::Over) {
        tween->isLeftOut = tween->sequence != nullptr;
        tween->finish();
    }
}

bool Tween::isRunning() const
{
    const TweenState* tween = state();
    return tween && tween->status == Status::Running;
}

bool Tween::isOver() const
{
    const TweenState* tween = state();
    return !tween || tween->status == Status::Over;
}

double Tween::seconds() const
{
    const TweenState* tween = state();
    return tween ? tween->seconds : 0;
}

ReusableTween::~ReusableTween()
{
    // The state stays until the next removeEnded(), so the owner can go during one of the tween's
    // own call-backs. A moved-from object names no tween and forgets nothing.
    if (TweenState* tween = state())
        list().forget(*tween);
}

void ReusableTween::restartBetween(std::optional<Vec4> from, const Vec4& to, double seconds) const
{
    TweenState* tween = state();
    if (!tween)
        return;
    tween->renewLives();
    // Makes goToStart() below show the new start value or, without one, lets begin() read the
    // present value.
    tween->forgetStart();
    tween->givenStart = from;
    tween->to = to;
    tween->seconds = seconds;
    tween->goToStart(); // at once: nothing may flash up at its old place
    tween->isBackwards = false;
    list().start(*tween);
}

} // namespace eng
