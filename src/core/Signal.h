#pragma once

#include "engine/objects/Callback.h"

namespace Corvane {

class BaseSignal {
public:
    virtual ~BaseSignal() = default;
};

/// The listeners of one message. The newest hears it first; one that fails is dropped for good.
template <class... Payload> class Signal final : public BaseSignal {
public:
    using Callback = eng::Callback<Payload...>;

    void AddListener(const Callback& callback)
    {
        if (std::find(m_Listeners.begin(), m_Listeners.end(), callback) == m_Listeners.end())
            m_Listeners.push_back(callback);
    }

    void RemoveListener(const Callback& callback)
    {
        const auto found = std::find(m_Listeners.begin(), m_Listeners.end(), callback);
        if (found != m_Listeners.end())
            *found = {}; // the place stays: a dispatch may be on its way through the list
    }

    void Dispatch(Payload... payload)
    {
        ++m_Dispatching;
        for (size_t i = m_Listeners.size(); i-- > 0;) {
            const Callback listener = m_Listeners[i];
            if (!listener)
                continue;
            if (listener.isGone()) {
                m_Listeners[i] = {};
                continue;
            }
            try {
                listener(payload...);
            } catch (...) {
                m_Listeners[i] = {};
                eng::logException(std::current_exception(), listener.thing());
            }
        }
        if (--m_Dispatching == 0)
            std::erase_if(m_Listeners, [](const Callback& listener) { return !listener; });
    }

private:
    std::vector<Callback> m_Listeners;
    int m_Dispatching = 0;
};

} // namespace Corvane
