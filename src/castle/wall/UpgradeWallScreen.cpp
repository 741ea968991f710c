#include "abilities/attributes/ElementWidget.h"
#include "castle/wall/SkillWidget.h"
#include "castle/wall/WallAttributeWidget.h"
#include "castle/wall/WallSkillService.h"
#include "castle/wall/WallSkinService.h"
#include "core/ui/ImageExtensions.h"
#include "engine/motion/Tweens.h"
#include "framework/IContext.h"
#include "inventory/widgets/PriceListWidget.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/Slam.h"

namespace Corvane {

/// The wall that stands now: how it fights, what it has learned, and its next level.
class UpgradeWallScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(UpgradeWallScreen, SimpleScreen)
    FIELD(eng::Handle<eng::Image>, m_WallImage);
    FIELD(eng::Handle<TextHandler>, m_WallName);
    FIELD(eng::Handle<TextHandler>, m_WallDescription);
    FIELD(eng::Handle<ElementWidget>, m_ElementImage);
    FIELD(eng::Handle<TextHandler>, m_LevelText);
    FIELD(LocalizedTermId, m_LevelTerm); // {0}: the level
    FIELD(eng::Handle<eng::Object>, m_SkillContent);
    FIELD(eng::Handle<SkillWidget>, m_SkillTemplate);
    FIELD(eng::Handle<eng::Object>, m_AttributesContent);
    FIELD(eng::Handle<WallAttributeWidget>, m_AttributeTemplate);
    FIELD(eng::Handle<PriceListWidget>, m_Price);
    FIELD(eng::Handle<GuiButton>, m_UpgradeButton);
    FIELD(eng::Handle<eng::Object>, m_MaxLevelGroup); // shown instead of the two
    FIELD(eng::Handle<eng::Object>, m_SkinsGroup); // the way to other walls

    WallSkinService* m_WallService = nullptr;
    WallSkillService* m_Skills = nullptr;
    std::vector<WallAttributeWidget*> m_AttributeWidgets;

    void Initialize(IContext& context) override
    {
        m_WallService = context.Services().Require<WallSkinService>();
        m_Skills = context.Services().Require<WallSkillService>();
        m_UpgradeButton->SetListener({this, &UpgradeWallScreen::OnUpgrade});
        m_Price->Changed.add({this, &UpgradeWallScreen::Refresh});
    }

    void OnShow(bool) override
    {
        Follow(m_WallService->Changed, {this, &UpgradeWallScreen::Refresh});
        Follow(m_Skills->Changed, {this, &UpgradeWallScreen::Refresh});
    }

    void Refresh()
    {
        const WallSkinSetting& skin = *m_WallService->GetEquipped().operator->();
        eng::detach(LoadSprite(m_WallImage, skin.m_WallIcon));
        m_ElementImage->SetElement(skin.m_ElementSettingId);
        m_WallName->SetText(skin.m_WallName.GetTranslation());
        m_WallDescription->SetText(skin.m_WallDescription.GetTranslation());
        m_LevelText->SetText(m_LevelTerm.GetTranslationFormatted(m_WallService->GetWallLevel()));

        const bool canRise = !m_WallService->MaxLevelReached();
        m_Price->SetPrice(canRise ? m_WallService->GetLevelPrice() : ItemList());
        m_UpgradeButton->object().setActive(canRise);
        m_UpgradeButton->setInteractable(m_WallService->CanUpgradeWall());
        m_MaxLevelGroup->setActive(!canRise);
        m_SkinsGroup->setActive(m_WallService->AreSkinsUnlocked());
        m_SkillContent->setActive(m_Skills->AreSkillsUnlocked());
        ShowSkills(skin);
        ShowAttributes(skin);
    }

    void ShowSkills(const WallSkinSetting& skin)
    {
        const std::vector<WallSkillSettingId>& skills = skin.m_SkillSettingIds;
        const auto widgets = PopulateChildWidgets(
            *m_SkillContent, *m_SkillTemplate, skills.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < skills.size(); ++i)
            widgets[i]->SetSkill(*m_Skills, skills[i].GetGuid());
    }

    void ShowAttributes(const WallSkinSetting& skin)
    {
        const int level = m_WallService->GetWallLevel();
        const int next = m_WallService->MaxLevelReached() ? level : level + 1;
        m_AttributeWidgets = PopulateChildWidgets(
            *m_AttributesContent, *m_AttributeTemplate, skin.m_VisibleAttrs.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < m_AttributeWidgets.size(); ++i) {
            const AttributeSettingId& id = skin.m_VisibleAttrs[i];
            m_AttributeWidgets[i]->SetData(*id.operator->(),
                m_WallService->GetAttributePower(skin, id, level),
                m_WallService->GetAttributePower(skin, id, next));
        }
    }

    void OnUpgrade() { m_Price->Pay({this, &UpgradeWallScreen::Upgrade}); }
    void Upgrade()
    {
        std::vector<WallAttributeWidget*> growing;
        std::ranges::copy_if(
            m_AttributeWidgets, std::back_inserter(growing), &WallAttributeWidget::HasUpgrade);
        if (!m_WallService->UpgradeWall()) // it refreshes the page
            return;
        Slam(m_LevelText->object());
        double delay = 0;
        for (const WallAttributeWidget* attribute : growing) { // they jump, one after the other
            eng::tween::complete(attribute->object());
            eng::tween::punchScale(attribute->object(), eng::Vec3(0.35f), 0.4, 6, 0.5f)
                .delay(delay)
                .on(eng::Clock::Real);
            delay += 0.15;
        }
    }
};

} // namespace Corvane
