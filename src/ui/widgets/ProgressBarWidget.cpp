#include "ui/widgets/ProgressBarWidget.h"

#include "engine/motion/Tweens.h"

namespace Corvane {

void ProgressBarWidget::SetFillAmount(float amount)
{
    m_FillAmount = std::clamp(amount, 0.f, 1.f);
    UpdateBarFill();
}

int ProgressBarWidget::GetCurrentStep() const
{
    return m_Steps < 2 ? 0 : eng::nearestInt(m_FillAmount * static_cast<float>(m_Steps - 1));
}

void ProgressBarWidget::SetProgress(float progress)
{
    m_ProgressTween.kill();
    SetFillAmount(progress);
}

void ProgressBarWidget::SetProgress(float min, float max, float value)
{
    SetProgress(min < max ? (value - min) / (max - min) : 0);
}

void ProgressBarWidget::SetProgress(float progress, float secondsOrSpeed, Time time, eng::Ease ease)
{
    m_ProgressTween.kill();
    progress = std::clamp(progress, 0.f, 1.f);
    const float way = progress - m_FillAmount;
    const float seconds = time == Time::Duration ? secondsOrSpeed : way / secondsOrSpeed;
    if (way <= 0 || !(seconds > 0)) {
        SetFillAmount(progress);
        return;
    }
    m_ProgressTween
        = eng::tween::property<&ProgressBarWidget::GetFillAmount, &ProgressBarWidget::SetFillAmount>(
            *this, progress, static_cast<double>(seconds));
    m_ProgressTween.ease(ease);
}

void ProgressBarWidget::UpdateBarFill()
{
    if (!isRunning())
        return;
    const float value
        = m_Steps < 2 ? m_FillAmount : static_cast<float>(GetCurrentStep()) / static_cast<float>(m_Steps - 1);
    if (m_Type == ProgressBarType::Resize)
        ResizeTarget(value);
    else if (m_TargetBlock)
        m_TargetBlock->setFillAmount(value);
    else if (!m_TargetImage)
        return;
    else if (m_Type == ProgressBarType::Sprites)
        ShowSprite(value);
    else
        m_TargetImage->setFillAmount(value);
}

void ProgressBarWidget::ShowSprite(float value)
{
    if (m_Sprites.empty())
        return;
    const int shown = eng::nearestInt(value * static_cast<float>(m_Sprites.size())) - 1;
    m_TargetImage->setEnabled(shown >= 0);
    if (shown >= 0)
        m_TargetImage->setOverrideSprite(m_Sprites[static_cast<size_t>(shown)].share());
}

void ProgressBarWidget::ResizeTarget(float value)
{
    if (!m_TargetTransform)
        return;
    const bool isWidth = m_FillDirectionValue == FillDirection::Horizontal;
    const auto axis = isWidth ? eng::Axis::Horizontal : eng::Axis::Vertical;
    float low = isWidth ? m_MinWidth : m_MinHeight, high = isWidth ? m_MaxWidth : m_MaxHeight;
    if (m_FillSizing == FillSizing::Parent) {
        const eng::Rectangle* parent = m_TargetTransform->parent();
        low = 0;
        high = parent ? parent->size()[static_cast<int>(axis)] : 0;
    }
    m_TargetTransform->setSize(axis, eng::mix(low, high, value));
}

void ProgressBarWidget::start()
{
    if (m_Type == ProgressBarType::Resize && m_FillSizing == FillSizing::Parent && m_TargetTransform) {
        // It no longer stretches with its parent along the axis that shows the value.
        const auto axis = m_FillDirectionValue == FillDirection::Horizontal ? 0 : 1;
        eng::Vec2 low = m_TargetTransform->anchorMin(), high = m_TargetTransform->anchorMax();
        low[axis] = high[axis] = m_TargetTransform->pivot()[axis];
        m_TargetTransform->setAnchors(low, high);
        m_TargetTransform->setPosition(eng::Vec2(0));
    }
    UpdateBarFill();
}

} // namespace Corvane
