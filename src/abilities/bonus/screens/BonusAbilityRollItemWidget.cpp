#include "abilities/bonus/screens/BonusAbilityRollItemWidget.h"

#include "core/ui/ImageExtensions.h"
#include "engine/data/Random.h"
#include "engine/ui/Tweens.h"
#include "inventory/IInventoryController.h"

namespace Corvane {

using eng::Clock;
using eng::Ease;

void BonusAbilityRollItemWidget::created()
{
    m_MainButton->SetListener({this, &BonusAbilityRollItemWidget::OnClicked});
    m_DetailsButton->SetListener({this, &BonusAbilityRollItemWidget::OnDetailsClicked});
}

void BonusAbilityRollItemWidget::Show(const BonusAbilitySettingId& card)
{
    m_Card = card;
    m_CardView->SetCard(*card);
}

void BonusAbilityRollItemWidget::ShowSide(bool front)
{
    m_IsRevealed = front;
    m_FrontGroup->setActive(front);
    m_BackGroup->setActive(!front);
}

void BonusAbilityRollItemWidget::SetItem(const BonusAbilitySettingId& card)
{
    eng::tween::kill(*m_Body);
    Show(card);
    m_Body->setActive(true);
    m_Body->setLocalScale(eng::Vec3(1));
    m_Body->setLocalAngles(eng::Vec3(0));
    eng::Rectangle::require(*m_Body).setPosition(eng::Vec2(0));
    m_Selected->setActive(false);
    m_DetailsButton->object().setActive(false);
    SetPrice({});
    ShowSide(false);
}

void BonusAbilityRollItemWidget::SetSelected(bool selected)
{
    m_Cover->setActive(!selected);
    if (m_Selected->isActive() == selected)
        return;
    m_Selected->setActive(selected);
    m_DetailsButton->object().setActive(selected);
    eng::tween::position(eng::Rectangle::require(*m_Body), eng::Vec2(0, selected ? m_SelectedRise : 0), 0.2)
        .ease(Ease::OutBack)
        .on(Clock::Real);
}

void BonusAbilityRollItemWidget::SetPrice(const IPurchaseService::PriceLabel& price)
{
    m_PriceGroup->setActive(!price.Icon.isEmpty());
    m_PriceText->SetText(price.Text);
    const bool isMissing
        = !price.Item.Sid.IsEmpty() && !Service<IInventoryController>().HasEnoughItems({price.Item});
    m_PriceText->SetColor(isMissing ? m_MissingPriceColor : m_PriceColor);
    m_PriceText->object().setActive(!price.Text.empty());
    eng::detach(LoadSprite(m_PriceIcon, price.Icon));
}

// --- motion

void BonusAbilityRollItemWidget::PlayAppear(double delay)
{
    m_Body->setLocalScale(eng::Vec3(0));
    const eng::Sequence sequence = eng::tween::sequence();
    sequence.on(Clock::Real).bindTo(*this);
    sequence.interval(delay);
    // The cards lie in place now.
    sequence.call([this] { m_Body->setPosition(object().parent()->position()); });
    sequence.append(
        eng::tween::position(eng::Rectangle::require(*m_Body), eng::Vec2(0), 0.3).ease(Ease::OutBack));
    sequence.join(eng::tween::scale(*m_Body, 1, 0.25).ease(Ease::OutBack));
}

void BonusAbilityRollItemWidget::Flip(const eng::Sequence& sequence, std::function<void()> atTheEdge) const
{
    constexpr double HalfTurn = 0.1;
    sequence.append(eng::tween::scale(*m_Body, 0, HalfTurn).only(eng::Along::X).ease(Ease::InQuad));
    sequence.call(std::move(atTheEdge));
    sequence.append(eng::tween::scale(*m_Body, 1, HalfTurn).only(eng::Along::X).ease(Ease::OutBack));
}

void BonusAbilityRollItemWidget::PlayRevealFlip(double delay)
{
    m_IsRevealed = true; // also for taps that come before it is
    const eng::Sequence sequence = eng::tween::sequence();
    sequence.on(Clock::Real).bindTo(*this);
    sequence.interval(delay);
    Flip(sequence, [this] { ShowSide(true); });
}

void BonusAbilityRollItemWidget::PlayRerollFlip(const BonusAbilitySettingId& card)
{
    const eng::Sequence sequence = eng::tween::sequence();
    sequence.on(Clock::Real).bindTo(*this);
    Flip(sequence, [this, card] {
        ShowSide(false);
        Show(card);
    });
    sequence.interval(0.1);
    Flip(sequence, [this] { ShowSide(true); });
}

void BonusAbilityRollItemWidget::PlayIdleShake()
{
    const float strength = eng::visualRandom().range(2.f, 3.5f); // degrees
    const double eighth = static_cast<double>(eng::visualRandom().range(0.55f, 0.7f)) / 8;
    const eng::Sequence sequence = eng::tween::sequence();
    sequence.on(Clock::Real).bindTo(*this);
    const auto lean = [&](float degrees, double seconds) {
        sequence.append(
            eng::tween::rotateLocal(*m_Body, eng::Vec3(0, 0, degrees), seconds).ease(Ease::InOutSine));
    };
    lean(strength, eighth);
    lean(-strength, 2 * eighth);
    lean(strength, 2 * eighth);
    lean(-strength, 2 * eighth);
    lean(0, eighth);
}

void BonusAbilityRollItemWidget::PlayFlight(eng::Vec3 to, double delay, float seconds)
{
    m_Selected->setActive(false);
    m_DetailsButton->object().setActive(false);
    const auto time = static_cast<double>(seconds);
    eng::tween::move(*m_Body, to, time).ease(Ease::InOutCubic).delay(delay).on(Clock::Real);
    eng::tween::scale(*m_Body, 0, time).ease(Ease::InCubic).delay(delay).on(Clock::Real);
}

void BonusAbilityRollItemWidget::PlayDisappear()
{
    eng::tween::scale(*m_Body, 0, 0.3).ease(Ease::InBack).on(Clock::Real);
}

} // namespace Corvane
