#pragma once

#include "engine/objects/Callback.h"

namespace Corvane {

class BaseSignal {
public:
    virtual ~BaseSignal() = default;
};

/// The listeners of one message. The newest hears it first; one that fails is reported, and the others still
/// hear it.
template <class... Payload> class Signal final : public BaseSignal {
public:
    using Callback = eng::Callback<Payload...>;

    void AddListener(const Callback& callback)
    {
        if (!m_Listeners.has(callback))
            m_Listeners.add(callback);
    }
    void RemoveListener(const Callback& callback) { m_Listeners.remove(callback); }

    void Dispatch(Payload... payload)
    {
        m_Listeners.walk(List::Order::NewestFirst,
            [&](const Callback& listener) { eng::guard(listener.thing(), [&] { listener(payload...); }); });
    }

private:
    using List = eng::ListenerList<Payload...>;
    List m_Listeners;
};

} // namespace Corvane
