#include "castle/wall/WallSkillWidget.h"

#include "castle/wall/WallSelectionData.h"
#include "castle/wall/WallSkinService.h"
#include "core/ui/ImageExtensions.h"
#include "framework/IContext.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

void WallSkillWidget::Initialize(IContext& context)
{
    m_WallService = context.Services().Require<WallSkinService>();
    m_SceneryService = context.Services().Require<ISceneryService>();
    m_UpgradeButton->SetListener({this, &WallSkillWidget::OnUpgradeButton});
}

void WallSkillWidget::SetSkill(const WallSkillSettingId& skill)
{
    m_WallSkillSettingId = skill;
    const bool isUnlocked = skill->IsSkillUnlocked(m_WallService->GetWallLevel());
    eng::detach(LoadSprite(m_Icon, skill->m_Icon));
    m_DescriptionText->SetText(m_WallService->GetWallSkillDescription(skill));
    m_LevelText->SetText(isUnlocked ? std::to_string(m_WallService->GetSkillLevel(skill)) : "");
    m_UpgradeButton->setInteractable(isUnlocked);
    m_UpgradeGroup->setActive(isUnlocked && m_WallService->CanUpgradeSkill(skill));
    m_LockedGroup->setActive(!isUnlocked);
    m_UnlockLevelText->SetText(m_UnlockLevelTerm.GetTranslationFormatted(skill->m_UnlockLevel));
}

void WallSkillWidget::OnUpgradeButton()
{
    m_SceneryService->Show(m_UpgradeScenery, {WallSkillSelectionData(m_WallSkillSettingId)});
}

} // namespace Corvane
