#include "abilities/bonus/RollMessages.h"
#include "abilities/loot/ChestService.h"
#include "ads/IAdvertisementService.h"
#include "battle/BattleMessages.h"
#include "cards/CardMessages.h"
#include "castle/ICastleSkinService.h"
#include "castle/campaign/CampaignMessages.h"
#include "core/Lifecycle.h"
#include "framework/GameMessageChannels.h"
#include "framework/IActivate.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "quests/Deeds.h"
#include "quests/UserLevelService.h"
#include "quests/bestiary/IBestiaryService.h"
#include "quests/profile/IUserProfileService.h"
#include "quests/system/QuestMessages.h"
#include "shop/IPurchaseService.h"
#include "shop/ShopProductPriceTier.h"

namespace Corvane {
namespace {

/// Hears what features tell of, and names it in the one way that quests and awards understand. What happens
/// while the services start is told once all of them listen.
class DeedService final : public IStarteableWithContext, public IActivate, public UsesContext {
public:
    void OnStart(IContext&) override
    {
        m_KillsOfAttack.resize(1 << 16); // attacks are told apart by that many numbers
        using enum DeedKind;
        Hear(BattleMessages::BATTLE_WON, [](DeedService& deeds) { deeds.Tell(BattleWon); });
        Hear(BattleMessages::BATTLE_STARTED, [](DeedService& deeds, StageDifficulty difficulty) {
            if (difficulty == StageDifficulty::Epic)
                deeds.Tell(HardBattleStarted);
        });
        Hear(BattleMessages::WAVE_ENDED, [](DeedService& deeds, int) { deeds.Tell(WaveSurvived); });
        Hear(GameMessageChannels::GAMEPLAY_START,
            [](DeedService& deeds) { std::ranges::fill(deeds.m_KillsOfAttack, uint8_t(0)); });
        Hear(BattleMessages::ENEMY_KILLED,
            [](DeedService& deeds, const EnemySettingId& enemy, int attack, bool aimed) {
                Deed deed{EnemyDefeated, enemy.GetGuid()};
                deed.InARow = ++deeds.m_KillsOfAttack[static_cast<uint16_t>(attack)];
                deeds.Tell(deed);
                if (aimed)
                    deeds.Tell(EnemyDefeatedByHand, enemy.GetGuid());
            });
        Hear(CampaignMessages::FINISH_STAGE,
            [](DeedService& deeds, const StageSettingId& stage, bool, float health) {
                Deed deed{StageWon, stage.GetGuid()};
                deed.With = deeds.Service<ICastleSkinService>().GetEquipped().GetGuid();
                deed.WallLeft = health;
                deeds.Tell(deed);
            });
        Hear(CampaignMessages::BATTLE_END_DOUBLE_REWARD, [](DeedService& deeds) { deeds.Tell(LootDoubled); });
        Hear(CampaignMessages::CASTLE_UPGRADED, [](DeedService& deeds) { deeds.Tell(CastleUpgraded); });
        Hear(RollMessages::BONUS_ABILITY_USED, [](DeedService& deeds, const BonusAbilitySettingId& card) {
            deeds.Tell(CardChosen, card.GetGuid());
        });
        Hear(RollMessages::DICE_REROLLED, [](DeedService& deeds) { deeds.Tell(CardsRerolled); });
        Hear(ChestMessages::CHEST_OPENED, [](DeedService& deeds, const ChestSettingId& chest, int prizes) {
            deeds.Tell(ChestOpened, chest.GetGuid());
            deeds.Tell(PrizeFound, chest.GetGuid(), prizes);
        });
        Hear(InventoryMessages::ITEM_CHANGE,
            [](DeedService& deeds, const ItemPointer& item, ItemChangeStatus status, int change) {
                using enum ItemChangeStatus;
                Deed deed{DeedKind::None, item->GetSettingsID().GetGuid(), std::abs(change),
                    item->GetRarity().GetGuid()};
                if (status == IncreasedCount || status == NewItem)
                    deed.Kind = ItemEarned;
                if (status == DecreasedCount || status == DeleteItem)
                    deed.Kind = ItemSpent;
                if (deed.Kind != DeedKind::None)
                    deeds.Tell(deed);
            });
        Hear(CardMessages::UNIT_UPGRADE,
            [](DeedService& deeds, const ItemSettingsID& card) { deeds.Tell(CardUpgraded, card.GetGuid()); });
        Hear(CardMessages::UNIT_CHARACTER_GEAR, [](DeedService& deeds, const ItemSettingsID& gear, int) {
            deeds.Tell(GearUpgraded, gear.GetGuid());
        });
        Hear(CardMessages::GEM_EQUIP,
            [](DeedService& deeds, const ItemSettingsID& gem) { deeds.Tell(GemEquipped, gem.GetGuid()); });
        Hear(CardMessages::COMBINE_GEM,
            [](DeedService& deeds, const RaritySettingId& rarity, EquipmentSlotType) {
                deeds.Tell(GemsCombined, rarity.GetGuid());
            });
        Hear(CampaignMessages::NEW_STAGE_UNLOCKED,
            [](DeedService& deeds, const StageSettingId&, const StageSettingId&) {
                deeds.Tell(StageOpened);
            });
        Hear(CardMessages::CHARACTER_POWER, [](DeedService& deeds, int64_t) { deeds.Tell(PowerChanged); });
        Hear(ProfileMessages::CHANGE_NAME, [](DeedService& deeds) { deeds.Tell(NameChanged); });
        Hear(ProfileMessages::CHANGE_PROFILE_PICTURE, [](DeedService& deeds) { deeds.Tell(PictureChanged); });
        Hear(PLAYER_LEVEL_CHANGED, [](DeedService& deeds, int) { deeds.Tell(LevelReached); });
        Hear(BestiaryMessages::CLAIM_BESTIARY, [](DeedService& deeds, const EnemySettingId& enemy) {
            deeds.Tell(BestiaryClaimed, enemy.GetGuid());
        });
        Hear(PurchaseMessages::PURCHASES_UPDATED_PRODUCT,
            [](DeedService& deeds, const ShopProductSettingsId& product, const ShopProductPriceTier& tier,
                PurchaseStatus status) {
                if (status != PurchaseStatus::Success)
                    return;
                static const std::map<PriceType, DeedKind> kinds{{PriceType::InAppPurchase, ProductBought},
                    {PriceType::InventoryItem, ProductPaid}, {PriceType::RewardedVideo, ProductWatched},
                    {PriceType::Free, FreeProductTaken}};
                if (const auto kind = kinds.find(tier.PriceType()); kind != kinds.end())
                    deeds.Tell(kind->second, product.GetGuid());
            });
        Hear(AdvertisementMessages::ADS_SEEN_ACTION,
            [](DeedService& deeds, const AdvertisementActionSettingId& place) {
                deeds.Tell(VideoWatched, place.GetGuid());
            });
        Hear(QuestMessages::DAY_PLAYED, [](DeedService& deeds, int inARow) {
            Deed deed{DayPlayed};
            deed.InARow = inARow;
            deeds.Tell(deed);
        });
        Hear(QuestMessages::QUEST_FINISHED,
            [](DeedService& deeds, const QuestSettingsId& quest) { deeds.Tell(QuestDone, quest.GetGuid()); });
        Hear(QuestMessages::VENDOR_LOGIN_UNIQUE_DAYS,
            [](DeedService& deeds, const QuestSystemVendorSettingId& vendor, int) {
                deeds.Tell(DayCounted, vendor.GetGuid());
            });
    }
    void OnFinish(IContext&) override { m_Ears.clear(); }

