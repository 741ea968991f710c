#pragma once

#include "engine/data/Bytes.h"

namespace eng {

Bytes gzip(ByteView bytes);
/// Throws "invalid data" for damaged bytes, and for more than `largest` bytes: a few can stand for gigabytes.
Bytes gunzip(ByteView packed, size_t largest = 256 << 20);

} // namespace eng
