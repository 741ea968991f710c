#include "cards/estimates/IUpgradeAdvisor.h"
#include "castle/wall/SkinWidget.h"
#include "castle/wall/WallCommonSetting.h"
#include "castle/wall/WallPageScreen.h"
#include "castle/wall/WallSkinSelectionData.h"
#include "castle/wall/WallSkinService.h"
#include "framework/IContext.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"

namespace Corvane {

/// All walls: the one that stands, those that could, and those still to be bought or unlocked.
class SkinWallScreen final : public WallPageScreen, public IInitializeWithContext {
    DESCRIBED(SkinWallScreen, WallPageScreen)
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<SkinWidget>, m_SkinTemplate);
    FIELD(ScenerySettingId, m_SkillsScenery); // tells what a wall is good for

    WallSkinService* m_WallService = nullptr;
    const WallCommonSetting* m_Common = nullptr;
    std::vector<SkinWidget*> m_Widgets; // one for each wall, in their order

    void Initialize(IContext& context) override
    {
        m_WallService = context.Services().Require<WallSkinService>();
        m_Common = context.Settings().Require<WallCommonSetting>();
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        m_Widgets = PopulateChildWidgets(
            *m_Content, *m_SkinTemplate, m_WallService->GetWallSkins().size(), Widgets(), Surplus::Hide);
        for (SkinWidget* widget : m_Widgets) {
            widget->BuyClicked.clear();
            widget->BuyClicked.add({this, &SkinWallScreen::Buy});
            widget->EquipClicked.clear();
            widget->EquipClicked.add({this, &SkinWallScreen::Equip});
            widget->PictureClicked.clear();
            widget->PictureClicked.add({this, &SkinWallScreen::TryOn});
            widget->SkillClicked.clear();
            widget->SkillClicked.add({this, &SkinWallScreen::ShowSkills});
        }
        Refresh();
        return ShowWall(*m_WallService->GetEquipped());
    }

    void Refresh()
    {
        for (SkinWidget* widget : m_Widgets)
            Refresh(*widget, SkinOf(*widget));
    }

    void Refresh(SkinWidget& widget, const WallSkinSettingsId& skin) const
    {
        widget.SetLook({skin->m_WallIcon, skin->m_ElementSettingId, skin->m_WallName.GetTranslation(),
            skin->m_WallDescription.GetTranslation()});
        widget.SetNew(m_WallService->IsNew(skin));
        if (!m_WallService->IsWallUnlocked(skin))
            widget.ShowLocked(GetLockedText(*skin));
        else if (!m_WallService->IsWallPurchased(skin))
            widget.ShowPrice(skin->m_PurchasePrice);
        else
            widget.ShowOwned(m_WallService->IsEquipped(skin));
    }

    /// One thing at a time: there's little room.
    std::string GetLockedText(const WallSkinSetting& skin) const
    {
        return m_WallService->GetWallLevel() < skin.m_WallUnlockLevel
            ? m_Common->m_LockedText.GetTranslationFormatted(skin.m_WallUnlockLevel)
            : m_Common->m_LockedBeforeText.GetTranslationFormatted(
                  skin.m_PreviousWall->m_WallName.GetTranslation());
    }

    const WallSkinSettingsId& SkinOf(const SkinWidget& widget) const
    {
        return m_WallService
            ->GetWallSkins()[static_cast<size_t>(std::ranges::find(m_Widgets, &widget) - m_Widgets.begin())];
    }

    void Buy(SkinWidget& widget)
    {
        m_WallService->BuySkin(SkinOf(widget));
        Refresh();
        TryOn(widget);
    }

    void Equip(SkinWidget& widget)
    {
        const auto tellChange = Service<IUpgradeAdvisor>().Remember();
        m_WallService->SetEquipped(SkinOf(widget));
        Service<IFlyOverManager>().HintIfAny(tellChange());
        Refresh();
        TryOn(widget);
    }

    void TryOn(SkinWidget& widget) { eng::detach(ShowWall(*SkinOf(widget))); }

    void ShowSkills(SkinWidget& widget)
    {
        Service<ISceneryService>().Show(m_SkillsScenery, {WallSkinSelectionData(SkinOf(widget))});
    }

    void OnBeforeHide(bool, bool) override // now the player has seen the new ones
    {
        m_WallService->SetSkinsSeen();
    }
};

} // namespace Corvane
