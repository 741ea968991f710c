#pragma once

#include "battle/run/GameFinishData.h"
#include "core/Lifecycle.h"
#include "engine/assets/Asset.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "inventory/widgets/PayButtonWidget.h"
#include "ui/UiIds.h"
#include "ui/sceneries/SceneryData.h"
#include "ui/screens/ScreenView.h"

namespace Corvane {

class GameplayService;
class ICardService;
struct MatchData;

/// What came of a run. The rewards, which the player has already, appear one after the other. It can't be
/// closed before the player goes on: that ends the run.
class ResultScreen : public ScreenView, public IInitializeWithContext {
    DESCRIBED(ResultScreen, ScreenView)
protected:
    FIELD(eng::AssetRef<eng::Object>, m_Stage); // the world behind it
    FIELD(eng::Handle<eng::Graphic>, m_Flash); // lies over everything, and fades away
    FIELD(eng::Handle<TextHandler>, m_StageName);
    FIELD(eng::Handle<eng::Rectangle>, m_Panel); // of the rewards
    FIELD(eng::Handle<eng::Object>, m_RewardsContent);
    FIELD(eng::Handle<ItemSlotWidget>, m_RewardSlot);
    FIELD(eng::Handle<GuiButton>, m_ClaimButton);
    FIELD(eng::Handle<eng::Object>, m_DoubleGroup); // the offer to get the rewards a second time
    FIELD(eng::Handle<PayButtonWidget>, m_DoubleButton);
    FIELD(float, m_AnimationDelay) = 0.25f; // real seconds before each star and reward

    void Initialize(IContext& context) override;
    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override;
    void OnShow(bool isOnTop) override;
    eng::Task<bool> OnCanHideScreen(bool isTopScreen) override;

    virtual void ShowResult(const GameFinishData& result, const MatchData& match) = 0;
    virtual eng::Task<> Present() { return eng::finished(); } // what appears beside the rewards
    /// Ends the run. The player goes back to where he came from, and on to that scenery.
    void Leave(const ScenerySettingId& showAfterwards = {}, SceneryData data = {});
    static void PopIn(eng::Object& object, float from, double seconds);

    eng::Handle<eng::Object> m_OpenStage; // from OnShow on

private:
    enum class Offer { None, Double };
    eng::Task<> PresentResult();
    eng::Task<> PresentRewards(Offer offerAfterwards);
    void ShowRewards();
    eng::Task<> LoadLeader();
    void ShowHeroes();
    void Double();
    void ShowDoubled();
    void OnClaimClicked() { Leave(); }

    GameplayService* m_GameplayService = nullptr;
    const ICardService* m_CardService = nullptr;
    eng::Asset<eng::Object> m_Leader; // until the stage has him
    RewardInfo m_Rewards;
    bool m_IsNew = false; // they wait for the screen
    std::vector<eng::Handle<ItemSlotWidget>> m_Slots;
};

} // namespace Corvane
