/*
 * Translates between PNG files in memory and pictures of four bytes a pixel, through libpng's
 * simplified interface. libpng converts whatever a file holds to RGBA, with rows packed from the
 * top. Saving encodes first and opens the file afterwards, so a picture that can't be encoded
 * leaves an existing file alone.
 */
#include "engine/render/Png.h"

#include "engine/base/Error.h"

#include <fstream>
#include <png.h>

namespace eng {

Colour Picture::at(int x, int y) const
{
    const uint8_t* pixel = pixels.data() + static_cast<size_t>(y * size.x + x) * 4;
    return {pixel[0] / 255.f, pixel[1] / 255.f, pixel[2] / 255.f, pixel[3] / 255.f};
}

Picture readPng(std::span<const uint8_t> file, const std::string& name)
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    Picture picture;
    if (png_image_begin_read_from_memory(&image, file.data(), file.size())) {
        // Has to be set between the two calls: the buffer's size follows from it, and the second
        // call converts to it.
        image.format = PNG_FORMAT_RGBA;
        picture.size = {static_cast<int>(image.width), static_cast<int>(image.height)};
        picture.pixels.resize(PNG_IMAGE_SIZE(image));
        if (png_image_finish_read(&image, nullptr, picture.pixels.data(), 0, nullptr))
            return picture;
    }
    png_image_free(&image);
    throw Error(ErrorKind::InvalidData, "picture " + name + ": " + image.message);
}

std::vector<uint8_t> writePng(const Picture& picture)
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(picture.size.x);
    image.height = static_cast<png_uint_32>(picture.size.y);
    image.format = PNG_FORMAT_RGBA;
    // An upper bound; writing replaces it with the true length, to which the vector is then cut.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::vector<uint8_t> file(size);
    if (!png_image_write_to_memory(&image, file.data(), &size, 0, picture.pixels.data(), 0, nullptr))
        throw Error(ErrorKind::InvalidData, std::string("can't write a picture: ") + image.message);
    file.resize(size);
    return file;
}

void savePng(const Picture& picture, const std::filesystem::path& file)
{
    const std::vector<uint8_t> bytes = writePng(picture);
    std::ofstream stream(file, std::ios::binary);
    stream.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    // Also catches a file that couldn't be opened, and brings out errors that the buffer would
    // still hide.
    if (!stream.flush())
        throw Error(ErrorKind::InputOutput, "can't write " + file.string());
}

} // namespace eng
