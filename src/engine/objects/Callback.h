#pragma once

#include "engine/base/Log.h"
#include "engine/objects/Handle.h"

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstring>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace eng {

template <class Class>
concept HasLifeMark = requires(const Class& object) {
    { object.lifeMark() } -> std::convertible_to<const LifeMark&>;
};

/// An object and a member function of it, or a free function. Two are equal when both parts are, so a fresh
/// equal one unsubscribes. An owner that is gone is noticed and never called, if it is a component or has a
/// life mark; nor is it taken for a later object at its address.
template <class... Arguments> class Callback {
public:
    Callback() = default;
    Callback(void (*function)(Arguments...))
        : m_call([](const Callback& self, Arguments... arguments) {
            self.template function<void (*)(Arguments...)>()(std::forward<Arguments>(arguments)...);
        })
    {
        keep(function);
    }
    template <class Class, class Owner>
        requires std::is_convertible_v<Class*, Owner*>
    Callback(Class* object, void (Owner::*function)(Arguments...))
        : m_object(static_cast<Owner*>(object))
        , m_call([](const Callback& self, Arguments... arguments) {
            (static_cast<Owner*>(self.m_object)->*self.template function<void (Owner::*)(Arguments...)>())(
                std::forward<Arguments>(arguments)...);
        })
    {
        keep(function);
        if constexpr (std::is_base_of_v<Thing, Class>) {
            m_thing = Slots::keyOf(*object);
            m_isThing = true;
        } else if constexpr (HasLifeMark<Class>) {
            m_thing = Slots::keyOf(object->lifeMark());
            m_isThing = true;
        }
    }

    /// Does nothing while it names nobody.
    void operator()(Arguments... arguments) const
    {
        if (m_call)
            m_call(*this, std::forward<Arguments>(arguments)...);
    }
    explicit operator bool() const { return m_call != nullptr; }
    bool isGone() const { return m_isThing && !Slots::exists(m_thing); }
    const Thing* thing() const { return m_isThing ? Slots::thing(m_thing) : nullptr; }
    bool operator==(const Callback& other) const
    {
        return m_object == other.m_object && m_call == other.m_call && m_function == other.m_function
            && m_thing == other.m_thing;
    }

private:
    template <class Function> void keep(Function function)
    {
        static_assert(sizeof function <= sizeof m_function);
        std::memcpy(m_function.data(), &function, sizeof function);
    }
    template <class Function> Function function() const
    {
        Function function;
        std::memcpy(&function, m_function.data(), sizeof function);
        return function;
    }

    void* m_object = nullptr;
    void (*m_call)(const Callback&, Arguments...) = nullptr;
    std::array<std::byte, 2 * sizeof(void*)> m_function{};
    HandleKey m_thing;
    bool m_isThing = false;
};

/// Hears any notice, whatever its values are: behind the events that templates bind.
class EventHearer {
public:
    const LifeMark& lifeMark() const { return m_life; }
    template <class... Values> void hear(Values...) { heard(); }

protected:
    ~EventHearer() = default;
    virtual void heard() = 0;

private:
    LifeMark m_life;
};

/// Unsubscribes when it goes: for listeners that are no components.
class [[nodiscard]] Subscription {
public:
    Subscription() = default;
    explicit Subscription(std::function<void()> end)
        : m_end(std::move(end))
    {
    }
    Subscription(Subscription&& other) noexcept
        : m_end(std::exchange(other.m_end, nullptr))
    {
    }
    Subscription& operator=(Subscription&& other) noexcept
    {
        std::swap(m_end, other.m_end);
        return *this;
    }
    ~Subscription() { end(); }
    void end()
    {
        if (const auto ending = std::exchange(m_end, nullptr))
            ending();
    }

private:
    std::function<void()> m_end;
};

/// Listeners in the order in which they came. They may come and go while somebody walks the list.
template <class... Arguments> class ListenerList {
public:
    using Listener = Callback<Arguments...>;

    void add(const Listener& listener)
    {
        if (m_walks == 0 && m_all.size() == m_all.capacity())
            tidy(); // before it grows: most come and go without ever being told anything
        m_all.push_back(listener);
    }
    void remove(const Listener& listener)
    {
        const auto found = std::find(m_all.begin(), m_all.end(), listener);
        if (found != m_all.end())
            *found = {}; // the place stays: somebody may be on the way through the list
    }
    void clear() { std::fill(m_all.begin(), m_all.end(), Listener()); }
    bool has(const Listener& listener) const
    {
        return std::find(m_all.begin(), m_all.end(), listener) != m_all.end();
    }
    bool hasAny() const { return !std::all_of(m_all.begin(), m_all.end(), &isOver); }

    enum class Order { OldestFirst, NewestFirst };
    /// Calls `tell(listener)`, which mustn't throw. Those who join meanwhile hear the next one.
    template <class Tell> void walk(Order order, Tell&& tell)
    {
        ++m_walks;
        const size_t count = m_all.size();
        for (size_t i = 0; i < count; ++i) {
            const size_t place = order == Order::OldestFirst ? i : count - 1 - i;
            const Listener listener = m_all[place];
            if (!isOver(listener))
                tell(listener);
        }
        if (--m_walks == 0)
            tidy();
    }

private:
    static bool isOver(const Listener& listener) { return !listener || listener.isGone(); }
    void tidy() { std::erase_if(m_all, &isOver); }

    std::vector<Listener> m_all;
    int m_walks = 0;
};

/// What a control or service tells its listeners, in the order in which they came. Listeners may come and go
/// while it is told; one that fails is reported, and the others still hear it.
template <class... Arguments> class Notice {
public:
    using Listener = Callback<Arguments...>;

    void add(const Listener& listener)
    {
        if (!m_listeners)
            m_listeners = std::make_shared<List>();
        m_listeners->add(listener);
    }
    void add(EventHearer& hearer) { add(Listener(&hearer, &EventHearer::hear<Arguments...>)); }
    void remove(const Listener& listener)
    {
        if (m_listeners)
            m_listeners->remove(listener);
    }
    void clear()
    {
        if (m_listeners)
            m_listeners->clear();
    }
    Subscription subscribe(const Listener& listener)
    {
        add(listener);
        return Subscription([weak = std::weak_ptr(m_listeners), listener] {
            if (const auto listeners = weak.lock())
                listeners->remove(listener);
        });
    }

    void tell(Arguments... arguments) const
    {
        const auto listeners = m_listeners; // stay, even if one of them destroys this notice
        if (!listeners)
            return;
        listeners->walk(List::Order::OldestFirst,
            [&](const Listener& listener) { guard(listener.thing(), [&] { listener(arguments...); }); });
    }
    bool hasListeners() const { return m_listeners && m_listeners->hasAny(); }

private:
    using List = ListenerList<Arguments...>;
    std::shared_ptr<List> m_listeners; // none before the first
};

} // namespace eng
