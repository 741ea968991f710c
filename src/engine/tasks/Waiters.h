#pragma once

#include <coroutine>
#include <cstddef>

namespace eng {

/// A place in a list that lies in the waiter itself, so that waiting allocates nothing. It leaves its list
/// when it goes.
class Link {
public:
    Link() = default;
    Link(const Link&) = delete;
    Link& operator=(const Link&) = delete;
    ~Link() { unlink(); }

    void unlink();

private:
    friend class LinkList;
    Link* m_next = nullptr;
    Link* m_previous = nullptr;
};

class LinkList {
public:
    LinkList() { m_ends.m_next = m_ends.m_previous = &m_ends; }
    LinkList(const LinkList&) = delete;
    LinkList& operator=(const LinkList&) = delete;
    ~LinkList();

    bool isEmpty() const { return m_ends.m_next == &m_ends; }
    void add(Link& link);
    Link* takeFirst(); // none when empty
    void takeAll(LinkList& other); // behind its own

private:
    Link m_ends;
};

/// Somebody who waits for one thing to end.
struct Waiter : Link {
    std::coroutine_handle<> coroutine;
};

class Waiters {
public:
    void add(Waiter& waiter, std::coroutine_handle<> coroutine)
    {
        waiter.coroutine = coroutine;
        m_list.add(waiter);
    }
    /// In the order in which they came; all run before it returns.
    void resumeAll();

private:
    LinkList m_list;
};

/// Memory for coroutines. It is kept and handed out again: tasks come and go in every frame of a battle.
void* allocateFrame(size_t size);
void freeFrame(void* frame, size_t size);

} // namespace eng
