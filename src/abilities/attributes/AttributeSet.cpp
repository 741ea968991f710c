/*
 * Hands out the array indices that all attribute sets share, and adds up or empties whole sets.
 */
#include "abilities/attributes/AttributeSet.h"

namespace Corvane {

namespace {

size_t s_Used = 0, s_Returned = 0;

} // namespace

size_t AttributeSet::TakeIndex()
{
    if (s_Used == MostAttributes)
        throw eng::Error(eng::ErrorKind::InvalidState, "more attributes than AttributeSet::MostAttributes");
    return s_Used++;
}

void AttributeSet::ReturnIndex()
{
    // Single indices aren't reused: of three taken, the first two returns only count, and the
    // third resets both numbers.
    if (++s_Returned == s_Used)
        s_Used = s_Returned = 0;
}

void AttributeSet::Add(const AttributeSet& other)
{
    // No attribute has an index from `s_Used` on, so the rest of the array can be skipped.
    for (size_t i = 0; i < s_Used; ++i)
        m_Values[i] += other.m_Values[i];
    m_Has |= other.m_Has;
}

void AttributeSet::Clear()
{
    m_Values.fill(0);
    m_Has.reset();
}

} // namespace Corvane
