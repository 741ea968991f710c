/*
 * Works out what a tween shows at a given time and tells its call-backs. The list drives a tween
 * through advance(), a sequence drives its parts through movePart(), and both end in seek(), which
 * settles the start value and then writes a value or moves further parts. Time runs from -delay to
 * total(). A call-back may stop the tween at almost any point, so the status is read again after
 * such calls.
 */
#include "engine/motion/TweenState.h"

#include "engine/objects/Component.h"

#include <algorithm>

namespace eng {

double TweenState::total() const
{
    // Without a length even an endless tween has a total of 0 and so comes to an end.
    if (seconds <= 0)
        return 0;
    return loops == 0 ? std::numeric_limits<double>::infinity() : seconds * loops;
}

bool TweenState::isGone() const
{
    return target.isGone() || owner.isGone();
}

bool TweenState::moves(const Thing& thing) const
{
    for (const LifeTie& tie : {target, owner}) {
        const Thing* tied = tie.thing();
        if (!tied)
            continue;
        if (tied == &thing)
            return true;
        // A tie to a component counts for its object too.
        if (const auto* component = as<const Component>(tied); component && &component->object() == &thing)
            return true;
    }
    return std::any_of(
        parts.begin(), parts.end(), [&](const TweenState* part) { return part->moves(thing); });
}

void TweenState::renewLives()
{
    target.renew();
    owner.renew();
    isLeftOut = false;
    for (TweenState* part : parts)
        part->renewLives();
}

void TweenState::advance(double step)
{
    if (isGone()) {
        stop();
        return;
    }
    const double end = total();
    const double next = time + (isBackwards ? -step : step) * speed;
    seek(std::clamp(next, -delay, end));
    if (status != Status::Running)
        return; // a call-back has stopped it
    // Judged by the unclamped time: at 0.95 of 1 a step of 0.1 gives 1.05, which shows 1 and ends
    // it. Backwards it ends at -delay, without the completed call.
    if (isBackwards ? next <= -delay : next >= end) {
        // Set before the calls, so that a restart from one of them isn't overwritten.
        status = Status::Over;
        if (!isBackwards)
            tell(completed);
        tellEnded();
    }
}

void TweenState::seek(double newTime)
{
    time = newTime;
    if (time < 0) {
        if (m_wasStartTold) { // backwards into its delay
            goToStart();
            // goToStart() has set the time to -delay, but it is only as far back as this step
            // went.
            time = newTime;
        }
        return;
    }
    begin();
    if (kind == Kind::Value)
        showValue();
    else if (kind == Kind::Sequence)
        playParts();
    tell(stepped);
}

void TweenState::begin()
{
    if (!m_hasStart) {
        m_hasStart = true;
        // Settled once, when the delay is over, and kept through restarts until forgetStart(). A
        // mover that can't be read starts from what was last shown.
        from = givenStart ? *givenStart : read ? read() : m_shown;
        if (way)
            way->begin(from, seconds);
    }
    if (!std::exchange(m_wasStartTold, true))
        tell(started);
}

// Splits a time into the pass and the time within it. With passes of 2 s, 2.5 gives pass 1 and
// 0.5, or 1.5 when it goes back and forth, as odd passes are mirrored.
TweenState::Pass TweenState::passAt(double passTime) const
{
    if (passTime <= 0)
        return {0, 0};
    Pass pass{0, 0};
    if (passTime >= total()) {
        // The very end belongs to the last pass: 6 s of three 2 s passes is pass 2 at 2 s, where
        // the division would give a pass 3 at 0.
        pass = {std::max(loops, 1) - 1, seconds};
    } else {
        pass.index = static_cast<int>(passTime / seconds);
        pass.time = passTime - pass.index * seconds;
    }
    if (loopKind == Loop::BackAndForth && pass.index % 2 == 1)
        pass.time = seconds - pass.time;
    return pass;
}

void TweenState::showValue()
{
    const double passed = passAt(time).time;
    // The comparison also spares a tween without length the division by 0: it shows its end at
    // once.
    const float linear = passed >= seconds ? 1 : static_cast<float>(passed / seconds);
    const float share = easing ? easing(linear) : eng::ease(ease, linear);
    // A share of exactly 1 writes the end value itself, free of rounding.
    put(way ? way->at(from, to, share) : share == 1 ? to : eng::mix(from, to, share));
}

void TweenState::put(const Vec4& value)
{
    m_shown = value;
    if (axis < 0 || !read) {
        write(value);
        return;
    }
    // Read afresh each time, so that what others do to the remaining axes survives.
    Vec4 present = read();
    present[axis] = value[axis];
    write(present);
}

void TweenState::playParts()
{
    const Pass now = passAt(time);
    const bool turns = loopKind == Loop::BackAndForth;
    // Going from pass 0 to 2 in one step, the parts finish pass 0 and pass 1 before they take
    // their place in pass 2, so none of their calls is skipped.
    while (m_pass != now.index && status != Status::Over) { // whole passes that this step leaves behind
        const bool isForwards = now.index > m_pass;
        // Back and forth, an odd pass runs from seconds to 0, so its far end is 0 when going
        // forwards and seconds when going backwards.
        moveParts(isForwards != (turns && m_pass % 2 == 1) ? seconds : 0);
        m_pass += isForwards ? 1 : -1;
        if (!turns && isForwards)
            rewindParts();
        else if (!turns)
            moveParts(seconds);
    }
    moveParts(now.time);
}

void TweenState::moveParts(double partTime)
{
    // Backwards the parts are moved last to first, so that of several moving the same thing the
    // earliest writes last.
    const bool isForwards = partTime >= m_partTime;
    m_partTime = partTime;
    const size_t count = parts.size();
    for (size_t i = 0; i < count && status != Status::Over; ++i)
        movePart(*parts[isForwards ? i : count - 1 - i], partTime);
}

void TweenState::movePart(TweenState& part, double sequenceTime)
{
    if (part.isLeftOut)
        return;
    const double end = part.endInSequence();
    const Place place = sequenceTime >= end ? Place::After
        : sequenceTime < part.at            ? Place::Before
                                            : Place::Inside;
    // Outside its span a part is moved only when the time crosses into or over it, so its end is
    // told once per crossing.
    if (place == part.m_place && place != Place::Inside)
        return;
    if (part.isGone()) {
        // Counts as done from here on, so it is neither moved nor told again in this pass.
        part.m_place = Place::After;
        part.tellEnded();
        if (!hasMovingPartLeft())
            stop();
        return;
    }
    if (place == Place::Before) {
        part.goToStart();
        return;
    }
    part.m_place = place;
    // Negative while the part waits: at 1 with a delay of 0.5, a sequence time of 1.2 gives -0.3.
    part.seek(place == Place::After ? part.total() : sequenceTime - part.at - part.delay);
    if (place == Place::After) {
        part.tell(part.completed);
        part.tellEnded();
    }
}

void TweenState::rewindParts()
{
    // Last to first: where two parts moved the same thing, the start value of the first must
    // remain.
    for (size_t i = parts.size(); i-- > 0;) {
        if (parts[i]->isLeftOut)
            continue;
        parts[i]->status = Status::Running;
        parts[i]->goToStart();
    }
    m_partTime = 0;
}

void TweenState::goToStart()
{
    if (kind == Kind::Sequence)
        rewindParts();
    const bool isGivenNow = !m_hasStart && givenStart && !sequence; // a part's start shows at its turn
    if (kind == Kind::Value && !isGone() && (m_hasStart || isGivenNow))
        put(isGivenNow ? *givenStart : from);
    m_pass = 0;
    time = -delay;
    m_place = Place::Before;
    m_wasStartTold = false;
}

// Unlike goToStart() it writes no value, and the next begin() settles the start anew.
void TweenState::forgetStart()
{
    for (TweenState* part : parts) {
        part->status = Status::Running;
        part->forgetStart();
    }
    time = -delay;
    m_pass = 0;
    m_partTime = 0;
    m_place = Place::Before;
    m_hasStart = m_wasStartTold = false;
}

// Parts without a target, such as pauses and calls, don't keep a sequence alive.
bool TweenState::hasMovingPartLeft() const
{
    return std::any_of(parts.begin(), parts.end(), [](const TweenState* part) {
        return part->m_place != Place::After
            && (part->kind == Kind::Sequence ? part->hasMovingPartLeft()
                                             : part->target.isSet() && !part->isGone());
    });
}

void TweenState::finish()
{
    if (isGone())
        return stop();
    const int keptLoops = loops;
    // An endless tween ends with its present pass: 5 s into passes of 2 s it gets 3 loops for the
    // moment and goes to 6 s.
    if (loops == 0)
        loops = passAt(time).index + 1;
    seek(total());
    loops = keptLoops;
    // A call-back during seek() has stopped it, and its end is told already.
    if (status == Status::Over)
        return;
    status = Status::Over;
    tell(completed);
    tellEnded();
}

void TweenState::stop()
{
    if (status == Status::Over)
        return;
    status = Status::Over;
    // Parts that are past have told their end.
    for (TweenState* part : parts)
        if (part->m_place != Place::After)
            part->stop();
    tellEnded();
}

void TweenState::tell(const std::function<void()>& call) const
{
    if (call)
        guard(target.thing() ? target.thing() : owner.thing(), call);
}

void TweenState::tellEnded()
{
    tell(ended);
    waiters.resumeAll();
}

} // namespace eng
