#pragma once

#include "engine/types/Cast.h"
#include "engine/types/ValueType.h"

#include <cstdint>
#include <functional>
#include <utility>

namespace eng {

/// What handles can point to: objects and components. Main thread only.
class Thing {
public:
    Thing(const Thing&) = delete;
    Thing& operator=(const Thing&) = delete;
    virtual ~Thing();

    uint64_t id() const { return m_id; } // never used again

    /// Called once when the thing leaves its scene, after its `destroyed` hook. One function at most: a
    /// second call with the same one changes nothing.
    using EndCall = void (*)(const Thing&);
    void callAtEnd(EndCall call) const { m_endCall = call; }

protected:
    Thing();
    void ended() const
    {
        if (m_endCall)
            std::exchange(m_endCall, nullptr)(*this);
    }

private:
    friend class Slots;
    uint64_t m_id;
    mutable EndCall m_endCall = nullptr;
    uint32_t m_slot;
};

/// For objects outside the scenes: as a member it lets callbacks and waits notice that their owner is gone.
class LifeMark final : public Thing {
public:
    ~LifeMark() override { ended(); }
};

/// Where handles look up whether their thing still lives. `birth` names the thing, `life` one of the lives
/// that a pooled thing has; both are 0 in an empty handle.
struct HandleKey {
    uint32_t slot = 0, birth = 0, life = 0;
    bool operator==(const HandleKey&) const = default;
};

class Slots {
public:
    static HandleKey keyOf(const Thing& thing);
    /// For references inside one tree: it holds through all lives of the thing, until it is freed.
    static HandleKey innerKeyOf(const Thing& thing);
    static bool exists(HandleKey key)
    {
        const Slot& slot = s_slots[key.slot];
        return slot.birth == key.birth && (key.life == slot.life || key.life == InnerLife) && key.life != 0;
    }
    static Thing* thing(HandleKey key) { return exists(key) ? s_slots[key.slot].thing : nullptr; }
    static void endLife(Thing& thing); // handles taken before read as gone
    static void gone(Thing& thing); // all but inner references read as gone; the thing is about to be freed

    static constexpr uint32_t InnerLife = UINT32_MAX;

private:
    friend class Thing;
    struct Slot {
        Thing* thing = nullptr;
        uint32_t birth = 0, life = 1;
    };
    static uint32_t take(Thing& thing);
    static void free(uint32_t slot);
    static Slot* s_slots; // one large reservation: it never moves, and only touched pages cost memory
};

[[noreturn]] void throwGone(const std::type_info& type);

/// A pointer to an object or component (or an interface of one) that may be asked at any time whether its
/// target still exists. Using a gone one throws; it never crashes.
template <class T> class Handle {
public:
    Handle() = default;
    Handle(std::nullptr_t) { }
    Handle(T* target)
        : m_target(target)
    {
        if (const Thing* thing = as<const Thing>(target))
            m_key = Slots::keyOf(*thing);
    }
    Handle(const Handle& other)
        : m_target(other.m_target)
        , m_key(other.outerKey())
    {
    }
    Handle(Handle&& other) noexcept = default;
    template <class Other>
        requires std::is_convertible_v<Other*, T*>
    Handle(const Handle<Other>& other)
        : m_target(other.raw())
        , m_key(other.outerKey())
    {
    }
    Handle& operator=(const Handle& other)
    {
        m_target = other.m_target;
        m_key = other.outerKey();
        return *this;
    }
    Handle& operator=(Handle&& other) noexcept = default;

    bool exists() const { return Slots::exists(m_key); }
    explicit operator bool() const { return exists(); }
    T* get() const { return exists() ? m_target : nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const
    {
        if (!exists())
            throwGone(typeid(T));
        return *m_target;
    }

    /// Two handles to one dead thing stay equal, so that lists can drop it.
    template <class Other> bool operator==(const Handle<Other>& other) const
    {
        return outerKey() == other.outerKey();
    }
    bool operator==(std::nullptr_t) const { return !exists(); }
    bool operator==(const T* target) const { return get() == target; }
    size_t hash() const { return m_key.slot * 0x9E3779B97F4A7C15u + m_key.birth; }

    T* raw() const { return m_target; }
    HandleKey outerKey() const
    {
        if (m_key.life != Slots::InnerLife)
            return m_key;
        const Thing* thing = Slots::thing(m_key);
        return thing ? Slots::keyOf(*thing) : HandleKey{m_key.slot, m_key.birth, 0};
    }

    static const eng::ValueType& valueType();

private:
    template <class Target> friend class ReferenceValueOf;
    T* m_target = nullptr;
    HandleKey m_key;
};

/// The first part of the thing that is a T: itself, or for an object one of its components.
void* findTarget(Thing& thing, void* (*castComponent)(Thing& component));

template <class T> class ReferenceValueOf final : public ReferenceValue {
public:
    ReferenceValueOf()
        : ReferenceValue(Kind::Reference)
    {
    }
    bool assign(void* handle, Thing* target) const override
    {
        auto& reference = *static_cast<Handle<T>*>(handle);
        reference = {};
        if (!target)
            return true;
        void* found = findTarget(*target, [](Thing& thing) -> void* { return as<T>(&thing); });
        if (!found)
            return false;
        reference.m_target = static_cast<T*>(found);
        reference.m_key = Slots::innerKeyOf(*as<Thing>(reference.m_target));
        return true;
    }
    Thing* get(const void* handle) const override
    {
        T* target = static_cast<const Handle<T>*>(handle)->get();
        return target ? as<Thing>(target) : nullptr;
    }
    std::string targetName() const override;
    void copy(void* to, const void* from) const override
    {
        *static_cast<Handle<T>*>(to) = *static_cast<const Handle<T>*>(from);
    }
};

std::string className(const std::type_info& type);

template <class T> std::string ReferenceValueOf<T>::targetName() const
{
    return className(typeid(T));
}

template <class T> const eng::ValueType& Handle<T>::valueType()
{
    static const ReferenceValueOf<T> type;
    return type;
}

} // namespace eng

template <class T> struct std::hash<eng::Handle<T>> {
    size_t operator()(const eng::Handle<T>& handle) const { return handle.hash(); }
};
