#include "castle/wall/SkillWidget.h"

#include "castle/wall/ISkills.h"
#include "core/ui/ImageExtensions.h"
#include "framework/IContext.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/tooltips/Tooltip.h"

namespace Corvane {

void SkillWidget::Initialize(IContext&)
{
    m_UpgradeButton->SetListener({this, &SkillWidget::OnUpgradeButton});
    m_UpgradeButton->Refused.add({this, &SkillWidget::TellWhatItWillDo});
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

/// A locked one has no page yet.
void SkillWidget::TellWhatItWillDo()
{
    const SkillLook look = m_Skills->GetLook(m_Skill);
    TooltipScreenSceneryData told;
    told.Title = look.Name;
    told.Text = look.Level > 0 ? look.Now : look.Next; // the castle's begin at 0, the wall's at 1
    told.Anchor = &eng::Rectangle::require(object());
    ShowTooltip(Context(), std::move(told));
}

} // namespace Corvane
