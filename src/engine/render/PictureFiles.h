#pragma once

#include "engine/render/Png.h"

namespace eng {

/// Four floats a pixel: R, G, B, A. Rows run from the top down.
struct FloatPicture {
    Int2 size{0};
    std::vector<float> pixels;

    Picture rounded() const; // to what screens show
};

std::vector<uint8_t> writeJpeg(const Picture& picture, int quality); // 1 to 100; without alpha
std::vector<uint8_t> writeTga(const Picture& picture);
std::vector<uint8_t> writeExr(const FloatPicture& picture); // as exact as it is

} // namespace eng
