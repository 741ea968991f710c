#include "engine/render/FlatVisual.h"

namespace Corvane {

struct TrailBand {
    DESCRIBED(TrailBand)
    FIELD(eng::Colour, Colour);
    FIELD(float, Width) = 0.25f; // at the shot, in units
    FIELD(float, Share) = 1; // of the trail's length
};

/// The light that a shot draws behind it: pointed where it ends, and widest at the shot.
class ShotTrail final : public eng::FlatVisual {
    DESCRIBED(ShotTrail, eng::FlatVisual)
    FIELD(std::vector<TrailBand>, m_Bands); // later ones lie over earlier ones
    FIELD(float, m_Length) = 5; // units, at most

    void enabled() override
    {
        FlatVisual::enabled();
        m_End = object().position();
    }
    /// The end follows like that of a rope: so the trail bends after a bounce, and is short at first.
    void lateUpdate() override
    {
        const eng::Vec3 way = m_End - object().position();
        const float length = glm::length(way);
        if (length > m_Length)
            m_End = object().position() + way * (m_Length / length);
    }
    void paint(eng::PaintList& list, const eng::FlatView& view) const override
    {
        const eng::Vec3 from = object().position(), way = m_End - from;
        const eng::Vec3 aside = eng::normalise(glm::cross(way, view.ahead));
        for (const TrailBand& band : m_Bands) {
            const eng::Vec3 half = aside * (band.Width / 2);
            const eng::Colour colour = band.Colour * this->colour();
            const eng::PaintVertex corners[]
                = {{from + way * band.Share, {0, 0}, eng::packColour(colour.withAlpha(0))},
                    {from + half, {0, 0}, eng::packColour(colour)},
                    {from - half, {0, 0}, eng::packColour(colour)}};
            addPolygon(list, corners, {});
        }
    }

    eng::Vec3 m_End{0};
};

} // namespace Corvane
