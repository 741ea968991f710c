#pragma once

#include "core/Signal.h"

#include <string>

namespace Corvane {

/// Name and number together are a channel's identity: two objects with the same ones are the same channel.
class Channel {
public:
    const std::string& ToString() const { return m_ChannelName; }

protected:
    Channel(std::string_view channelName, int lineNumber);
    std::shared_ptr<BaseSignal>& Signals() const { return *m_Signals; }

private:
    friend class Messages;
    std::string m_ChannelName;
    std::shared_ptr<BaseSignal>* m_Signals; // of this identity; empty until somebody subscribes
};

template <class... Payload> class MessageChannel final : public Channel {
public:
    explicit MessageChannel(std::string_view channelName = "", int lineNumber = 0)
        : Channel(channelName, lineNumber)
    {
    }

private:
    friend class Messages;
    /// None for a channel whose identity already carries another payload.
    Signal<Payload...>* Find() const { return dynamic_cast<Signal<Payload...>*>(Signals().get()); }
};

/// How features talk that must not call each other. A message reaches everybody before `Publish` returns.
class Messages {
public:
    template <class... Payload>
    static void Subscribe(const MessageChannel<Payload...>& channel,
        const std::type_identity_t<eng::Callback<Payload...>>& callback)
    {
        if (!channel.Signals())
            channel.Signals() = std::make_shared<Signal<Payload...>>();
        if (auto* signal = channel.Find())
            signal->AddListener(callback);
    }

    template <class... Payload>
    static void Unsubscribe(const MessageChannel<Payload...>& channel,
        const std::type_identity_t<eng::Callback<Payload...>>& callback)
    {
        if (auto* signal = channel.Find())
            signal->RemoveListener(callback);
    }

    template <class... Payload>
    static void Publish(const MessageChannel<Payload...>& channel, std::type_identity_t<Payload>... payload)
    {
        if (auto* signal = channel.Find())
            signal->Dispatch(payload...);
    }

    /// Forgets all listeners: between tests.
    static void Clear();
};

} // namespace Corvane
