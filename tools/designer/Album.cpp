#include "designer/Album.h"

#include "engine/ui/Canvases.h"

namespace Corvane {

namespace {

eng::Picture Shrink(const eng::Picture& large, eng::Int2 corner, eng::Int2 part, int times)
{
    eng::Picture small{part / times, {}};
    for (int y = 0; y < small.size.y; ++y)
        for (int x = 0; x < small.size.x; ++x)
            for (int channel = 0; channel < 4; ++channel) {
                int sum = 0;
                for (int pixel = 0; pixel < times * times; ++pixel) {
                    const int row = corner.y + y * times + pixel / times;
                    const int column = corner.x + x * times + pixel % times;
                    sum += large.pixels[static_cast<size_t>((row * large.size.x + column) * 4 + channel)];
                }
                small.pixels.push_back(static_cast<uint8_t>(sum / (times * times)));
            }
    return small;
}

void Paint(eng::Picture& picture, eng::Int2 pixel, uint8_t brightness)
{
    if (pixel.x < picture.size.x && pixel.y < picture.size.y)
        std::fill_n(picture.pixels.begin() + (pixel.y * picture.size.x + pixel.x) * 4, 3, brightness);
}

/// White on black, in the upper left corner.
void Write(eng::Picture& picture, int number)
{
    // Five rows of three pixels, the upper left one in the highest bit.
    constexpr int Digits[] = {075557, 026227, 071747, 071717, 055711, 074717, 074757, 071111, 075757, 075717};
    constexpr int Dot = 2, Width = 4, Height = 7; // the two with a margin, in dots
    const std::string text = std::to_string(number);
    for (int digit = 0; digit < static_cast<int>(text.size()); ++digit)
        for (int y = 0; y < Height * Dot; ++y)
            for (int x = 0; x < Width * Dot; ++x) {
                const int column = x / Dot - 1, row = y / Dot - 1;
                const bool isInside = column >= 0 && row >= 0 && row < 5;
                const int bit = 14 - row * 3 - column;
                const bool isSet = isInside && (Digits[text[static_cast<size_t>(digit)] - '0'] >> bit & 1);
                Paint(picture, {digit * Width * Dot + x, y}, isSet ? 255 : 0);
            }
}

} // namespace

Album::Album(eng::Int2 pixels, int smaller)
    : m_Smaller(smaller)
    , m_Size(pixels)
    , m_Device({"", pixels})
{
}

void Album::Keep(const std::filesystem::path& file)
{
    KeepSmall();
    m_Device.savePicture(file);
}

void Album::KeepSmall()
{
    m_Renderer.draw(eng::Canvases::current().inWorld(), eng::Canvases::current().overlays());
    m_Small.push_back(Shrink(m_Device.picture(), m_Corner, m_Size, m_Smaller));
}

void Album::Film(double seconds, double step, const std::function<void(double seconds)>& advance)
{
    const auto frames = std::lround(seconds / step);
    for (int frame = 0; frame < frames; ++frame) {
        if (frame > 0)
            advance(step);
        KeepSmall();
        Write(m_Small.back(), eng::nearestInt(frame * step * 1000));
    }
}

void Album::CutOut(eng::Int2 corner, eng::Int2 size)
{
    m_Corner = corner;
    m_Size = size;
}

void Album::SaveSheet(const std::filesystem::path& file, int columns) const
{
    const eng::Int2 one = m_Small.empty() ? eng::Int2(1) : m_Small.front().size;
    const int count = static_cast<int>(m_Small.size());
    eng::Picture sheet{{one.x * columns, one.y * ((count + columns - 1) / columns)}, {}};
    sheet.pixels.resize(static_cast<size_t>(sheet.size.x * sheet.size.y * 4), 255);
    for (int i = 0; i < count; ++i)
        for (int y = 0; y < one.y; ++y) {
            const auto row = m_Small[static_cast<size_t>(i)].pixels.begin() + y * one.x * 4;
            const int to = ((i / columns * one.y + y) * sheet.size.x + i % columns * one.x) * 4;
            std::copy(row, row + one.x * 4, sheet.pixels.begin() + to);
        }
    eng::savePng(sheet, file);
}

} // namespace Corvane
