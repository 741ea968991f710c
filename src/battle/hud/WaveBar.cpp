#include "battle/hud/WaveBar.h"

namespace Corvane {

void WaveBar::SetWaves(int count)
{
    m_Waves = count;
    changed();
}

void WaveBar::SetProgress(float progress)
{
    m_Bar->SetProgress(progress);
    m_Front->setAnchors({progress, 0.5f}, {progress, 0.5f});
}

void WaveBar::paint(eng::Painter& painter) const
{
    const eng::Rect& area = painter.area();
    for (int wave = 1; wave < m_Waves; ++wave) {
        const float middle = area.x + area.width * static_cast<float>(wave) / static_cast<float>(m_Waves);
        painter.rectangle({middle - m_LineWidth / 2, area.y, m_LineWidth, area.height}, shownColour());
    }
}

} // namespace Corvane
