/*
 * Paints a dark layer round a rounded hole. SetPlace and Animate each store their value and call
 * changed(), and paint combines the two.
 */
#include "tutorial/overlays/TutorialHole.h"

#include "engine/motion/Tweens.h"
#include "ui/graphics/RoundBands.h"

namespace Corvane {

void TutorialHole::SetPlace(const eng::Rect& place)
{
    if (m_Place == place)
        return;
    m_Place = place;
    changed();
}

eng::Task<> TutorialHole::Animate()
{
    const auto setOpening = [this](float opening) {
        m_Opening = opening;
        changed();
    };
    return eng::tween::value(1.f, 0.f, static_cast<double>(m_Duration), setOpening)
        .ease(m_AnimEase)
        .on(eng::Clock::Real)
        .bindTo(*this)
        .ended();
}

void TutorialHole::paint(eng::Painter& painter) const
{
    constexpr float SoftEdge = 6, Beyond = 10'000; // canvas units
    // In an area of 1000 by 2000, an opening of 0.5 moves each side of the hole out by 1000; at 0
    // the hole is the place itself.
    const float wider = m_Opening * std::max(painter.area().width, painter.area().height);
    const eng::Rect hole{
        m_Place.x - wider, m_Place.y - wider, m_Place.width + 2 * wider, m_Place.height + 2 * wider};
    const BandEdge edges[] = {{0, 0}, {SoftEdge, 1}, {Beyond, 1}};
    PaintRoundBands(painter, hole, m_Radius + wider, edges, shownColour());
}

} // namespace Corvane
