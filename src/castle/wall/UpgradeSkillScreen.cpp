#include "cards/estimates/IUpgradeAdvisor.h"
#include "castle/wall/ISkills.h"
#include "core/ui/ImageExtensions.h"
#include "core/ui/TextHandler.h"
#include "framework/IContext.h"
#include "inventory/widgets/PriceListWidget.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/Slam.h"

namespace Corvane {

/// What a skill of the wall or the castle does now, what it will do on its next level, and what that costs.
class UpgradeSkillScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(UpgradeSkillScreen, SimpleScreen)
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_Name);
    FIELD(eng::Handle<TextHandler>, m_LevelText);
    FIELD(LocalizedTermId, m_LevelTerm); // {0}: the level
    FIELD(eng::Handle<TextHandler>, m_DescriptionText);
    FIELD(eng::Handle<eng::Object>, m_UpgradeGroup);
    FIELD(eng::Handle<TextHandler>, m_NextDescriptionText);
    FIELD(eng::Handle<TextHandler>, m_Gain); // of that level, in battle
    FIELD(eng::Handle<eng::Object>, m_MaxLevelGroup); // shown instead of it and the button
    FIELD(eng::Handle<PriceListWidget>, m_Price);
    FIELD(eng::Handle<GuiButton>, m_UpgradeButton);

    ISkills* m_Skills = nullptr;
    eng::Guid m_Skill{};

    void Initialize(IContext&) override
    {
        m_UpgradeButton->SetListener({this, &UpgradeSkillScreen::OnUpgrade});
        m_Price->Changed.add({this, &UpgradeSkillScreen::Refresh});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        const auto* chosen = dataDelivery.Require<SkillSelectionData>();
        m_Skills = chosen->Skills;
        m_Skill = chosen->Skill;
        Refresh();
        return eng::finished();
    }

    void Refresh()
    {
        const SkillLook look = m_Skills->GetLook(m_Skill);
        const ItemList price = look.Needs.empty() ? look.Price : ItemList();
        eng::detach(LoadSprite(m_Icon, look.Icon));
        m_Name->SetText(look.Name);
        m_LevelText->SetText(m_LevelTerm.GetTranslationFormatted(look.Level));
        m_DescriptionText->SetText(look.Now);
        m_NextDescriptionText->SetText(look.Next);
        m_Gain->SetText(
            look.Needs.empty() ? Service<IUpgradeAdvisor>().DescribeNextLevel(m_Skill) : look.Needs);
        m_UpgradeGroup->setActive(!look.Price.empty());
        m_MaxLevelGroup->setActive(look.Price.empty());
        m_Price->SetPrice(price);
        m_UpgradeButton->object().setActive(!price.empty());
        m_UpgradeButton->setInteractable(look.CanPay);
    }

    void OnUpgrade() { m_Price->Pay({this, &UpgradeSkillScreen::Upgrade}); }
    void Upgrade()
    {
        if (!m_Skills->Upgrade(m_Skill))
            return;
        Refresh();
        Slam(m_LevelText->object());
    }
};

} // namespace Corvane
