#include "engine/objects/Handle.h"

#include "engine/base/Error.h"

#include <cassert>
#include <new>
#include <sys/mman.h>
#include <thread>

namespace eng {

namespace {

constexpr size_t MostSlots = size_t(1) << 22;

void* reserveSlots(size_t bytes)
{
    void* room
        = mmap(nullptr, bytes, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE, -1, 0);
    if (room == MAP_FAILED)
        throw std::bad_alloc();
    return room;
}

uint32_t s_UsedSlots = 1; // slot 0 belongs to empty handles
/// 0: none. The `life` of a free slot names the next one: the program's end can't take that away earlier than
/// the last thing, even if a display that breaks down ends it in the midst of a frame.
uint32_t s_FirstFree = 0;
uint64_t s_LastId = 0;

const std::thread::id s_MainThread = std::this_thread::get_id();

/// Nothing here is locked: another thread would now and then break what it doesn't even use.
void assertMainThread()
{
    assert(std::this_thread::get_id() == s_MainThread);
}

} // namespace

// Untouched memory is zero: birth 0 marks a slot that nothing uses.
Slots::Slot* Slots::s_slots = static_cast<Slot*>(reserveSlots(MostSlots * sizeof(Slot)));

Thing::Thing()
    : m_id(++s_LastId)
    , m_slot(Slots::take(*this))
{
}

Thing::~Thing()
{
    Slots::free(m_slot);
}

uint32_t Slots::take(Thing& thing)
{
    assertMainThread();
    uint32_t index = s_FirstFree;
    if (index != 0) {
        s_FirstFree = s_slots[index].life;
    } else {
        if (s_UsedSlots == MostSlots)
            throw std::bad_alloc();
        index = s_UsedSlots++;
    }
    Slot& slot = s_slots[index];
    slot.thing = &thing;
    slot.birth = std::max(slot.birth + 1, 1u);
    slot.life = 1;
    return index;
}

void Slots::free(uint32_t index)
{
    assertMainThread();
    Slot& slot = s_slots[index];
    slot.thing = nullptr;
    ++slot.birth; // old handles fail from now on
    slot.life = std::exchange(s_FirstFree, index);
}

HandleKey Slots::keyOf(const Thing& thing)
{
    assertMainThread();
    const Slot& slot = s_slots[thing.m_slot];
    return {thing.m_slot, slot.birth, slot.life};
}

HandleKey Slots::innerKeyOf(const Thing& thing)
{
    return {thing.m_slot, s_slots[thing.m_slot].birth, InnerLife};
}

void Slots::endLife(Thing& thing)
{
    assertMainThread();
    Slot& slot = s_slots[thing.m_slot];
    slot.life = slot.life + 1 == InnerLife ? 1 : slot.life + 1;
}

void Slots::gone(Thing& thing)
{
    // 0 matches no handle: neither old ones nor those taken from now on.
    s_slots[thing.m_slot].life = 0;
}

void throwGone(const std::type_info& type)
{
    throw Error(ErrorKind::InvalidState, "the " + className(type) + " is gone or was never set");
}

} // namespace eng
