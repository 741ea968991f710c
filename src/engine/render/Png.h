#pragma once

#include "engine/base/Values.h"

#include <cstdint>
#include <filesystem>
#include <span>
#include <string>
#include <vector>

namespace eng {

/// Four bytes a pixel: R, G, B, A. Rows run from the top down.
struct Picture {
    Int2 size{0};
    std::vector<uint8_t> pixels;

    Colour at(int x, int y) const;
};

/// Both throw "invalid data", naming the picture or what is wrong with it.
Picture readPng(std::span<const uint8_t> file, const std::string& name);
std::vector<uint8_t> writePng(const Picture& picture);
void savePng(const Picture& picture, const std::filesystem::path& file); // "input/output" if it can't be

} // namespace eng
