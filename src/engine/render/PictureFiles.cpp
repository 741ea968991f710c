/*
 * Encodes pictures as JPEG, TGA and EXR files in memory, and turns float pixels into bytes. The
 * writers first refuse sizes that their format can't hold, then return the whole file as a vector.
 * JPEG goes through libjpeg, while TGA and EXR are put together field by field in a growing byte
 * buffer. Pixels are taken as packed rows of four channels, so their number has to match the size.
 */
#include "engine/render/PictureFiles.h"

#include "engine/base/Error.h"

#include <cstdio>
#include <cstdlib>
#include <cstring>

#include <jpeglib.h>

namespace eng {

namespace {

/// Little-endian, as both formats want it.
class Bytes {
public:
    // The type decides how many bytes are written, hence the casts at the calls: a uint16_t adds
    // two, a uint8_t one.
    template <class T> Bytes& add(T value)
    {
        const auto at = m_bytes.size();
        m_bytes.resize(at + sizeof value);
        std::memcpy(m_bytes.data() + at, &value, sizeof value);
        return *this;
    }
    Bytes& text(std::string_view text) // with its end
    {
        m_bytes.insert(m_bytes.end(), text.begin(), text.end());
        return add(uint8_t(0));
    }
    size_t size() const { return m_bytes.size(); }
    std::vector<uint8_t> take() { return std::move(m_bytes); }

private:
    std::vector<uint8_t> m_bytes;
};

void requirePixels(Int2 size, int most)
{
    if (std::min(size.x, size.y) < 1 || std::max(size.x, size.y) > most)
        throw Error(ErrorKind::Argument, "a picture can't have this size");
}

} // namespace

Picture FloatPicture::rounded() const
{
    Picture picture{size, {}};
    picture.pixels.reserve(pixels.size());
    // Clamping keeps the value within what a byte can hold. The 0.5 rounds: 0.5 becomes 127.5 +
    // 0.5 = 128, and 1 becomes 255.5, cut to 255.
    for (const float value : pixels)
        picture.pixels.push_back(static_cast<uint8_t>(std::clamp(value, 0.f, 1.f) * 255 + 0.5f));
    return picture;
}

std::vector<uint8_t> writeJpeg(const Picture& picture, int quality)
{
    requirePixels(picture.size, JPEG_MAX_DIMENSION);
    jpeg_error_mgr errors;
    jpeg_compress_struct job{};
    job.err = jpeg_std_error(&errors);
    jpeg_create_compress(&job);
    unsigned char* file = nullptr;
    unsigned long length = 0;
    // libjpeg allocates the memory and leaves it to the caller, so it is freed below. Pointer and
    // length are final once the job is finished.
    jpeg_mem_dest(&job, &file, &length);
    job.image_width = static_cast<JDIMENSION>(picture.size.x);
    job.image_height = static_cast<JDIMENSION>(picture.size.y);
    job.input_components = 4;
    job.in_color_space = JCS_EXT_RGBX;
    // Needs the colour space set above and resets the quality, so it has to stand between the two.
    jpeg_set_defaults(&job);
    jpeg_set_quality(&job, quality, TRUE);
    jpeg_start_compress(&job, TRUE);
    const size_t row = static_cast<size_t>(picture.size.x) * 4;
    while (job.next_scanline < job.image_height) {
        auto* pixels = const_cast<JSAMPLE*>(picture.pixels.data() + job.next_scanline * row);
        jpeg_write_scanlines(&job, &pixels, 1);
    }
    jpeg_finish_compress(&job);
    std::vector<uint8_t> result(file, file + length);
    jpeg_destroy_compress(&job);
    std::free(file);
    return result;
}

std::vector<uint8_t> writeTga(const Picture& picture)
{
    requirePixels(picture.size, UINT16_MAX);
    constexpr uint8_t PlainColours = 2, FromTheTop = 0x20, AlphaBits = 8;
    Bytes file;
    file.add(uint16_t(0)).add(PlainColours);
    for (int i = 0; i < 9; ++i)
        file.add(uint8_t(0)); // no palette, no offset
    file.add(static_cast<uint16_t>(picture.size.x)).add(static_cast<uint16_t>(picture.size.y));
    file.add(uint8_t(32)).add(static_cast<uint8_t>(FromTheTop | AlphaBits));
    // TGA stores blue, green, red, alpha.
    for (size_t i = 0; i < picture.pixels.size(); i += 4)
        for (const size_t channel : {2, 1, 0, 3})
            file.add(picture.pixels[i + channel]);
    return file.take();
}

std::vector<uint8_t> writeExr(const FloatPicture& picture)
{
    requirePixels(picture.size, UINT16_MAX);
    // In the file's order, which is alphabetical; the number is the channel's place within a
    // pixel.
    constexpr std::pair<const char*, size_t> channels[] = {{"A", 3}, {"B", 2}, {"G", 1}, {"R", 0}};
    constexpr int32_t Floats = 2;
    const auto width = static_cast<size_t>(picture.size.x), height = static_cast<size_t>(picture.size.y);
    Bytes file;
    file.add(int32_t(20000630)).add(int32_t(2));
    // A channel takes 2 bytes of name and 4 * 4 of numbers, 18 in all; four of them and the
    // closing zero make 73.
    file.text("channels").text("chlist").add(static_cast<int32_t>(std::size(channels) * 18 + 1));
    for (const auto& [name, place] : channels)
        file.text(name).add(Floats).add(int32_t(0)).add(int32_t(1)).add(int32_t(1));
    file.add(uint8_t(0));
    file.text("compression").text("compression").add(int32_t(1)).add(uint8_t(0));
    for (const char* window : {"dataWindow", "displayWindow"})
        file.text(window)
            .text("box2i")
            .add(int32_t(16))
            .add(int32_t(0))
            .add(int32_t(0))
            .add(picture.size.x - 1)
            .add(picture.size.y - 1);
    file.text("lineOrder").text("lineOrder").add(int32_t(1)).add(uint8_t(0));
    file.text("pixelAspectRatio").text("float").add(int32_t(4)).add(1.f);
    file.text("screenWindowCenter").text("v2f").add(int32_t(8)).add(0.f).add(0.f);
    file.text("screenWindowWidth").text("float").add(int32_t(4)).add(1.f);
    file.add(uint8_t(0));
    const size_t rowBytes = width * std::size(channels) * sizeof(float);
    // Taken before the first offset is added: the header so far plus the table to come. At width 2
    // a row has 2 * 4 * 4 = 32 bytes after 8 for its number and length, so rows start 40 bytes
    // apart.
    const size_t rows = file.size() + height * sizeof(uint64_t);
    for (size_t y = 0; y < height; ++y)
        file.add(static_cast<uint64_t>(rows + y * (rowBytes + 8)));
    for (size_t y = 0; y < height; ++y) {
        file.add(static_cast<int32_t>(y)).add(static_cast<int32_t>(rowBytes));
        for (const auto& [name, place] : channels)
            for (size_t x = 0; x < width; ++x)
                file.add(picture.pixels[(y * width + x) * 4 + place]);
    }
    return file.take();
}

} // namespace eng
