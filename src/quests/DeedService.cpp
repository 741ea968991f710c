/*
 * Translates messages of many features into Deed values and publishes them on DEED_DONE. OnStart
 * subscribes to everything; each channel gets an Ear, which passes the payload to a small function
 * that picks the kind, subject and count. All of them end in Tell, which publishes at once while
 * the service is active and otherwise queues the deed until Activate. Kills are also counted for
 * each attack, and these counters last until the gameplay ends.
 */
#include "abilities/bonus/RollMessages.h"
#include "abilities/loot/ChestService.h"
#include "ads/AdvertisementSettings.h"
#include "ads/IAdvertisementService.h"
#include "battle/BattleMessages.h"
#include "battle/run/UnfinishedRun.h"
#include "cards/CardMessages.h"
#include "castle/ICastleSkinService.h"
#include "castle/buildings/BuildingMessages.h"
#include "castle/campaign/CampaignMessages.h"
#include "castle/raid/RaidService.h"
#include "core/Lifecycle.h"
#include "events/leagues/LeagueMessages.h"
#include "framework/GameMessageChannels.h"
#include "framework/IActivate.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "offers/IVipSystemService.h"
#include "quests/Deeds.h"
#include "quests/UserLevelService.h"
#include "quests/bestiary/IBestiaryService.h"
#include "quests/profile/IUserProfileService.h"
#include "quests/system/QuestMessages.h"
#include "quests/system/QuestUserData.h"
#include "shop/IPurchaseService.h"

namespace Corvane {
namespace {

/// Hears what features tell of, and names it in the one way that quests and awards understand. What happens
/// while the services start is told once all of them listen.
class DeedService final : public IStarteableWithContext, public IActivate, public UsesContext {
public:
    void OnStart(IContext&) override
    {
        // Sized before anything is heard, because the handler for kills indexes into it without a
        // check.
        m_KillsOfAttack.resize(1 << 16); // attacks are told apart by that many numbers
        HearBattles();
        HearCampaign();
        HearCollection();
        HearPlayer();
    }

    void Activate() override
    {
        // Set before the queue is sent, so a deed that a listener causes meanwhile is published at
        // once, ahead of those still waiting. The exchange leaves m_Waiting empty and the loop
        // runs over its own list, which no call to Tell can change.
        m_IsActive = true;
        for (const Deed& deed : std::exchange(m_Waiting, {}))
            Messages::Publish(DEED_DONE, deed);
    }
    // Deeds told from here on are kept, and go out with the next Activate.
    void DeActivate() override { m_IsActive = false; }

private:
    void HearBattles()
    {
        using enum DeedKind;
        Hear(BattleMessages::GameplayBattleCompleted, // in the save of the result
            [](DeedService& deeds, const MatchData&, bool isWon, const BattleCombatTotals&) {
                if (isWon)
                    deeds.Tell(BattleWon);
            });
        Hear(BattleMessages::BATTLE_STARTED, [](DeedService& deeds, StageDifficulty difficulty) {
            if (difficulty == StageDifficulty::Epic)
                deeds.Tell(HardBattleStarted);
        });
        Hear(BattleMessages::WAVE_ENDED, [](DeedService& deeds, int) { deeds.Tell(WaveSurvived); });
        // Only the values are cleared; the size must stay for the kills of the next run.
        Hear(GameMessageChannels::GAMEPLAY_END,
            [](DeedService& deeds) { std::ranges::fill(deeds.m_KillsOfAttack, uint16_t(0)); });
        Hear(BattleMessages::ENEMY_KILLED,
            [](DeedService& deeds, const EnemySettingId& enemy, int attack, bool aimed) {
                Deed deed{EnemyDefeated, enemy.GetGuid()};
                constexpr int None = 0; // it ended by itself: on the wall, or with its master
                // Three kills by attack 7 are told with InARow 1, 2 and 3. A kill without an
                // attack is 1 each time and leaves the counters alone. The cast to 16 bits keeps
                // the index within the 65536 counters, for negative numbers too.
                deed.InARow = attack == None ? 1 : ++deeds.m_KillsOfAttack[static_cast<uint16_t>(attack)];
                deeds.Tell(deed);
                // A kill that was aimed is told twice, first as any other and then as one by hand.
                if (aimed)
                    deeds.Tell(EnemyDefeatedByHand, enemy.GetGuid());
            });
        Hear<CardChosen>(RollMessages::BONUS_ABILITY_USED);
        Hear<CardsRerolled>(RollMessages::DICE_REROLLED);
        // A change of -12 gives ArenaFought and then TrophiesMoved with a count of 12, so losses
        // move trophies as wins do. A change of 0 gives only the first.
        Hear(LeagueMessages::ARENA_SCORE_CHANGED, [](DeedService& deeds, int trophies) {
            deeds.Tell(ArenaFought);
            if (trophies != 0)
                deeds.Tell(TrophiesMoved, {}, std::abs(trophies));
        });
        Hear(LeagueMessages::LEAGUE_PROMOTION, [](DeedService& deeds, int rank) {
            Deed deed{LeagueReached};
            // Ranks are shifted by one: rank 0 is told as 1.
            deed.Reached = rank + 1;
            deeds.Tell(deed);
        });
    }

