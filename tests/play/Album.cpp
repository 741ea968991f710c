#include "play/Album.h"

#include "engine/ui/Canvases.h"

namespace Corvane {

namespace {

eng::Picture Shrink(const eng::Picture& large, int times)
{
    eng::Picture small{large.size / times, {}};
    for (int y = 0; y < small.size.y; ++y)
        for (int x = 0; x < small.size.x; ++x)
            for (int channel = 0; channel < 4; ++channel) {
                int sum = 0;
                for (int part = 0; part < times * times; ++part) {
                    const int row = y * times + part / times, column = x * times + part % times;
                    sum += large.pixels[static_cast<size_t>((row * large.size.x + column) * 4 + channel)];
                }
                small.pixels.push_back(static_cast<uint8_t>(sum / (times * times)));
            }
    return small;
}

} // namespace

Album::Album(eng::Int2 pixels, int smaller)
    : m_Smaller(smaller)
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
    m_Small.push_back(Shrink(m_Device.picture(), m_Smaller));
}

void Album::SaveSheet(const std::filesystem::path& file, int columns) const
{
    const eng::Int2 one = m_Device.size() / m_Smaller;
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
