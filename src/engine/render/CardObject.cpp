/*
 * Makes and deletes OpenGL objects on demand. `name` creates the object on first use and notes the
 * device's id. When that id no longer matches, the name counts as void and the next use makes a
 * new one.
 */
#include "engine/render/CardObject.h"

#include "engine/render/Device.h"

#include <epoxy/gl.h>

#include <utility>

namespace eng {

namespace {

void make(CardObject::Kind kind, uint32_t* name)
{
    switch (kind) {
    case CardObject::Kind::Texture:
        return glGenTextures(1, name);
    case CardObject::Kind::Buffer:
        return glGenBuffers(1, name);
    case CardObject::Kind::VertexArray:
        return glGenVertexArrays(1, name);
    case CardObject::Kind::Frame:
        return glGenFramebuffers(1, name);
    case CardObject::Kind::Surface:
        return glGenRenderbuffers(1, name);
    }
}

void unmake(CardObject::Kind kind, const uint32_t* name)
{
    switch (kind) {
    case CardObject::Kind::Texture:
        return glDeleteTextures(1, name);
    case CardObject::Kind::Buffer:
        return glDeleteBuffers(1, name);
    case CardObject::Kind::VertexArray:
        return glDeleteVertexArrays(1, name);
    case CardObject::Kind::Frame:
        return glDeleteFramebuffers(1, name);
    case CardObject::Kind::Surface:
        return glDeleteRenderbuffers(1, name);
    }
}

} // namespace

CardObject::CardObject(CardObject&& other) noexcept
    : m_kind(other.m_kind)
    , m_name(std::exchange(other.m_name, 0))
    , m_device(other.m_device)
{
}

// Drops its own object, since its contents no longer fit the owner; the next `name` makes another.
// Assigning to itself keeps it.
CardObject& CardObject::operator=(const CardObject& other)
{
    if (this != &other)
        free();
    return *this;
}

CardObject& CardObject::operator=(CardObject&& other) noexcept
{
    // The old object passes to `other`, which frees it in its turn. `m_kind` stays, so both must
    // be of one kind.
    std::swap(m_name, other.m_name);
    std::swap(m_device, other.m_device);
    return *this;
}

bool CardObject::exists() const
{
    const Device* device = Device::currentOrNone();
    return m_name != 0 && device && device->id() == m_device;
}

uint32_t CardObject::name()
{
    if (!exists()) {
        make(m_kind, &m_name);
        m_device = Device::current().id();
    }
    return m_name;
}

void CardObject::free()
{
    // A name from an earlier device is only forgotten: the same number may now belong to something
    // else.
    if (exists())
        unmake(m_kind, &m_name);
    m_name = 0;
}

} // namespace eng
