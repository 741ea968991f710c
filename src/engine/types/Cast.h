#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <type_traits>

namespace eng {

/// Remembers for each concrete class where its part of another class or interface lies, so that a repeated
/// dynamic cast costs one probe. Main thread only.
class CastCache {
public:
    static constexpr ptrdiff_t NoCast = PTRDIFF_MAX;

    template <class Ask> ptrdiff_t find(const void* concreteClass, Ask&& ask)
    {
        Entry& entry
            = m_entries[reinterpret_cast<uintptr_t>(concreteClass) / 8 * 0x9E3779B1u >> 7 & (Size - 1)];
        if (entry.concreteClass != concreteClass)
            entry = {concreteClass, ask()};
        return entry.offset;
    }

private:
    static constexpr size_t Size = 256;
    struct Entry {
        const void* concreteClass = nullptr;
        ptrdiff_t offset = NoCast;
    };
    std::array<Entry, Size> m_entries{};
};

/// dynamic_cast for any pointer to a polymorphic class; none for none.
template <class T, class From> T* as(From* from)
{
    if (!from)
        return nullptr;
    if constexpr (std::is_base_of_v<T, From>) {
        return from;
    } else {
        static CastCache cache;
        const void* concreteClass; // the table of virtual functions stands for the class
        std::memcpy(&concreteClass, static_cast<const void*>(from), sizeof concreteClass);
        const ptrdiff_t offset = cache.find(concreteClass, [from] {
            T* found = dynamic_cast<T*>(from);
            return found ? reinterpret_cast<const char*>(found) - reinterpret_cast<const char*>(from)
                         : CastCache::NoCast;
        });
        if (offset == CastCache::NoCast)
            return nullptr;
        using Byte = std::conditional_t<std::is_const_v<From>, const char, char>;
        return reinterpret_cast<T*>(reinterpret_cast<Byte*>(from) + offset);
    }
}

template <class T, class From> bool is(const From* from)
{
    return as<const T>(from) != nullptr;
}

} // namespace eng
