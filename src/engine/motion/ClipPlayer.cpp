/*
 * Plays one clip at a time on an object. A clip that is asked for gets an `Entry`, which joins its
 * changeable state with its binding and is kept for the next time. `play` chooses the entry and
 * enters the player in the list of `Motion`, whose steps call `advance` to move the time, show the
 * pose and call events, and later `applyChangedTime` for times set by hand. `finish` ends the
 * playing: it resets the time, leaves the list and wakes whoever waits in `ended`.
 */
#include "engine/motion/ClipPlayer.h"

#include "engine/motion/ClipBinding.h"
#include "engine/motion/Motion.h"

#include <algorithm>

namespace eng {

// Length and wrap are copied into the state when the entry is made; from then on the state's
// values count, and changing them leaves the shared clip alone.
struct ClipPlayer::Entry {
    Entry(std::shared_ptr<const Clip> clip, const Object& root)
        : binding(clip, root)
    {
        const ClipBinding::Length length = binding.length();
        state.wrap = length.wrap;
        state.seconds = length.seconds;
        state.clip = std::move(clip);
    }
    ClipState state;
    ClipBinding binding;
};

namespace {

/// Repeating clips start over, so that long games don't wear out the numbers.
float keptTime(float time, const ClipState& state)
{
    if (state.wrap != ClipWrap::PingPong || state.seconds <= 0)
        return clipMoment(time, state.seconds, state.wrap);
    // Keeps the way back apart from the way there: with 2 seconds, 3 stays 3 and 5 becomes 1.
    // `clipMoment` would turn 3 into 1, and the clip would never come back to its start.
    const float rest = std::fmod(time, 2 * state.seconds);
    return rest < 0 ? rest + 2 * state.seconds : rest;
}

std::shared_ptr<const Clip> clipOfJoints(const ModelClip& movement)
{
    // Its seconds stay 0, so the binding takes the length from the model's movement.
    auto clip = std::make_shared<Clip>();
    clip->name = clip->joints = movement.name();
    return clip;
}

} // namespace

ClipPlayer::ClipPlayer() = default;
ClipPlayer::~ClipPlayer() = default;

void ClipPlayer::add(const AssetRef<Clip>& clip)
{
    remove(clip->name);
    m_clips.push_back(clip);
}

void ClipPlayer::remove(std::string_view name)
{
    // Stops first, so that those who wait for this clip are woken.
    if (m_playing && m_playing->state.clip->name == name)
        stop();
    std::erase_if(m_entries, [&](const auto& entry) { return entry->state.clip->name == name; });
    std::erase_if(m_clips, [&](const AssetRef<Clip>& clip) { return clip && clip->name == name; });
    if (m_defaultClip && m_defaultClip->name == name)
        m_defaultClip = {};
}

void ClipPlayer::setDefaultClip(const AssetRef<Clip>& clip)
{
    m_defaultClip = clip;
}

// Looks among the entries, then the listed clips, the default clip and last the model's movements,
// so a clip hides a movement of the same name. Asking is enough to make the entry, even through
// `has`. Entries are held by pointer, so references to them outlast the growing of the list.
ClipPlayer::Entry* ClipPlayer::find(std::string_view name) const
{
    for (const auto& entry : m_entries)
        if (entry->state.clip->name == name)
            return entry.get();
    std::shared_ptr<const Clip> clip;
    for (const AssetRef<Clip>& known : m_clips)
        if (known && known->name == name)
            clip = known.share();
    if (!clip && m_defaultClip && m_defaultClip->name == name)
        clip = m_defaultClip.share();
    if (!clip) {
        const Model* model = JointBody(object()).model();
        const ModelClip* movement = model ? model->clip(name) : nullptr;
        if (!movement)
            return nullptr;
        clip = clipOfJoints(*movement);
    }
    return m_entries.emplace_back(std::make_shared<Entry>(std::move(clip), object())).get();
}

ClipPlayer::Entry& ClipPlayer::require(std::string_view name) const
{
    if (Entry* entry = find(name))
        return *entry;
    throw Error(ErrorKind::Argument, path(this) + " has no clip \"" + std::string(name) + "\"");
}

std::string_view ClipPlayer::requireDefault() const
{
    if (!m_defaultClip)
        throw Error(ErrorKind::InvalidState, path(this) + " has no default clip");
    return m_defaultClip->name;
}

ClipState& ClipPlayer::state(std::string_view name)
{
    return require(name).state;
}

const ClipState* ClipPlayer::playing() const
{
    return m_playing ? &m_playing->state : nullptr;
}

void ClipPlayer::play(std::string_view name, float fadeSeconds)
{
    Entry& entry = require(name);
    if (!isRunning()) {
        logError("an inactive clip player can't play \"" + std::string(name) + "\"", this);
        return;
    }
    // A clip that already plays just goes on: its time isn't reset and the fade is ignored.
    if (m_playing.get() == &entry)
        return;
    // A player that changes clips is in the list already; added twice, it would advance twice per
    // frame.
    if (m_playing)
        m_playing->state.time = 0;
    else
        Motion::current().clipPlayers().add(*this);
    m_playing = *std::find_if(
        m_entries.begin(), m_entries.end(), [&](const auto& one) { return one.get() == &entry; });
    // In this frame `advance` takes a step of 0, so that the clip's first pose is seen before time
    // moves on.
    m_startFrame = Time::current().frame();
    m_isFresh = true;
    // Differs from a start at 0, so `applyChangedTime` shows the clip in this frame even if
    // `advance` has already run.
    m_shownTime = -1;
    m_fadeSeconds = fadeSeconds;
    m_fadeTime = 0;
    if (fadeSeconds > 0)
        entry.binding.holdPresent();
}

void ClipPlayer::playFrom(std::string_view name, float time)
{
    // Set before playing, because `play` goes on from the entry's time. If the clip plays already,
    // it just jumps there.
    require(name).state.time = time;
    play(name);
}

void ClipPlayer::stop()
{
    if (m_playing)
        finish();
}

void ClipPlayer::finish()
{
    m_playing->state.time = 0;
    m_playing = nullptr;
    // When the program ends, `Motion` may be gone before the player.
    if (Motion* motion = Motion::currentOrNone())
        motion->clipPlayers().remove(*this);
    // Comes last, so that a woken coroutine finds the player stopped and can play something else.
    m_waiters.resumeAll();
}

void ClipPlayer::apply()
{
    if (m_playing)
        show(*m_playing);
}

void ClipPlayer::showPose(std::string_view name, float time)
{
    stop();
    Entry& entry = require(name);
    entry.binding.show(clipMoment(time, entry.state.seconds, entry.state.wrap), 1);
}

void ClipPlayer::show(Entry& entry)
{
    const ClipState& state = entry.state;
    m_shownTime = state.time;
    // 0.05 of a fade of 0.2 seconds gives 0.25; without a fade the share is 1 at once.
    const float share = m_fadeTime < m_fadeSeconds ? m_fadeTime / m_fadeSeconds : 1;
    entry.binding.show(clipMoment(state.time, state.seconds, state.wrap), share);
}

void ClipPlayer::advance()
{
    // The share keeps the entry alive even if an event removes its clip.
    const std::shared_ptr<Entry> entry = m_playing; // its events may play something else
    ClipState& state = entry->state;
    const float step = Time::current().frame() == m_startFrame ? 0 : frameTime(state.clock);
    const float before = state.time, next = before + step * state.speed;
    // Decided from `next` before `keptTime` cuts it to the clip's length. A paused clip is never
    // over.
    const bool isOver = state.wrap == ClipWrap::Once
        && ((state.speed > 0 && next >= state.seconds) || (state.speed < 0 && next <= 0));
    m_fadeTime += step;
    state.time = keptTime(next, state);
    show(*entry);
    // Events are called forwards only. The first time, the range begins a hair before the present
    // time, so that an event at 0 is called when the clip starts at 0. `next` goes in uncut, since
    // `callEvents` counts the rounds from it.
    if (next > before || (m_isFresh && state.speed > 0)) {
        const float after = std::exchange(m_isFresh, false) ? std::nextafter(before, -1.0f) : before;
        entry->binding.callEvents(after, next, state.wrap);
    }
    // An event may have stopped this clip or played another, which mustn't be ended here.
    if (isOver && m_playing == entry)
        finish();
}

void ClipPlayer::applyChangedTime()
{
    if (m_playing->state.time != m_shownTime)
        apply();
}

Task<> ClipPlayer::ended()
{
    struct End {
        ClipPlayer& player;
        Waiter waiter{};
        bool await_ready() const { return !player.m_playing || Motion::isClosing(); }
        void await_suspend(std::coroutine_handle<> coroutine) { player.m_waiters.add(waiter, coroutine); }
        void await_resume() const
        {
            if (Motion::isClosing())
                throwCancelled();
        }
    };
    // The player is a parameter and not a capture: parameters live on in the coroutine, captures
    // would die with the lambda at the end of this line.
    return [](ClipPlayer& player) -> Task<> { co_await End{player}; }(*this);
}

void ClipPlayer::enabled()
{
    // The default clip goes first. The movement is checked with `has`, because `play` throws for a
    // name that the model lacks.
    if (m_playsByItself && m_defaultClip)
        play();
    else if (m_playsByItself && has(m_movement))
        play(m_movement);
}

void ClipPlayer::disabled()
{
    stop();
}

} // namespace eng
