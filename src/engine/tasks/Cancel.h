#pragma once

#include "engine/objects/Handle.h"
#include "engine/tasks/Waiters.h"

#include <memory>

namespace eng {

/// Somebody who wants to know of a cancellation; it is told once, inside the call that cancels.
class CancelListener : private Link {
public:
    virtual void cancelled() = 0;
    void forget() { unlink(); }

protected:
    ~CancelListener() = default;

private:
    friend class CancelState;
};

class CancelState {
public:
    bool isCancelled() const { return m_cancelled; }
    void cancel();
    void add(CancelListener& listener) { m_listeners.add(listener); }

private:
    bool m_cancelled = false;
    LinkList m_listeners;
};

/// Ends waits from outside. An empty token never does.
class CancelToken {
public:
    CancelToken() = default;
    explicit CancelToken(std::shared_ptr<CancelState> state)
        : m_state(std::move(state))
    {
    }
    bool isCancelled() const { return m_state && m_state->isCancelled(); }
    void throwIfCancelled() const;
    void listen(CancelListener& listener) const
    {
        if (m_state)
            m_state->add(listener);
    }

private:
    std::shared_ptr<CancelState> m_state;
};

class CancelSource {
public:
    CancelSource()
        : m_state(std::make_shared<CancelState>())
    {
    }
    CancelToken token() const { return CancelToken(m_state); }
    bool isCancelled() const { return m_state->isCancelled(); }
    void cancel() const { std::shared_ptr(m_state)->cancel(); }

private:
    std::shared_ptr<CancelState> m_state;
};

/// Cancelled when the object or component leaves at the end of its last frame, after its `destroyed` hook.
CancelToken life(const Thing& thing);

[[noreturn]] void throwCancelled();

} // namespace eng
