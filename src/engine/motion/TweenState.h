#pragma once

#include "engine/motion/Tween.h"
#include "engine/motion/TweenWay.h"

namespace eng {

/// Tells that a thing is gone, or came back from a pool as something else.
class LifeTie {
public:
    LifeTie() = default;
    explicit LifeTie(const Thing& thing)
        : m_life(Slots::keyOf(thing))
        , m_thing(Slots::innerKeyOf(thing))
    {
    }
    bool isSet() const { return m_thing.life != 0; }
    bool isGone() const { return isSet() && !Slots::exists(m_life); }
    Thing* thing() const { return Slots::thing(m_life); }
    /// For what belongs to the thing itself and is used in each of its lives.
    void renew()
    {
        if (const Thing* thing = Slots::thing(m_thing))
            m_life = Slots::keyOf(*thing);
    }

private:
    HandleKey m_life, m_thing;
};

/// One tween, or one part of a sequence.
class TweenState {
public:
    enum class Kind : uint8_t {
        Value,
        Sequence,
        Rest, // an interval or a call
    };

    // --- what it moves
    const Kind kind;
    std::function<Vec4()> read; // may be none
    std::function<void(const Vec4&)> write;
    std::optional<Vec4> givenStart; // none: where things are when it begins
    Vec4 from{0}, to{0};
    std::shared_ptr<TweenWay> way; // none: the straight line
    std::function<float(float)> easing; // none: by `ease`
    Ease ease = Ease::OutQuad;
    int axis = -1; // all
    LifeTie target, owner;

    // --- how it runs
    double seconds = 0; // of one pass
    double delay = 0;
    double speed = 1;
    int loops = 1; // 0: without end
    Loop loopKind = Loop::Again;
    Clock clock = Clock::Game;
    TweenId id;
    std::function<void()> started, stepped, completed, ended;
    Waiters waiters;

    // --- how far it is
    enum class Status : uint8_t { Running, Paused, Over };
    Status status = Status::Running;
    bool isBackwards = false;
    bool isReusable = false;
    bool isListed = false; // among those that advance
    int64_t startFrame = 0; // its time begins with the next frame
    double time = 0; // of all passes; below 0 while the delay lasts

    // --- its place in a sequence
    TweenState* sequence = nullptr;
    double at = 0; // when its delay begins
    std::vector<TweenState*> parts; // by that time
    double lastAt = 0; // of the part that came last, for those that join it
    bool isLeftOut = false; // killed or completed by itself, until the sequence restarts

    const uint32_t slot; // in the list of all
    const uint64_t birth; // never used again

    TweenState(Kind kind, uint32_t slot, uint64_t birth)
        : kind(kind)
        , slot(slot)
        , birth(birth)
    {
    }
    double total() const; // of all passes
    double endInSequence() const { return at + delay + total(); }
    bool isGone() const; // it may not touch its object any more
    bool moves(const Thing& thing) const; // itself or a part; for an object also its components

    void renewLives(); // it belongs to pooled things, and starts in a new life of theirs
    void advance(double step);
    void seek(double newTime);
    void forgetStart(); // the next step reads the start values anew
    void goToStart(); // puts them back
    void finish(); // all the way to the end, and over
    void stop(); // over, as it stands

private:
    struct Pass {
        int index;
        double time;
    };
    Pass passAt(double time) const;
    void begin();
    void showValue();
    void put(const Vec4& value);
    void playParts();
    void moveParts(double partTime);
    void movePart(TweenState& part, double sequenceTime);
    void rewindParts();
    bool hasMovingPartLeft() const;
    void tell(const std::function<void()>& call) const;
    void tellEnded();

    enum class Place : uint8_t { Before, Inside, After };
    Place m_place = Place::Before; // of its turn in the sequence
    bool m_hasStart = false; // start values are known
    bool m_wasStartTold = false;
    int m_pass = 0;
    Vec4 m_shown{0};
    double m_partTime = 0; // how far the parts are in their pass
};

TweenState* stateOf(const Tween& tween); // none when it is forgotten

} // namespace eng
