/*
 * Keeps waiting coroutines in rings of links that lie in the waiters, and recycles coroutine
 * frames by size. m_ends closes each ring, so adding and unlinking need no case for an empty list;
 * a null m_next marks a link that is in none.
 */
#include "engine/tasks/Waiters.h"

#include <array>
#include <new>

namespace eng {

void Link::unlink()
{
    if (!m_next)
        return;
    m_previous->m_next = m_next;
    m_next->m_previous = m_previous;
    m_next = m_previous = nullptr;
}

LinkList::~LinkList()
{
    // Waiters may outlive the list; once unlinked, their destructors don't reach back into it.
    while (takeFirst()) { }
    m_ends.m_next = m_ends.m_previous = nullptr;
}

void LinkList::add(Link& link)
{
    // A link can be in one list only, so adding it elsewhere moves it.
    link.unlink();
    link.m_previous = m_ends.m_previous;
    link.m_next = &m_ends;
    m_ends.m_previous->m_next = &link;
    m_ends.m_previous = &link;
}

Link* LinkList::takeFirst()
{
    if (isEmpty())
        return nullptr;
    Link* first = m_ends.m_next;
    first->unlink();
    return first;
}

void LinkList::takeAll(LinkList& other)
{
    while (Link* link = other.takeFirst())
        add(*link);
}

void Waiters::resumeAll()
{
    LinkList now; // who comes meanwhile waits for the next time
    now.takeAll(m_list);
    while (auto* waiter = static_cast<Waiter*>(now.takeFirst()))
        waiter->coroutine.resume();
}

#if __has_feature(address_sanitizer)

// Fresh memory each time: only so the sanitizer sees a use after the end.
void* allocateFrame(size_t size)
{
    return ::operator new(size);
}
void freeFrame(void* frame, size_t)
{
    ::operator delete(frame);
}

#else

namespace {

constexpr size_t Step = 64, Classes = 64; // up to 4 KB
struct FreeFrame {
    FreeFrame* next;
};
std::array<FreeFrame*, Classes> s_Free{};

size_t classOf(size_t size)
{
    // Rounds up: 64 bytes give class 1, 65 give class 2, and 4033 give 64, which is past the table
    // and goes to the ordinary heap.
    return (size + Step - 1) / Step;
}

} // namespace

void* allocateFrame(size_t size)
{
    const size_t index = classOf(size);
    if (index >= Classes)
        return ::operator new(size);
    FreeFrame*& first = s_Free[index];
    // The full size of the class, so that the block fits any later request of that class.
    if (!first)
        return ::operator new(index * Step);
    void* frame = first;
    first = first->next;
    return frame;
}

void freeFrame(void* frame, size_t size)
{
    const size_t index = classOf(size);
    if (index >= Classes)
        return ::operator delete(frame);
    // The link to the next free block lies in the freed frame itself. `size` must be the one it
    // was allocated with, or the block lands in the wrong class.
    s_Free[index] = new (frame) FreeFrame{s_Free[index]};
}

#endif

} // namespace eng
