#pragma once

#include "engine/assets/AssetRef.h"
#include "engine/motion/Clip.h"
#include "engine/objects/Object.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/Time.h"

namespace eng {

class ClipBinding;

/// What one player does with one clip. All of it may be changed at any time.
struct ClipState {
    std::shared_ptr<const Clip> clip;
    float seconds = 0; // its length
    float time = 0; // set by hand it shows in the same frame
    float speed = 1; // 0: pause, negative: backwards
    ClipWrap wrap = ClipWrap::Once;
    Clock clock = Clock::Game;
};

/// Plays clips on its object and everything below, one at a time. It knows its own clips and, by their names,
/// the movements of the model on its object.
class ClipPlayer final : public Component {
    DESCRIBED(ClipPlayer, Component)
    FIELD(std::vector<AssetRef<Clip>>, m_clips, storedAs("clips"));
    FIELD(AssetRef<Clip>, m_defaultClip, storedAs("clip")); // may be left out of the list
    FIELD(bool, m_playsByItself, storedAs("playsByItself"))
        = true; // the default clip, or else the movement of its model, when it is switched on
    FIELD(std::string, m_movement, storedAs("movement")) = "idle";

public:
    ClipPlayer();
    ~ClipPlayer() override;

    void add(const AssetRef<Clip>& clip);
    void remove(std::string_view name);
    const std::shared_ptr<Clip>& defaultClip() const { return m_defaultClip.share(); } // may be none
    void setDefaultClip(const AssetRef<Clip>& clip);
    void setPlaysByItself(bool plays) { m_playsByItself = plays; }

    bool has(std::string_view name) const { return find(name) != nullptr; }
    ClipState& state(std::string_view name); // throws for an unknown clip

    /// Stops the others, and goes on from the clip's time. An inactive player logs an error and plays
    /// nothing.
    void play(std::string_view name) { play(name, 0); }
    void play() { play(requireDefault()); }
    void play(std::string_view name, float fadeSeconds); // comes smoothly from what shows now
    void playFrom(std::string_view name, float time);
    void stop(); // everything stays as it shows; the clip begins anew next time
    bool isPlaying() const { return m_playing != nullptr; }
    const ClipState* playing() const; // none when it doesn't
    void apply(); // shows the present pose now
    void showPose(std::string_view name, float time); // and stops; also while it is switched off

    /// Until it doesn't play any more, is switched off or gone; loops never end by themselves.
    Task<> ended();

protected:
    void enabled() override;
    void disabled() override;

private:
    friend class Motion;
    struct Entry;

    Entry* find(std::string_view name) const;
    Entry& require(std::string_view name) const;
    std::string_view requireDefault() const;
    void show(Entry& entry);
    void advance();
    void applyChangedTime();
    void finish();
    void cancelWaits() { m_waiters.resumeAll(); }

    mutable std::vector<std::shared_ptr<Entry>> m_entries; // of the clips that were asked for
    std::shared_ptr<Entry> m_playing;
    float m_shownTime = 0;
    float m_fadeSeconds = 0, m_fadeTime = 0;
    bool m_isFresh = false; // nothing has been passed yet: events at its very time are due
    int64_t m_startFrame = 0;
    Waiters m_waiters;
};

} // namespace eng
