#pragma once

#include "engine/audio/Sound.h"

namespace eng {

/// Keeps the packed file and unpacks it while it plays.
std::shared_ptr<Sound> readVorbis(std::vector<uint8_t> bytes, const std::string& path);

} // namespace eng
