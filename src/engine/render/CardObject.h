#pragma once

#include <cstdint>

namespace eng {

/// Something on the graphics card that belongs to a thing in memory. It is made on first use, ends with its
/// owner, and is made anew for a new device. A copy of its owner makes its own. Main thread only, once it is
/// made.
class CardObject {
public:
    enum class Kind : uint8_t { Texture, Buffer, VertexArray, Frame, Surface };

    explicit CardObject(Kind kind)
        : m_kind(kind)
    {
    }
    CardObject(const CardObject& other)
        : m_kind(other.m_kind)
    {
    }
    CardObject(CardObject&& other) noexcept;
    CardObject& operator=(const CardObject&);
    CardObject& operator=(CardObject&& other) noexcept;
    ~CardObject() { free(); }

    bool exists() const; // for the present device
    uint32_t name(); // makes it if need be
    void free();

private:
    Kind m_kind;
    uint32_t m_name = 0;
    uint32_t m_device = 0;
};

} // namespace eng
