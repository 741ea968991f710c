#pragma once

#include "engine/render/FlatVisual.h"

namespace Corvane {

/// A bar that floats above its object: health, a shield, or how far something has come.
class EnemyGameplayBar final : public eng::FlatVisual {
    DESCRIBED(EnemyGameplayBar, eng::FlatVisual)
    FIELD(eng::Vec2, m_Size) { 1.2f, 0.18f }; // world units
    FIELD(float, m_Height) = 2; // above its object
    FIELD(eng::Colour, m_Ground) { 0.16f, 0.1f, 0.24f, 1 }; // behind the bar

public:
    void MakeVisible() { setEnabled(true); }
    void MakeInvisible() { setEnabled(false); }
    void SetProgress(float progress) { m_Progress = std::clamp(progress, 0.f, 1.f); }
    float Progress() const { return m_Progress; }

    void paint(eng::PaintList& list, const eng::FlatView& view) const override;

private:
    float m_Progress = 1;
};

} // namespace Corvane