    void HearCampaign()
    {
        using enum DeedKind;
        Hear(CampaignMessages::FINISH_STAGE,
            [](DeedService& deeds, const StageSettingId& stage, bool, float health) {
                Deed deed{StageWon, stage.GetGuid()};
                // The skin is the one equipped when the message arrives, as the message itself
                // doesn't name it.
                deed.With = deeds.Service<ICastleSkinService>().GetEquipped().GetGuid();
                deed.WallLeft = health;
                deeds.Tell(deed);
            });
        Hear(CampaignMessages::NEW_STAGE_UNLOCKED,
            [](DeedService& deeds, const StageSettingId&, const StageSettingId&) {
                deeds.Tell(StageOpened);
            });
        Hear<StageRaided>(RaidMessages::RAID_USED);
        Hear<LootDoubled>(CampaignMessages::BATTLE_END_DOUBLE_REWARD);
        Hear<CastleUpgraded>(CampaignMessages::CASTLE_UPGRADED);
        Hear<CastleVisited>(CampaignMessages::VISIT_CASTLE);
        Hear<BuildingBuilt>(BuildingMessages::BUILDING_BUILT);
        Hear<BuildingUpgraded>(BuildingMessages::BUILDING_UPGRADED);
        Hear<HarvestBrought>(BuildingMessages::IDLE_REWARD_CLAIMED);
    }

    void HearCollection()
    {
        using enum DeedKind;
        // One chest with 5 prizes is one ChestOpened and a PrizeFound with a count of 5.
        Hear(ChestMessages::CHEST_OPENED, [](DeedService& deeds, const ChestSettingId& chest, int prizes) {
            deeds.Tell(ChestOpened, chest.GetGuid());
            deeds.Tell(PrizeFound, chest.GetGuid(), prizes);
        });
        Hear(InventoryMessages::ITEM_CHANGE,
            [](DeedService& deeds, const ItemPointer& item, ItemChangeStatus status, int change) {
                using enum ItemChangeStatus;
                // While the run moves its price, changes to items aren't told as earned or spent;
                // spending of that kind is told from PRICE_SPENT below.
                if (deeds.Service<UnfinishedRun>().IsMovingPrice())
                    return;
                if (status == IncreasedCount || status == NewItem)
                    deeds.TellItem(ItemEarned, *item, change);
                // The change is negative when items go away, and deeds count upwards: -3 is told
                // as 3 spent.
                if (status == DecreasedCount || status == DeleteItem)
                    deeds.TellItem(ItemSpent, *item, -change);
            });
        Hear(RunMessages::PRICE_SPENT, [](DeedService& deeds, const ItemList& price) {
            // A price names its parts only as creation data, so an item is made from each to learn
            // its settings and rarity. Parts that give no item are skipped.
            for (const InventoryItemCreateData& part : price)
                if (const ItemPointer item = deeds.Service<IInventoryController>().CreateItem(part))
                    deeds.TellItem(ItemSpent, *item, part.Count);
        });
        Hear<CardUpgraded>(CardMessages::UNIT_UPGRADE);
        Hear(CardMessages::UNIT_CHARACTER_GEAR, [](DeedService& deeds, const ItemSettingsID& gear, int) {
            deeds.Tell(GearUpgraded, gear.GetGuid());
        });
        Hear<GemEquipped>(CardMessages::GEM_EQUIP);
        Hear<GearSetChosen>(CardMessages::GEAR_SET);
        Hear(CardMessages::COMBINE_GEM,
            [](DeedService& deeds, const RaritySettingId& rarity, EquipmentSlotType) {
                deeds.Tell(GemsCombined, rarity.GetGuid());
            });
        Hear<GemsGambled>(CardMessages::JEWELER_GEM_COMBINED);
        Hear<JewellerVisited>(CardMessages::VISIT_JEWELER);
        Hear(CardMessages::CHARACTER_POWER, [](DeedService& deeds, int64_t) { deeds.Tell(PowerChanged); });
        Hear<BestiaryClaimed>(BestiaryMessages::CLAIM_BESTIARY);
        Hear<BestiaryVisited>(BestiaryMessages::VISIT_BESTIARY);
    }

