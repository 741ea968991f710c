#include "abilities/attributes/ElementWidget.h"
#include "cards/estimates/IUpgradeAdvisor.h"
#include "castle/wall/SkillWidget.h"
#include "castle/wall/WallAttributeWidget.h"
#include "castle/wall/WallPageScreen.h"
#include "castle/wall/WallSkillService.h"
#include "castle/wall/WallSkinService.h"
#include "engine/motion/Tweens.h"
#include "engine/ui/ScrollView.h"
#include "framework/IContext.h"
#include "inventory/widgets/PriceListWidget.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/widgets/Slam.h"

namespace Corvane {

/// The wall that stands now: how it fights, what it has learned, and its next level.
class UpgradeWallScreen final : public WallPageScreen, public IInitializeWithContext {
    DESCRIBED(UpgradeWallScreen, WallPageScreen)
    FIELD(eng::Handle<TextHandler>, m_WallName);
    FIELD(eng::Handle<TextHandler>, m_WallDescription);
    FIELD(eng::Handle<ElementWidget>, m_ElementImage);
    FIELD(eng::Handle<TextHandler>, m_LevelText);
    FIELD(LocalizedTermId, m_LevelTerm); // {0}: the level
    FIELD(eng::Handle<eng::Object>, m_SkillContent);
    FIELD(eng::Handle<SkillWidget>, m_SkillTemplate);
    FIELD(eng::Handle<eng::Object>, m_AttributesContent);
    FIELD(eng::Handle<WallAttributeWidget>, m_AttributeTemplate);
    FIELD(eng::Handle<TextHandler>, m_ShotsText); // what the next level does to them, if anything
    FIELD(LocalizedTermId, m_ShotsTerm); // {0}: that
    FIELD(eng::Handle<PriceListWidget>, m_Price);
    FIELD(eng::Handle<GuiButton>, m_UpgradeButton);
    FIELD(eng::Handle<eng::Object>, m_MaxLevelGroup); // shown instead of the two
    FIELD(eng::Handle<eng::Object>, m_SkinsGroup); // the way to other walls
    FIELD(eng::Handle<eng::Object>, m_SkillsLockedGroup); // instead of the skills until they open

    const WallSkinSetting* m_Listed = nullptr; // the wall whose skills are shown
    std::vector<SkillWidget*> m_SkillWidgets;
    std::vector<WallAttributeWidget*> m_AttributeWidgets;

    void Initialize(IContext&) override
    {
        m_UpgradeButton->SetListener({this, &UpgradeWallScreen::OnUpgrade});
        m_Price->Changed.add({this, &UpgradeWallScreen::Refresh});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        return ShowWall(*Service<WallSkinService>().GetEquipped());
    }
    void OnShow(bool) override
    {
        Follow(Service<WallSkinService>().Changed, {this, &UpgradeWallScreen::Refresh});
        Follow(Service<WallSkillService>().Changed, {this, &UpgradeWallScreen::Refresh});
    }

    void Refresh()
    {
        const WallSkinSetting& skin = *Service<WallSkinService>().GetEquipped();
        eng::detach(ShowWall(skin));
        m_ElementImage->SetElement(skin.m_ElementSettingId);
        m_WallName->SetText(skin.m_WallName.GetTranslation());
        m_WallDescription->SetText(skin.m_WallDescription.GetTranslation());
        m_LevelText->SetText(m_LevelTerm.GetTranslationFormatted(Service<WallSkinService>().GetWallLevel()));

        const bool canRise = !Service<WallSkinService>().MaxLevelReached();
        m_Price->SetPrice(canRise ? Service<WallSkinService>().GetLevelPrice() : ItemList());
        m_UpgradeButton->object().setActive(canRise);
        m_UpgradeButton->setInteractable(Service<WallSkinService>().CanUpgradeWall());
        m_MaxLevelGroup->setActive(!canRise);
        m_SkinsGroup->setActive(Service<WallSkinService>().AreSkinsUnlocked());
        m_SkillContent->setActive(Service<WallSkillService>().AreSkillsUnlocked());
        m_SkillsLockedGroup->setActive(!Service<WallSkillService>().AreSkillsUnlocked());
        ShowSkills(skin);
        ShowAttributes(skin);
    }

    void ShowSkills(const WallSkinSetting& skin)
    {
        const std::vector<WallSkillSettingId>& skills = skin.m_SkillSettingIds;
        m_SkillWidgets = PopulateChildWidgets(
            *m_SkillContent, *m_SkillTemplate, skills.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < skills.size(); ++i)
            m_SkillWidgets[i]->SetSkill(Service<WallSkillService>(), skills[i].GetGuid());
        if (std::exchange(m_Listed, &skin) != &skin)
            m_SkillContent->parent()->get<eng::ScrollView>()->setNormalisedPosition(eng::Axis::Horizontal, 0);
    }

    void ShowAttributes(const WallSkinSetting& skin)
    {
        const int level = Service<WallSkinService>().GetWallLevel();
        const int next = Service<WallSkinService>().MaxLevelReached() ? level : level + 1;
        std::vector<AttributeSettingId> shown = skin.m_VisibleAttrs;
        if (Service<WallSkinService>().GetActiveWallSkillsForCurrentWall(level).empty())
            std::erase_if(shown, [&](const AttributeSettingId& id) {
                return std::ranges::find(skin.m_HideVisibleAttrs, id) != skin.m_HideVisibleAttrs.end();
            });
        m_AttributeWidgets = PopulateChildWidgets(
            *m_AttributesContent, *m_AttributeTemplate, shown.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < m_AttributeWidgets.size(); ++i)
            m_AttributeWidgets[i]->SetData(skin, shown[i], level, next);
        const std::string shots = next > level ? Service<IUpgradeAdvisor>().DescribeWallShots() : "";
        m_ShotsText->SetText(m_ShotsTerm.GetTranslationFormatted(shots));
        m_ShotsText->object().setActive(!shots.empty());
    }

    void OnUpgrade() { m_Price->Pay({this, &UpgradeWallScreen::Upgrade}); }
    void Upgrade()
    {
        const int next = Service<WallSkinService>().GetWallLevel() + 1;
        std::vector<eng::Object*> growing;
        for (const WallAttributeWidget* attribute : m_AttributeWidgets)
            if (attribute->HasUpgrade())
                growing.push_back(&attribute->object());
        for (const SkillWidget* skill : m_SkillWidgets)
            if (WallSkillSettingId(skill->GetThing())->m_UnlockLevel == next) // it opens
                growing.push_back(&skill->object());
        if (!Service<WallSkinService>().UpgradeWall()) // it refreshes the page
            return;
        Slam(m_LevelText->object());
        double delay = 0;
        for (eng::Object* object : growing) { // they jump, one after the other
            eng::tween::complete(*object);
            eng::tween::punchScale(*object, eng::Vec3(0.35f), 0.4, 6, 0.5f).delay(delay).on(eng::Clock::Real);
            delay += 0.15;
        }
    }
};

} // namespace Corvane
