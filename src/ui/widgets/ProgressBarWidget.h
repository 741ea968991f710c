#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Block.h"
#include "engine/ui/Image.h"

namespace Corvane {

ENUMERATION(ProgressBarType, Filled, // part of an image or block
    Resize, // a rectangle's size
    Sprites) // one of several pictures
ENUMERATION(FillSizing, Parent, Fixed) // what a full bar measures
ENUMERATION(FillDirection, Horizontal, Vertical)

/// Shows a value from 0 to 1.
class ProgressBarWidget final : public eng::Component {
    DESCRIBED(ProgressBarWidget, eng::Component)
    FIELD(ProgressBarType, m_Type) = ProgressBarType::Filled;
    FIELD(eng::Handle<eng::Image>, m_TargetImage); // filled, or shows the sprites
    FIELD(eng::Handle<eng::Block>, m_TargetBlock); // filled instead of an image
    FIELD(std::vector<eng::AssetRef<eng::Sprite>>, m_Sprites); // from the lowest value to the highest
    FIELD(eng::Handle<eng::Rectangle>, m_TargetTransform); // what is resized
    FIELD(FillSizing, m_FillSizing) = FillSizing::Parent;
    FIELD(FillDirection, m_FillDirectionValue) = FillDirection::Horizontal;
    FIELD(float, m_MinWidth) = 0; // the sizes of fixed bars, at 0 and at 1
    FIELD(float, m_MaxWidth) = 100;
    FIELD(float, m_MinHeight) = 0;
    FIELD(float, m_MaxHeight) = 100;
    FIELD(float, m_FillAmount) = 1;
    FIELD(int, m_Steps) = 0; // positions it snaps to, both ends included; 0: every value

public:
    float GetFillAmount() const { return m_FillAmount; }
    void SetFillAmount(float amount); // a running animation goes on
    int GetCurrentStep() const;

    void SetProgress(float progress);
    void SetProgress(float min, float max, float value);
    /// Grows there in so many seconds, or at that speed per second. Shrinks at once.
    enum class Time { Duration, Speed };
    void SetProgress(float progress, float secondsOrSpeed, Time time, eng::Ease ease = eng::Ease::OutQuad);

    void UpdateBarFill();

private:
    void enabled() override { UpdateBarFill(); } // to what it was set to while it slept
    void start() override;
    void resized() override { UpdateBarFill(); }
    void ShowSprite(float value);
    void ResizeTarget(float value);

    eng::Tween m_ProgressTween;
};

} // namespace Corvane