    void HearPlayer()
    {
        using enum DeedKind;
        Hear<NameChanged>(ProfileMessages::CHANGE_NAME);
        Hear<PictureChanged>(ProfileMessages::CHANGE_PROFILE_PICTURE);
        // The new level isn't passed on: the deed says only that it changed.
        Hear(PLAYER_LEVEL_CHANGED, [](DeedService& deeds, int) { deeds.Tell(LevelReached); });
        // These two are events of services rather than message channels, so they need no Ear, but
        // both services must be available when this one starts.
        Service<IVipSystemService>().PassesChanged.add({this, &DeedService::OnVipChanged});
        Service<IPurchaseService>().Sold.add({this, &DeedService::OnSold});
        Hear(AdvertisementMessages::ADS_SEEN_ACTION,
            [](DeedService& deeds, const AdvertisementActionSettingId& action) {
                if (action->Type == AdsImpressionType::RewardedVideo)
                    deeds.Tell(VideoWatched, action.GetGuid());
                if (action->Type == AdsImpressionType::Interstitial)
                    deeds.Tell(InterstitialSeen, action.GetGuid());
            });
        Hear(QuestMessages::DAY_PLAYED, [](DeedService& deeds, int inARow) {
            Deed deed{DayPlayed};
            deed.InARow = inARow;
            deeds.Tell(deed);
        });
        Hear(QuestMessages::QUEST_FINISHED, [](DeedService& deeds, const QuestSettingsId& quest) {
            Deed deed{QuestDone, quest.GetGuid()};
            // If the user data doesn't know the quest, the deed is still told, only without its
            // group.
            if (const Quest* known = deeds.UserData<QuestUserData>().Find(quest))
                deed.With = known->GroupId().GetGuid();
            deeds.Tell(deed);
        });
        Hear(QuestMessages::VENDOR_LOGIN_UNIQUE_DAYS,
            [](DeedService& deeds, const QuestSystemVendorSettingId& vendor, int) {
                deeds.Tell(DayCounted, vendor.GetGuid());
            });
    }
    void OnSold(const ShopProductSettingsId& product, const ShopProductPriceTier& tier)
    {
        Deed deed{DeedKind::ProductTaken, product.GetGuid()};
        deed.PaidBy = tier.PriceType();
        Tell(deed);
    }
    void OnVipChanged() { Tell(DeedKind::VipChanged); }

    void Tell(DeedKind kind, const eng::Guid& subject = {}, int count = 1)
    {
        Tell(Deed{kind, subject, count});
    }
    void TellItem(DeedKind kind, const InventoryItem& item, int count)
    {
        // The order follows the fields of Deed: kind, subject, count, then the item's rarity.
        Tell({kind, item.GetSettingsID().GetGuid(), count, item.GetRarity().GetGuid()});
    }
    // The one way out for all deeds. Whoever publishes past it would skip the queue, and deeds
    // from the start of the services could be missed.
    void Tell(const Deed& deed)
    {
        if (m_IsActive)
            Messages::Publish(DEED_DONE, deed);
        else
            m_Waiting.push_back(deed);
    }

    /// Listens to one channel as long as it lives.
    template <class... Payload> struct Ear {
        using Teller = void (*)(DeedService&, Payload...);
        Ear(DeedService& deeds, const MessageChannel<Payload...>& channel, Teller tell)
            : m_Deeds(deeds)
            , m_Tell(tell)
        {
            // The subscription refers to this object by its address, so an Ear must stay where it
            // was made; Hear therefore creates each on the heap.
            Messages::Subscribe(channel, {this, &Ear::OnMessage});
        }
        const eng::LifeMark& lifeMark() const { return m_Life; }

    private:
        // The service is handed over with each call because a plain function pointer can't carry
        // captured state.
        void OnMessage(Payload... payload) { m_Tell(m_Deeds, payload...); }

        DeedService& m_Deeds;
        const Teller m_Tell;
        eng::LifeMark m_Life;
    };
    // The payload types are deduced from the channel alone. Without type_identity_t the compiler
    // would try to deduce them from the lambda too, and fail, as a lambda is no function pointer
    // until it is converted. For the same reason the lambdas must capture nothing.
    template <class... Payload>
    void Hear(const MessageChannel<Payload...>& channel,
        std::type_identity_t<void (*)(DeedService&, Payload...)> tell)
    {
        // Ears of different payloads share one list as pointers to void; make_shared remembers the
        // real type, so each is still destroyed properly.
        m_Ears.push_back(std::make_shared<Ear<Payload...>>(*this, channel, tell));
    }
    // For channels without a payload. The kind is a template argument, since the lambda couldn't
    // capture it.
    template <DeedKind Kind> void Hear(const MessageChannel<>& channel)
    {
        Hear(channel, [](DeedService& deeds) { deeds.Tell(Kind); });
    }
    // For channels that carry just one id, which becomes the deed's subject.
    template <DeedKind Kind, class Id> void Hear(const MessageChannel<const Id&>& channel)
    {
        Hear(channel, [](DeedService& deeds, const Id& subject) { deeds.Tell(Kind, subject.GetGuid()); });
    }

    std::vector<std::shared_ptr<void>> m_Ears;
    // In the order in which they were told, which Activate keeps.
    std::vector<Deed> m_Waiting;
    std::vector<uint16_t> m_KillsOfAttack; // in this run
    bool m_IsActive = false;
};

const RegisterService<DeedService> Registered;

} // namespace
} // namespace Corvane
