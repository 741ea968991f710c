#include "abilities/bonus/screens/BonusAbilityRollItemWidget.h"

#include "engine/ui/Tweens.h"

namespace Corvane {

using eng::Clock;
using eng::Ease;

void BonusAbilityRollItemWidget::created()
{
    m_MainButton->SetListener({this, &BonusAbilityRollItemWidget::OnClicked});
}

void BonusAbilityRollItemWidget::ShowSide(bool front)
{
    m_IsRevealed = front;
    m_FrontGroup->setActive(front);
    m_BackGroup->setActive(!front);
}

void BonusAbilityRollItemWidget::SetItem(const BonusAbilitySettingId& card, int upgradeTier)
{
    eng::tween::kill(*m_Body);
    m_Card = card;
    m_CardView->SetCard(*card.operator->(), upgradeTier);
    m_Body->setActive(true);
    m_Body->setLocalScale(eng::Vec3(1));
    eng::Rectangle::require(*m_Body).setPosition(eng::Vec2(0));
    m_Selected->setActive(false);
    SetCosts(false);
    ShowSide(false);
}

void BonusAbilityRollItemWidget::SetSelected(bool selected)
{
    if (m_Selected->isActive() == selected)
        return;
    m_Selected->setActive(selected);
    eng::tween::position(eng::Rectangle::require(*m_Body), eng::Vec2(0, selected ? m_SelectedRise : 0), 0.2)
        .ease(Ease::OutBack)
        .on(Clock::Real);
}

void BonusAbilityRollItemWidget::SetCosts(bool costs)
{
    if (m_PriceGroup)
        m_PriceGroup->setActive(costs);
}

// --- motion

void BonusAbilityRollItemWidget::Flip(const eng::Sequence& sequence, std::function<void()> atTheEdge) const
{
    constexpr double HalfTurn = 0.1;
    sequence.append(eng::tween::scale(*m_Body, 0, HalfTurn).only(eng::Along::X).ease(Ease::InQuad));
    sequence.call(std::move(atTheEdge));
    sequence.append(eng::tween::scale(*m_Body, 1, HalfTurn).only(eng::Along::X).ease(Ease::OutBack));
}

void BonusAbilityRollItemWidget::PlayRevealFlip(double delay)
{
    const eng::Sequence sequence = eng::tween::sequence();
    sequence.on(Clock::Real).bindTo(*this);
    sequence.interval(delay);
    Flip(sequence, [this] { ShowSide(true); });
}

void BonusAbilityRollItemWidget::PlayRerollFlip(const BonusAbilitySettingId& card, int upgradeTier)
{
    SetSelected(false);
    const eng::Sequence sequence = eng::tween::sequence();
    sequence.on(Clock::Real).bindTo(*this);
    Flip(sequence, [this, card, upgradeTier] {
        ShowSide(false);
        m_Card = card;
        m_CardView->SetCard(*card.operator->(), upgradeTier);
    });
    sequence.interval(0.1);
    Flip(sequence, [this] { ShowSide(true); });
}

void BonusAbilityRollItemWidget::PlayFlight(eng::Vec3 to, double delay, float seconds)
{
    m_Selected->setActive(false);
    const auto time = static_cast<double>(seconds);
    eng::tween::move(*m_Body, to, time).ease(Ease::InOutCubic).delay(delay).on(Clock::Real);
    eng::tween::scale(*m_Body, 0, time).ease(Ease::InCubic).delay(delay).on(Clock::Real);
}

void BonusAbilityRollItemWidget::PlayDisappear()
{
    eng::tween::scale(*m_Body, 0, 0.3).ease(Ease::InBack).on(Clock::Real);
}

} // namespace Corvane
