#include "engine/render/Device.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/Image.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

namespace {

/// One pass of the Kawase blur: each pixel becomes the mean of the four corners around it, so far away.
std::vector<uint8_t> Blur(const std::vector<uint8_t>& pixels, eng::Int2 size, int distance)
{
    const int steps[]
        = {-distance - 1, -distance, distance, distance + 1}; // a corner lies between four pixels
    const size_t width = static_cast<size_t>(size.x) * 4;
    std::vector<uint8_t> blurred(pixels.size());
    std::vector<uint16_t> sums(width); // of four rows
    for (int y = 0; y < size.y; ++y) {
        std::ranges::fill(sums, uint16_t(0));
        for (const int step : steps) {
            const uint8_t* row
                = pixels.data() + static_cast<size_t>(std::clamp(y + step, 0, size.y - 1)) * width;
            for (size_t i = 0; i < width; ++i)
                sums[i] = static_cast<uint16_t>(sums[i] + row[i]);
        }
        uint8_t* target = blurred.data() + static_cast<size_t>(y) * width;
        for (int x = 0; x < size.x; ++x) {
            int sum[4] = {8, 8, 8, 8}; // rounds
            for (const int step : steps)
                for (size_t channel = 0; channel < 4; ++channel)
                    sum[channel]
                        += sums[static_cast<size_t>(std::clamp(x + step, 0, size.x - 1)) * 4 + channel];
            for (const int channel : sum)
                *target++ = static_cast<uint8_t>(channel / 16);
        }
    }
    return blurred;
}

} // namespace

/// Shows a blurred picture of what its screen covers, as that was just before. What moves below stands still
/// in it. Without a graphics card its image shows nothing.
class KawaseBackgroundBlur final : public ScreenWidget {
    DESCRIBED(KawaseBackgroundBlur, ScreenWidget)
    FIELD(eng::Handle<eng::Image>, m_ImageBg); // none: the one on this object
    FIELD(int, m_Halvings) = 3; // of the frame, before it's blurred
    FIELD(int, m_BlurPasses) = 3;
    eng::Sprite m_Sprite; // what was seen
    float m_TakenShape = 1, m_ShownShape = 1; // width / height

    void created() override
    {
        if (!m_ImageBg)
            m_ImageBg = get<eng::Image>();
        m_ImageBg->setAlpha(0);
    }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        eng::Device* device = eng::Device::currentOrNone();
        eng::Picture frame = device ? device->smallPicture(m_Halvings) : eng::Picture();
        if (frame.pixels.empty())
            return eng::finished();
        for (int pass = 0; pass < m_BlurPasses; ++pass)
            frame.pixels = Blur(frame.pixels, frame.size, pass);
        m_Sprite.texture = std::make_shared<eng::Texture>(
            frame.size, eng::Texture::Format::Colours, std::move(frame.pixels));
        m_Sprite.size = eng::Vec2(frame.size);
        const eng::Rect seen = eng::Canvases::current().screen(); // the frame may be wider
        const eng::Vec2 whole(device->size());
        m_Sprite.uv
            = {seen.x / whole.x, 1 - seen.top() / whole.y, seen.width / whole.x, seen.height / whole.y};
        m_TakenShape = Shape();
        Crop();
        m_ImageBg->setAlpha(1);
        return eng::finished();
    }
    void OnUpdate(float, bool) override
    {
        if (m_Sprite.texture && Shape() != m_ShownShape)
            Crop();
    }

    static float Shape()
    {
        const eng::Rect screen = eng::Canvases::current().screen();
        return screen.width / std::max(screen.height, 1.f);
    }
    /// The middle of the picture, in the shape that the game has now: a phone may be turned meanwhile.
    void Crop()
    {
        m_ShownShape = Shape();
        eng::Sprite shown = m_Sprite;
        const eng::Vec2 part(
            std::min(m_ShownShape / m_TakenShape, 1.f), std::min(m_TakenShape / m_ShownShape, 1.f));
        shown.uv.x += shown.uv.width * (1 - part.x) / 2;
        shown.uv.y += shown.uv.height * (1 - part.y) / 2;
        shown.uv.width *= part.x;
        shown.uv.height *= part.y;
        m_ImageBg->setOverrideSprite(std::make_shared<const eng::Sprite>(std::move(shown)));
    }
    void OnCleanUp(bool destroyed) override
    {
        if (destroyed)
            return;
        m_Sprite.texture = nullptr;
        m_ImageBg->setOverrideSprite(nullptr);
        m_ImageBg->setAlpha(0);
    }
};

} // namespace Corvane
