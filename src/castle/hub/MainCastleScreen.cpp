#include "castle/campaign/CampaignNews.h"
#include "castle/campaign/ICampaignMap.h"
#include "castle/hub/CastleShowcase.h"
#include "castle/hub/StoryActScrollViewWidget.h"
#include "castle/wall/CastleSkinService.h"
#include "castle/wall/WallSkinService.h"
#include "engine/tasks/Join.h"
#include "framework/IContext.h"
#include "ui/screens/ScreenView.h"

namespace Corvane {

/// The hub, to which the player returns between battles: the castle as it looks now, and the way into the
/// next stage.
class MainCastleScreen final : public ScreenView, public IStarteableWithContextAsync, private ICampaignMap {
    DESCRIBED(MainCastleScreen, ScreenView)
    FIELD(eng::Handle<StoryActScrollViewWidget>, m_ActScrollView);
    CampaignNews* m_News = nullptr;
    WallSkinService* m_WallService = nullptr;
    CastleSkinService* m_CastleSkinService = nullptr;
    CastleShowcase* m_Showcase = nullptr;
    std::pair<CastleSkinSettingsId, WallSkinSettingsId> m_Worn;

    eng::Task<> OnStartAsync(IContext& context) override
    {
        DependencyLocator& services = context.Services();
        m_News = services.Require<CampaignNews>();
        m_WallService = services.Require<WallSkinService>();
        m_CastleSkinService = services.Require<CastleSkinService>();
        m_Showcase = services.Require<CastleShowcase>();
        m_WallService->Changed.add({this, &MainCastleScreen::OnLookChanged});
        m_CastleSkinService->Changed.add({this, &MainCastleScreen::OnLookChanged});
        m_Worn = {m_CastleSkinService->GetEquipped(), m_WallService->GetEquipped()};
        return LoadVisuals();
    }
    void OnLookChanged() // or only the income: a look that players try on stays then
    {
        const std::pair worn(m_CastleSkinService->GetEquipped(), m_WallService->GetEquipped());
        if (std::exchange(m_Worn, worn) != worn)
            eng::detach(LoadVisuals());
    }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override { return LoadVisuals(); }

    /// A castle without its weapon is better than none: all ways lead back here.
    eng::Task<> LoadVisuals()
    {
        const eng::Handle<MainCastleScreen> self(this);
        try {
            co_await LoadAll();
        } catch (...) {
            if (eng::isCancelled(std::current_exception()))
                throw;
            eng::reportFailure(std::current_exception(), self.get());
        }
    }
    eng::Task<> LoadAll()
    {
        std::vector<eng::Task<>> loads;
        loads.push_back(m_Showcase->ShowWeapon(Context()));
        loads.push_back(m_Showcase->ShowCastle(m_CastleSkinService->GetEquipped()->m_Template));
        loads.push_back(m_Showcase->ShowWall(m_WallService->GetEquipped()->m_Template));
        return eng::all(std::move(loads));
    }

    void OnShow(bool) override
    {
        m_News->RegisterMap(*this);
        eng::detach(m_Showcase->ShowWeapon(Context())); // another may have been chosen on a page above
    }
    void OnBeforeHide(bool, bool) override { m_News->UnregisterMap(); }
    void OnCleanUp(bool destroyed) override
    {
        if (destroyed && m_News)
            m_News->UnregisterMap();
    }

    // --- ICampaignMap
    eng::Task<> ScrollToStage() override { return m_ActScrollView->ScrollToNext(); }
    eng::Task<> ScrollToAct() override { return m_ActScrollView->ScrollToNextAct(); }
    eng::Task<> AnimateReward() override { return m_ActScrollView->AnimateRewards(m_News->LastWin().Stage); }
};

} // namespace Corvane
