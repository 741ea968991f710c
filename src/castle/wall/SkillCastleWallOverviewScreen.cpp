#include "battle/GameplayCommonSetting.h"
#include "cards/estimates/IUpgradeAdvisor.h"
#include "castle/wall/SkillWidget.h"
#include "castle/wall/WallAttributeWidget.h"
#include "castle/wall/WallSkillService.h"
#include "castle/wall/WallSkinSelectionData.h"
#include "castle/wall/WallSkinService.h"
#include "core/ui/ImageExtensions.h"
#include "engine/ui/ScrollView.h"
#include "framework/IContext.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// What a wall is good for, before the player buys it: its figures and
/// its skills.
class SkillCastleWallOverviewScreen final : public SimpleScreen {
    DESCRIBED(SkillCastleWallOverviewScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_WallName);
    FIELD(eng::Handle<eng::Image>, m_WallIcon);
    FIELD(eng::Handle<eng::Object>, m_AttributesContent);
    FIELD(eng::Handle<WallAttributeWidget>, m_AttributeTemplate);
    FIELD(eng::Handle<TextHandler>, m_Change); // of those who stand on it, against the present wall
    FIELD(eng::Handle<eng::Object>, m_SkillContent);
    FIELD(eng::Handle<SkillWidget>, m_SkillTemplate);

    WallSkinSettingsId m_Skin;

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        m_Skin = dataDelivery.Require<WallSkinSelectionData>()->Skin;
        return eng::finished();
    }

    void OnShow(bool) override
    {
        Follow(Service<WallSkinService>().Changed, {this, &SkillCastleWallOverviewScreen::Refresh});
        Follow(Service<WallSkillService>().Changed, {this, &SkillCastleWallOverviewScreen::Refresh});
        if (HasJustCome()) // perhaps from another wall
            m_SkillContent->parent()->get<eng::ScrollView>()->setNormalisedPosition(eng::Axis::Horizontal, 0);
    }

    void Refresh()
    {
        m_WallName->SetText(m_Skin->m_WallName.GetTranslation());
        eng::detach(LoadSprite(m_WallIcon, m_Skin->m_WallIcon));
        const std::vector<WallSkillSettingId>& skills = m_Skin->m_SkillSettingIds;
        const auto widgets = PopulateChildWidgets(
            *m_SkillContent, *m_SkillTemplate, skills.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < skills.size(); ++i)
            widgets[i]->SetSkill(Service<WallSkillService>(), skills[i].GetGuid());
        ShowAttributes();
        ShowChange();
    }

    void ShowChange()
    {
        const int level = Service<WallSkinService>().GetWallLevel();
        const auto bonuses = [&](const WallSkinSettingsId& skin) {
            std::vector<BasicAttributeProviderSetting> all
                = Service<WallSkillService>().GetGroupAttributes(skin, level);
            std::erase_if(all, [&](const BasicAttributeProviderSetting& bonus) {
                return bonus.AttributeGroupId != Settings<GameplayCommonSetting>().PlayerGroupId;
            });
            return all;
        };
        const std::string change = Service<IUpgradeAdvisor>().DescribeExchange(
            bonuses(m_Skin), bonuses(Service<WallSkinService>().GetEquipped()), level);
        m_Change->SetText(change);
        m_Change->object().setActive(!change.empty());
    }

    void ShowAttributes()
    {
        const std::vector<AttributeSettingId>& attributes = m_Skin->m_VisibleAttrs;
        const auto widgets = PopulateChildWidgets(
            *m_AttributesContent, *m_AttributeTemplate, attributes.size(), Widgets(), Surplus::Hide);
        const int level = Service<WallSkinService>().GetWallLevel();
        for (size_t i = 0; i < attributes.size(); ++i)
            widgets[i]->SetData(m_Skin, attributes[i], level, level);
    }
};

} // namespace Corvane
