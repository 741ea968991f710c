#include "abilities/bonus/RollMessages.h"
#include "ads/AdvertisementSettings.h"
#include "ads/IAdvertisementService.h"
#include "battle/BattleMessages.h"
#include "battle/run/MatchData.h"
#include "battle/run/MatchMakingService.h"
#include "castle/ICastleService.h"
#include "castle/raid/RaidService.h"
#include "core/Lifecycle.h"
#include "framework/RegisterService.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemCategory.h"
#include "inventory/ItemSettingsCollection.h"
#include "offers/FriendInviteService.h"
#include "shop/ShopCommonSetting.h"
#include "tutorial/TutorialService.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/ICloud.h"

namespace Corvane {
namespace {

/// Tells advertisers how players fare, as far as those allow it: battles of the campaign, what is won and
/// spent, visits to the shop.
class AdGameEvents final : public IStarteableWithContext, public ISceneryState, public UsesContext {
    void OnStart(IContext&) override
    {
        Messages::Subscribe(BattleMessages::BATTLE_STARTED, {this, &AdGameEvents::OnBattleStarted});
        Messages::Subscribe(
            BattleMessages::GameplayBattleCompleted, {this, &AdGameEvents::OnBattleCompleted});
        Messages::Subscribe(RollMessages::BONUS_ABILITY_USED, {this, &AdGameEvents::OnCardUsed});
        Messages::Subscribe(RollMessages::DICE_REROLLED, {this, &AdGameEvents::OnHelpUsed});
        Messages::Subscribe(RaidMessages::RAID_USED, {this, &AdGameEvents::OnRaidUsed});
        Messages::Subscribe(TutorialMessages::TutorialCompleted, {this, &AdGameEvents::OnTutorialCompleted});
        Messages::Subscribe(FRIEND_INVITE_SENT, {this, &AdGameEvents::OnFriendInvited});
        Service<ISceneryService>().RegisterStateListener(*this);
        Service<IInventoryController>().RegisterAnyItemChange({this, &AdGameEvents::OnItemChanged});
        Tell(AdEventType::AppOpen);
        if (Service<IUserDatabaseProvider>().IsSigned())
            Tell(AdEventType::Login);
    }
    void OnFinish(IContext&) override { Service<ISceneryService>().UnregisterStateListener(*this); }

    void Tell(AdEventType type, int value = 0, AdResource resource = AdResource::None) const
    {
        Service<IAdvertisementService>().TrackAnalyticsEvent({type, value, resource});
    }

    // --- battles

    static bool IsOfCampaign(const MatchData& match)
    {
        return match.EventId.IsEmpty() && match.StageDifficulty == StageDifficulty::Common;
    }
    void TellStage(AdEventType type, const MatchData& match) const
    {
        if (IsOfCampaign(match))
            Tell(type, Service<ICastleService>().GetStageNumber(match.StageId));
    }
    void OnBattleStarted(StageDifficulty)
    {
        if (const auto& match = Service<MatchMakingService>().GetMatchData())
            TellStage(AdEventType::LevelStart, *match);
    }
    void OnBattleCompleted(const MatchData& match, bool won, const BattleCombatTotals&)
    {
        if (won)
            TellStage(AdEventType::LevelComplete, match);
    }
    void OnCardUsed(const BonusAbilitySettingId&) { OnHelpUsed(); }
    void OnRaidUsed(const StageSettingId&) { OnHelpUsed(); }
    void OnHelpUsed() { Tell(AdEventType::UseProp); }

    // --- currencies

    AdResource ResourceOf(const ItemSettingsID& item) const
    {
        const auto& items = Settings<ItemSettingsCollection>();
        const std::pair<ItemSettingsID, AdResource> resources[] = {{items.CoinID, AdResource::Coins},
            {items.EnergyID, AdResource::Energy}, {items.ExperienceID, AdResource::Xp},
            {Settings<AdvertisementCommonSetting>().GemCurrency, AdResource::Gems},
            {items.ArenaTicketID, AdResource::Tickets}, {items.HeadScrollID, AdResource::Materials},
            {items.ChestScrollID, AdResource::Materials}, {items.BootsScrollID, AdResource::Materials},
            {items.NeckScrollID, AdResource::Materials}, {items.GlovesScrollID, AdResource::Materials},
            {items.RingScrollID, AdResource::Materials}};
        const auto found = std::ranges::find(resources, item, &std::pair<ItemSettingsID, AdResource>::first);
        return found == std::end(resources) ? AdResource::Other : found->second;
    }
    void OnItemChanged(const ItemPointer& item, ItemChangeStatus, int countDiff)
    {
        if (!item || countDiff == 0 || item->Category() != ItemCategory::Currency)
            return;
        const AdResource resource = ResourceOf(item->GetSettingsID());
        Tell(AdEventType::VirtualResourceTransaction, countDiff, resource);
        if (resource == AdResource::Energy && countDiff < 0 && item->GetCount() == 0)
            Tell(AdEventType::EnergyDepleted);
    }

    // --- the rest

    void OnFirstScenery(const ScenerySettingId& newTop) override { OnSceneryChange({}, newTop); }
    void OnSceneryChange(const ScenerySettingId& oldTop, const ScenerySettingId& newTop) override
    {
        const auto& shop = Settings<ShopCommonSetting>();
        const auto sells
            = [&](const ItemSettingsID& item) { return shop.GetSuggestedScenery(item) == newTop; };
        if (!newTop.IsEmpty() && newTop != oldTop
            && (newTop == shop.ShopScenery
                || std::ranges::any_of(Settings<ItemSettingsCollection>().m_TrackedBalancesItems, sells)))
            Tell(AdEventType::GameShopEnter);
    }
    void OnSceneryClose(const ScenerySettingId&, const ScenerySettingId&) override { }
    void OnTutorialCompleted(const TutorialSettingId& tutorial)
    {
        if (tutorial == Settings<AdvertisementCommonSetting>().IntroTutorial)
            Tell(AdEventType::TutorialComplete);
    }
    void OnFriendInvited() { Tell(AdEventType::FriendInvite); }
};

const RegisterService<AdGameEvents> Registered;

} // namespace
} // namespace Corvane
