#include "castle/wall/SkillWidget.h"

#include "castle/wall/ISkills.h"
#include "core/ui/ImageExtensions.h"
#include "framework/IContext.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

void SkillWidget::Initialize(IContext&)
{
    m_UpgradeButton->SetListener({this, &SkillWidget::OnUpgradeButton});
}

void SkillWidget::SetSkill(ISkills& skills, const eng::Guid& skill)
{
    m_Skills = &skills;
    m_Skill = skill;
    const SkillLook look = skills.GetLook(skill);
    eng::detach(LoadSprite(m_Icon, look.Icon));
    m_Name->SetText(look.Name);
    eng::detach(LoadSprite(m_ValueIcon, look.ValueIcon));
    m_Value->SetText(look.Value);
    m_LevelText->SetText(look.IsUnlocked ? std::to_string(look.Level) : "");
    m_UpgradeButton->setInteractable(look.IsUnlocked);
    m_UpgradeGroup->setActive(look.IsUnlocked && look.CanPay && look.Needs.empty());
    m_MaxGroup->setActive(look.IsUnlocked && look.Price.empty());
    m_LockedGroup->setActive(!look.IsUnlocked);
    m_UnlockLevelText->SetText(m_UnlockLevelTerm.GetTranslationFormatted(look.UnlockLevel));
}

void SkillWidget::OnUpgradeButton()
{
    Service<ISceneryService>().Show(m_UpgradeScenery, {SkillSelectionData(*m_Skills, m_Skill)});
}

} // namespace Corvane
