#include "abilities/bonus/RollMessages.h"
#include "abilities/loot/ChestService.h"
#include "battle/BattleMessages.h"
#include "cards/CardMessages.h"
#include "castle/campaign/CampaignMessages.h"
#include "core/Lifecycle.h"
#include "framework/RegisterService.h"
#include "quests/Deeds.h"
#include "quests/UserLevelService.h"
#include "quests/bestiary/IBestiaryService.h"
#include "quests/system/QuestMessages.h"
#include "shop/IPurchaseService.h"
#include "shop/ShopProductPriceTier.h"

namespace Corvane {
namespace {

void Tell(DeedKind kind, const eng::Guid& subject = {}, int count = 1)
{
    Messages::Publish(DEED_DONE, Deed{kind, subject, count});
}

/// Hears what features tell of, and names it in the one way that quests and awards understand.
class DeedService final : public IStarteableWithContext {
public:
    void OnStart(IContext&) override
    {
        using enum DeedKind;
        Hear(BattleMessages::BATTLE_WON, [] { Tell(BattleWon); });
        Hear(BattleMessages::BATTLE_STARTED, [](StageDifficulty difficulty) {
            if (difficulty == StageDifficulty::Epic)
                Tell(HardBattleStarted);
        });
        Hear(BattleMessages::WAVE_ENDED, [](int) { Tell(WaveSurvived); });
        Hear(BattleMessages::ENEMY_KILLED, [](const EnemySettingId& enemy, int, bool aimed) {
            Tell(EnemyDefeated, enemy.GetGuid());
            if (aimed)
                Tell(EnemyDefeatedByHand, enemy.GetGuid());
        });
        Hear(CampaignMessages::FINISH_STAGE, [](const StageSettingId& stage, bool, float health) {
            Tell(StageWon, stage.GetGuid());
            if (health >= 1)
                Tell(StageWonUnhurt, stage.GetGuid());
        });
        Hear(CampaignMessages::BATTLE_END_DOUBLE_REWARD, [] { Tell(LootDoubled); });
        Hear(CampaignMessages::CASTLE_UPGRADED, [] { Tell(CastleUpgraded); });
        Hear(RollMessages::BONUS_ABILITY_USED,
            [](const BonusAbilitySettingId& card) { Tell(CardChosen, card.GetGuid()); });
        Hear(RollMessages::DICE_REROLLED, [] { Tell(CardsRerolled); });
        Hear(ChestMessages::CHEST_OPENED, [](const ChestSettingId& chest, int prizes) {
            Tell(ChestOpened, chest.GetGuid());
            Tell(PrizeFound, chest.GetGuid(), prizes);
        });
        Hear(
            InventoryMessages::ITEM_CHANGE, [](const ItemPointer& item, ItemChangeStatus status, int change) {
                using enum ItemChangeStatus;
                if (status == IncreasedCount || status == NewItem)
                    Tell(ItemEarned, item->GetSettingsID().GetGuid(), change);
                if (status == DecreasedCount || status == DeleteItem)
                    Tell(ItemSpent, item->GetSettingsID().GetGuid(), std::abs(change));
            });
        Hear(CardMessages::UNIT_UPGRADE,
            [](const ItemSettingsID& card) { Tell(CardUpgraded, card.GetGuid()); });
        Hear(CardMessages::UNIT_CHARACTER_GEAR,
            [](const ItemSettingsID& gear, int) { Tell(GearUpgraded, gear.GetGuid()); });
        Hear(CardMessages::GEM_EQUIP, [](const ItemSettingsID& gem) { Tell(GemEquipped, gem.GetGuid()); });
        Hear(CardMessages::COMBINE_GEM,
            [](const RaritySettingId& rarity, EquipmentSlotType) { Tell(GemsCombined, rarity.GetGuid()); });
        Hear(PLAYER_LEVEL_CHANGED, [](int) { Tell(LevelReached); });
        Hear(BestiaryMessages::CLAIM_BESTIARY,
            [](const EnemySettingId& enemy) { Tell(BestiaryClaimed, enemy.GetGuid()); });
        Hear(PurchaseMessages::PURCHASES_UPDATED_PRODUCT,
            [](const ShopProductSettingsId& product, const ShopProductPriceTier& tier,
                PurchaseStatus status) {
                if (status == PurchaseStatus::Success && tier.PriceType() == PriceType::InAppPurchase)
                    Tell(ProductBought, product.GetGuid());
                if (status == PurchaseStatus::Success && tier.PriceType() == PriceType::Free)
                    Tell(FreeProductTaken, product.GetGuid());
            });
        Hear(QuestMessages::QUEST_FINISHED,
            [](const QuestSettingsId& quest) { Tell(QuestDone, quest.GetGuid()); });
        Hear(QuestMessages::VENDOR_LOGIN_UNIQUE_DAYS,
            [](const QuestSystemVendorSettingId& vendor, int) { Tell(DayCounted, vendor.GetGuid()); });
    }
    void OnFinish(IContext&) override { m_Heard.clear(); }

private:
    template <class... Payload>
    void Hear(const MessageChannel<Payload...>& channel, std::type_identity_t<void (*)(Payload...)> handler)
    {
        Messages::Subscribe(channel, handler);
        m_Heard.emplace_back([&channel, handler] { Messages::Unsubscribe(channel, handler); });
    }

    std::vector<eng::Subscription> m_Heard;
};

const RegisterService<DeedService> Registered;

} // namespace
} // namespace Corvane
