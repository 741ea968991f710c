#pragma once

#include "engine/tasks/Task.h"
#include "engine/tasks/Time.h"

namespace eng {

/// The points of a frame where tasks go on, in this order.
enum class FramePoint {
    Early, // after input: tasks that wait for assets
    Update, // after all `update` hooks
    Late, // after all `lateUpdate` hooks
    End, // after drawing
};

/// A wait of one coroutine for a point of a frame and perhaps a condition. Lives in the coroutine.
class FrameWait : private Waiter, private CancelListener {
public:
    FrameWait(FramePoint point, CancelToken token)
        : m_point(point)
        , m_token(std::move(token))
    {
    }
    virtual ~FrameWait() = default;

    bool await_ready()
    {
        m_wasCancelled = m_token.isCancelled();
        return m_wasCancelled || isOverAtOnce();
    }
    void await_suspend(std::coroutine_handle<> waiting);
    void await_resume() const
    {
        if (m_wasCancelled)
            throwCancelled();
        if (m_failure)
            std::rethrow_exception(m_failure);
    }

protected:
    virtual bool isOverAtOnce() { return false; }
    virtual bool isOver() { return true; } // asked at the point, once a frame
    void failWith(std::exception_ptr failure) { m_failure = std::move(failure); }

private:
    friend class FrameWaits;
    void cancelled() override;

    FramePoint m_point;
    CancelToken m_token;
    bool m_wasCancelled = false;
    std::exception_ptr m_failure;
};

/// Everybody who waits for points of a frame. The engine owns it and tells it when one is reached.
class FrameWaits : public Single<FrameWaits> {
public:
    ~FrameWaits() { cancelAll(); }
    void reach(FramePoint point);
    /// When the program ends: all scoped things in waiting tasks let go.
    void cancelAll();

private:
    friend class FrameWait;
    LinkList m_waits[4];
};

class NextPoint final : public FrameWait {
public:
    using FrameWait::FrameWait;
};

class NextFrame final : public FrameWait {
public:
    explicit NextFrame(CancelToken token)
        : FrameWait(FramePoint::Update, std::move(token))
    {
    }

private:
    bool isOver() override { return Time::current().frame() > m_from; }
    int64_t m_from = Time::current().frame();
};

class Delay final : public FrameWait {
public:
    Delay(double seconds, Clock clock, CancelToken token)
        : FrameWait(FramePoint::Update, std::move(token))
        , m_clock(clock)
        , m_end(Time::current().seconds(clock) + seconds)
    {
    }

private:
    bool isOver() override { return Time::current().seconds(m_clock) >= m_end; }
    Clock m_clock;
    double m_end;
};

template <class Condition> class Until final : public FrameWait {
public:
    Until(Condition condition, CancelToken token)
        : FrameWait(FramePoint::Update, std::move(token))
        , m_condition(std::move(condition))
    {
    }

private:
    bool isOverAtOnce() override { return isOver(); }
    bool isOver() override
    {
        try {
            return m_condition();
        } catch (...) {
            failWith(std::current_exception());
            return true;
        }
    }
    Condition m_condition;
};

/// The next time that point is reached, perhaps still in this frame.
inline NextPoint next(FramePoint point, CancelToken token = {})
{
    return {point, std::move(token)};
}
/// The update point of the next frame.
inline NextFrame nextFrame(CancelToken token = {})
{
    return NextFrame(std::move(token));
}
/// Never ends within the call. Game delays stand while the game does.
inline Delay delay(double seconds, Clock clock = Clock::Game, CancelToken token = {})
{
    return {seconds, clock, std::move(token)};
}
/// Asked at once, then once a frame. What the condition throws reaches the awaiter.
template <class Condition> Until<Condition> until(Condition condition, CancelToken token = {})
{
    return {std::move(condition), std::move(token)};
}

} // namespace eng
