/*
 * Holds one flag for the whole program, left to right until set.
 */
#include "engine/text/ReadingDirection.h"

namespace eng {

namespace {

bool s_ReadsFromRight = false;

} // namespace

bool readsFromRight()
{
    return s_ReadsFromRight;
}

void setReadsFromRight(bool fromRight)
{
    s_ReadsFromRight = fromRight;
}

} // namespace eng
