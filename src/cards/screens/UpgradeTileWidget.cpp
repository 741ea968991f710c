#include "cards/screens/UpgradeTileWidget.h"

#include "core/ui/ImageExtensions.h"

namespace Corvane {

void UpgradeTileWidget::SetTarget(std::unique_ptr<Upgradable> target)
{
    m_Target = std::move(target);
    m_Button->setInteractable(m_Target->Exists());
    if (!m_Target->Exists())
        return;
    if (m_Target->Rarity().IsValid())
        m_Frame->setHue(m_Target->Rarity()->Hue);
    eng::detach(LoadSprite(m_Icon, m_Target->Icon()));
}

void UpgradeTileWidget::Refresh(bool canPay)
{
    m_Level->SetText(m_Target->Exists() ? std::to_string(m_Target->Level()) : "");
    m_UpgradeAvailable->setActive(canPay);
}

} // namespace Corvane
