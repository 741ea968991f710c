#pragma once

#include "engine/ui/Graphic.h"
#include "ui/widgets/ProgressBarWidget.h"

namespace Corvane {

/// How far a battle has come, with a line between each wave and the next.
class WaveBar final : public eng::Graphic {
    DESCRIBED(WaveBar, eng::Graphic)
    FIELD(eng::Handle<ProgressBarWidget>, m_Bar);
    FIELD(eng::Handle<eng::Rectangle>, m_Front); // where the bar ends
    FIELD(float, m_LineWidth) = 5;

public:
    WaveBar() { setTakesPointersByDefault(false); }

    void SetWaves(int count);
    float GetProgress() const { return m_Bar->GetFillAmount(); }
    void SetProgress(float progress);

private:
    void paint(eng::Painter& painter) const override;

    int m_Waves = 0;
};

} // namespace Corvane
