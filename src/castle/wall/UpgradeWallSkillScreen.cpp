#include "castle/wall/WallSelectionData.h"
#include "castle/wall/WallSkinService.h"
#include "core/ui/ImageExtensions.h"
#include "core/ui/TextHandler.h"
#include "framework/IContext.h"
#include "inventory/widgets/PriceListWidget.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/Slam.h"

namespace Corvane {

/// What a skill of the wall does now, what it will do on its next level, and what that costs.
class UpgradeWallSkillScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(UpgradeWallSkillScreen, SimpleScreen)
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_LevelText);
    FIELD(LocalizedTermId, m_LevelTerm); // {0}: the level
    FIELD(eng::Handle<TextHandler>, m_DescriptionText);
    FIELD(eng::Handle<eng::Object>, m_UpgradeGroup);
    FIELD(eng::Handle<TextHandler>, m_NextDescriptionText);
    FIELD(eng::Handle<eng::Object>, m_MaxLevelGroup); // shown instead of the group
    FIELD(eng::Handle<PriceListWidget>, m_Price);
    FIELD(eng::Handle<GuiButton>, m_UpgradeButton);

    WallSkinService* m_WallService = nullptr;
    WallSkillSettingId m_WallSkillSettingId;

    void Initialize(IContext& context) override
    {
        m_WallService = context.Services().Require<WallSkinService>();
        m_UpgradeButton->SetListener({this, &UpgradeWallSkillScreen::OnUpgrade});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        m_WallSkillSettingId = dataDelivery.Require<WallSkillSelectionData>()->Skill;
        eng::detach(LoadSprite(m_Icon, m_WallSkillSettingId->m_Icon));
        Refresh();
        return eng::finished();
    }

    void Refresh()
    {
        const int level = m_WallService->GetSkillLevel(m_WallSkillSettingId);
        const bool canRise = !m_WallService->SkillMaxLevelReached(m_WallSkillSettingId);
        const auto describe
            = [&](int at) { return m_WallService->GetWallSkillDescription(m_WallSkillSettingId, at); };
        m_LevelText->SetText(m_LevelTerm.GetTranslationFormatted(level));
        m_DescriptionText->SetText(describe(level));
        m_NextDescriptionText->SetText(describe(level + 1));
        m_UpgradeGroup->setActive(canRise);
        m_MaxLevelGroup->setActive(!canRise);
        m_Price->SetPrice(
            canRise ? ItemList{m_WallService->GetSkillUpgradePrice(m_WallSkillSettingId)} : ItemList());
        m_UpgradeButton->setInteractable(m_WallService->CanUpgradeSkill(m_WallSkillSettingId));
    }

    void OnUpgrade() { m_Price->Pay({this, &UpgradeWallSkillScreen::Upgrade}); }
    void Upgrade()
    {
        if (!m_WallService->UpgradeWallSkill(m_WallSkillSettingId))
            return;
        Refresh();
        Slam(m_LevelText->object());
    }
};

} // namespace Corvane
