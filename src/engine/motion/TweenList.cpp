/*
 * Keeps the states in slots that are used again, and beside them a list of plain pointers to those
 * that play. Each advance() moves the running ones in that list and then sweeps out the ended
 * ones. Call-backs may start, stop or join tweens in the middle of the walk, so entries are only
 * emptied or added during it, and states are freed after it.
 */
#include "engine/motion/TweenList.h"

#include <algorithm>

namespace eng {

namespace {

uint64_t s_Births = 0; // counts on from engine to engine, so that no name of an old tween fits a new one

} // namespace

TweenState& TweenList::add(TweenState::Kind kind)
{
    if (m_freeSlots.empty()) {
        m_freeSlots.push_back(static_cast<uint32_t>(m_tweens.size()));
        m_tweens.emplace_back();
    }
    const uint32_t slot = m_freeSlots.back();
    m_freeSlots.pop_back();
    m_tweens[slot] = std::make_unique<TweenState>(kind, slot, ++s_Births);
    start(*m_tweens[slot]);
    return *m_tweens[slot];
}

TweenState* TweenList::find(uint32_t slot, uint64_t birth) const
{
    // The slot may have a new tenant: a name with slot 3 and birth 7 finds nothing once birth 9
    // lives there.
    if (slot >= m_tweens.size() || !m_tweens[slot] || m_tweens[slot]->birth != birth)
        return nullptr;
    return m_tweens[slot].get();
}

void TweenList::start(TweenState& tween)
{
    tween.status = TweenState::Status::Running;
    // advance() gives it a step of 0 in this frame, so it begins at its start and not a frame
    // further on.
    tween.startFrame = Time::current().frame();
    if (!std::exchange(tween.isListed, true))
        m_playing.push_back(&tween);
}

void TweenList::handOver(TweenState& part, TweenState& sequence)
{
    // Emptied, not erased: advance() may be walking this list by index.
    std::replace(m_playing.begin(), m_playing.end(), &part, static_cast<TweenState*>(nullptr));
    part.isListed = part.isReusable = false;
    part.sequence = &sequence;
    // Parts stay sorted by their beginning, and equal ones in the order they joined: a new one at
    // 1 goes behind those already at 1.
    const auto place = std::upper_bound(sequence.parts.begin(), sequence.parts.end(), part.at,
        [](double at, const TweenState* other) { return at < other->at; });
    sequence.parts.insert(place, &part);
    sequence.lastAt = part.at;
    sequence.seconds = std::max(sequence.seconds, part.endInSequence());
}

void TweenList::advance()
{
    const Time& time = Time::current();
    const size_t count = m_playing.size(); // what starts meanwhile begins with the next frame
    for (size_t i = 0; i < count; ++i) {
        TweenState* tween = m_playing[i];
        if (tween && tween->status == TweenState::Status::Running)
            tween->advance(
                tween->startFrame == time.frame() ? 0 : static_cast<double>(frameTime(tween->clock)));
    }
    removeEnded();
}

void TweenList::removeEnded()
{
    std::erase_if(m_playing, [this](TweenState* tween) {
        if (tween && tween->status != TweenState::Status::Over)
            return false;
        if (tween) {
            tween->isListed = false;
            if (!tween->isReusable)
                m_leaving.push_back(tween);
        }
        return true;
    });
    // What their call-backs hold may end with them, and run code that starts tweens.
    for (size_t i = 0; i < m_leaving.size(); ++i)
        free(*m_leaving[i]);
    m_leaving.clear();
}

void TweenList::forget(TweenState& tween)
{
    if (tween.sequence)
        return; // that one owns it
    tween.isReusable = false;
    tween.stop();
    // One that had ended is no longer listed, and removeEnded() frees only what it finds in the
    // list.
    if (!std::exchange(tween.isListed, true))
        m_playing.push_back(&tween);
}

void TweenList::free(TweenState& tween)
{
    for (TweenState* part : tween.parts)
        free(*part);
    const uint32_t slot = tween.slot;
    // The state dies at the end of this function, when its slot is already empty and free again,
    // so code run by its destructor may add tweens.
    const auto leaving = std::move(m_tweens[slot]);
    m_freeSlots.push_back(slot);
}

void TweenList::cancelWaits()
{
    for (size_t i = 0; i < m_tweens.size(); ++i)
        if (m_tweens[i])
            m_tweens[i]->waiters.resumeAll();
}

} // namespace eng
