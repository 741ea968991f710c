#include "cards/gems/PowerUpgradeWidget.h"

#include "cards/CardMessages.h"
#include "cards/IGameAttributeProviderService.h"
#include "engine/motion/Tweens.h"
#include "ui/flyovers/FlyOverDamageFormatter.h"

namespace Corvane {

eng::Task<> PowerUpgradeWidget::OnSetupBeforeShow(const DependencyLocator&)
{
    SetPowerSilent();
    return eng::finished();
}

void PowerUpgradeWidget::OnShow(bool) // another screen may have raised it meanwhile
{
    Messages::Subscribe(CardMessages::CHARACTER_POWER, {this, &PowerUpgradeWidget::ShowPowerChange});
    ShowPowerChange(Service<IGameAttributeProviderService>().GetPlayerCharacterPower());
}

void PowerUpgradeWidget::OnBeforeHide(bool, bool)
{
    Messages::Unsubscribe(CardMessages::CHARACTER_POWER, {this, &PowerUpgradeWidget::ShowPowerChange});
}

void PowerUpgradeWidget::SetPowerSilent()
{
    eng::tween::kill(*this);
    m_LastPower = Service<IGameAttributeProviderService>().GetPlayerCharacterPower();
    m_PowerText->SetText(FlyOverDamageFormatter::Format(m_LastPower));
    m_PlusText->object().setActive(false);
}

void PowerUpgradeWidget::ShowPowerChange(int64_t power)
{
    if (power > m_LastPower)
        PlayRise(m_LastPower, power);
    else if (power < m_LastPower)
        SetPowerSilent();
    m_LastPower = power;
}

void PowerUpgradeWidget::PlayRise(int64_t from, int64_t to)
{
    constexpr double CountSeconds = 0.5, StaySeconds = 1.6;
    eng::tween::kill(*this);
    eng::tween::value(static_cast<float>(from), static_cast<float>(to), CountSeconds, [this](float power) {
        m_PowerText->SetText(FlyOverDamageFormatter::Format(std::lround(power)));
    }).bindTo(*this);
    eng::Object& plus = m_PlusText->object();
    m_PlusText->SetText("+" + FlyOverDamageFormatter::Format(to - from));
    plus.setActive(true);
    plus.setLocalScale(eng::Vec3(0));
    eng::tween::sequence()
        .append(eng::tween::scale(plus, 1, 0.26).ease(eng::Ease::OutBack))
        .interval(StaySeconds)
        .append(eng::tween::scale(plus, 0, 0.14).ease(eng::Ease::InQuad))
        .bindTo(*this);
}

} // namespace Corvane