    void Activate() override
    {
        m_IsActive = true;
        for (const Deed& deed : std::exchange(m_Waiting, {}))
            Messages::Publish(DEED_DONE, deed);
    }
    void DeActivate() override { m_IsActive = false; }

private:
    void Tell(DeedKind kind, const eng::Guid& subject = {}, int count = 1)
    {
        Tell(Deed{kind, subject, count});
    }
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
            , m_Channel(channel)
            , m_Tell(tell)
        {
            Messages::Subscribe(m_Channel, {this, &Ear::OnMessage});
        }
        Ear(const Ear&) = delete;
        Ear& operator=(const Ear&) = delete;
        ~Ear() { Messages::Unsubscribe(m_Channel, {this, &Ear::OnMessage}); }

    private:
        void OnMessage(Payload... payload) { m_Tell(m_Deeds, payload...); }

        DeedService& m_Deeds;
        const MessageChannel<Payload...>& m_Channel;
        const Teller m_Tell;
    };
    template <class... Payload>
    void Hear(const MessageChannel<Payload...>& channel,
        std::type_identity_t<void (*)(DeedService&, Payload...)> tell)
    {
        m_Ears.push_back(std::make_shared<Ear<Payload...>>(*this, channel, tell));
    }

    std::vector<std::shared_ptr<void>> m_Ears;
    std::vector<Deed> m_Waiting;
    std::vector<uint8_t> m_KillsOfAttack; // in this run
    bool m_IsActive = false;
};

const RegisterService<DeedService> Registered;

} // namespace
} // namespace Corvane
