#include "ads/IAnalyticGameService.h"
#include "battle/run/GameService.h"
#include "battle/run/GameplayService.h"
#include "cards/EquipmentSetting.h"
#include "cards/ICardService.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/StageRewards.h"
#include "castle/wall/CastleSkinService.h"
#include "device/IPerformanceService.h"
#include "inventory/IInventoryController.h"
#include "inventory/items/EquipmentInventory.h"
#include "inventory/items/UnitInventory.h"
#include "platform/IAnalyticService.h"
#include "quests/navigation/IQuestNavigationService.h"
#include "tutorial/TutorialDataModifier.h"
#include "tutorial/TutorialService.h"
#include "userdata/CommonData.h"

// What tutorials do to the game.
namespace Corvane {

namespace {

/// What the player lacks of it is his: a lesson in spending never fails for want of money.
void MakeAffordable(const ItemList& price, const IContextProvider& scenes)
{
    auto& inventory = InScene<IInventoryController>(scenes);
    ItemList missing;
    for (const InventoryItemCreateData& part : price)
        if (const int count = part.Count - inventory.GetItemsCountByID(part.Sid); count > 0)
            missing.emplace_back(part.Sid, count);
    if (!missing.empty())
        inventory.ClaimReward(missing);
}

} // namespace

/// For the next level of a piece of gear that the player has.
class TutorialGiveEquipmentUpgradeResourcesModifier final : public TutorialDataModifier {
    DESCRIBED(TutorialGiveEquipmentUpgradeResourcesModifier, TutorialDataModifier)
    FIELD(EquipmentSettingId, m_EquipmentId);

    eng::Task<> Process(const IContextProvider& scenes) const override
    {
        const ItemPointer owned
            = InScene<IInventoryController>(scenes).GetFirstItemByID(ItemSettingsID(m_EquipmentId.GetGuid()));
        if (const auto* gear = dynamic_cast<const EquipmentInventoryItem*>(owned.get()))
            MakeAffordable(m_EquipmentId->GetUpgradeCost(gear->GetLevel()), scenes);
        else
            eng::logError(
                "a tutorial pays for gear that the player doesn't have: " + m_EquipmentId.ToString());
        return eng::finished();
    }
};

/// For the next level of a unit's card.
class TutorialGiveUnitUpgradeResourcesModifier final : public TutorialDataModifier {
    DESCRIBED(TutorialGiveUnitUpgradeResourcesModifier, TutorialDataModifier)
    FIELD(UnitSettingId, m_UnitId);
    FIELD(bool, m_AlsoGivePuzzlePieces) = false;

    eng::Task<> Process(const IContextProvider& scenes) const override
    {
        const UnitInventoryItem* card = InScene<ICardService>(scenes).GetCard(m_UnitId);
        const bool canRise = card && !m_UnitId->ReachedMaxLevel(card->GetLevel());
        const UpgradePriceData* price = canRise ? m_UnitId->GetPriceData(card->GetLevel()) : nullptr;
        if (!card) {
            eng::logError("a tutorial pays for a card that the player doesn't have: " + m_UnitId.ToString());
        } else if (price) {
            ItemList cost = price->TotalCost;
            if (m_AlsoGivePuzzlePieces)
                cost.emplace_back(ItemSettingsID(m_UnitId.GetGuid()), price->PuzzleRequired);
            MakeAffordable(cost, scenes);
        }
        return eng::finished();
    }
};

/// To the strongest one that the player has.
class LeadToBetterWeapon final : public TutorialDataModifier {
    DESCRIBED(LeadToBetterWeapon, TutorialDataModifier)
    FIELD(QuestNavigationSettingId, m_Way);

    eng::Task<> Process(const IContextProvider& scenes) const override
    {
        const UnitSettingId weapon = InScene<ICardService>(scenes).GetBetterWeapon();
        InScene<IQuestNavigationService>(scenes).Navigate(m_Way, weapon.GetGuid());
        return eng::finished();
    }
};

/// Without showing them.
class TutorialAddInventoryItemModifier final : public TutorialDataModifier {
    DESCRIBED(TutorialAddInventoryItemModifier, TutorialDataModifier)
    FIELD(ItemList, m_Items);
    FIELD(bool, m_SkipIfAlreadyOwned) = false; // a tutorial that goes on does it once more

    eng::Task<> Process(const IContextProvider& scenes) const override
    {
        auto& inventory = InScene<IInventoryController>(scenes);
        ItemList given = m_Items;
        if (m_SkipIfAlreadyOwned)
            std::erase_if(given, [&](const auto& item) { return inventory.GetItemsCountByID(item.Sid) > 0; });
        if (!given.empty())
            inventory.ClaimReward(given);
        return eng::finished();
    }
};

/// Opens a chest of a stage, won or not, unless it was opened before.
class TutorialClaimStageChestRewardModifier final : public TutorialDataModifier {
    DESCRIBED(TutorialClaimStageChestRewardModifier, TutorialDataModifier)
    FIELD(StageSettingId, m_Stage);
    FIELD(StageClearRewardType, m_RewardType) = StageClearRewardType::First;

    eng::Task<> Process(const IContextProvider& scenes) const override
    {
        InScene<StageRewards>(scenes).CollectStageReward(m_Stage, m_RewardType);
        return eng::finished();
    }
};

/// Fills the stores of the castle's income.
class TutorialFinishCastleIdleRewardModifier final : public TutorialDataModifier {
    DESCRIBED(TutorialFinishCastleIdleRewardModifier, TutorialDataModifier)

    eng::Task<> Process(const IContextProvider& scenes) const override
    {
        InScene<CastleSkinService>(scenes).Income().FinishIdleReward();
        return eng::finished();
    }
};

/// Lets the game stand until another one lets it go on, or the tutorial ends.
class GamePauseModifier final : public TutorialDataModifier {
    DESCRIBED(GamePauseModifier, TutorialDataModifier)
    FIELD(bool, m_PauseGame) = false;

    eng::Task<> Process(const IContextProvider& scenes) const override
    {
        InScene<TutorialService>(scenes).Pause
            = m_PauseGame ? InScene<GameService>(scenes).PauseGame() : eng::Subscription();
        return eng::finished();
    }
};

/// Whether a phone that is put away shows the pause page: in the middle of a lesson it would end that. Each
/// battle begins with a yes.
class AllowAppPauseModificator final : public TutorialDataModifier {
    DESCRIBED(AllowAppPauseModificator, TutorialDataModifier)
    FIELD(bool, m_AllowAppPause) = false;

    eng::Task<> Process(const IContextProvider& scenes) const override
    {
        // None outside of battles.
        if (auto* run = scenes.GetCurrentSceneContext()->Services().Get<GameplayService>())
            run->AllowAppPause(m_AllowAppPause);
        return eng::finished();
    }
};

/// Lets the player aim, where the settings of weapons ask for it.
class WeaponControlModifier final : public TutorialDataModifier {
    DESCRIBED(WeaponControlModifier, TutorialDataModifier)
    FIELD(bool, m_EnableControll) = false;

    eng::Task<> Process(const IContextProvider& scenes) const override
    {
        scenes.GetCurrentSceneContext()->UserData().Require<CommonData>()->SetCannonControlEnabled(
            m_EnableControll);
        return eng::finished();
    }
};

class TutorialMemoryCleanUp final : public TutorialDataModifier {
    DESCRIBED(TutorialMemoryCleanUp, TutorialDataModifier)

    eng::Task<> Process(const IContextProvider& scenes) const override
    {
        eng::detach(InScene<IPerformanceService>(scenes).CleanUpMemory(PerformanceDetails::Low));
        return eng::finished();
    }
};

// --- what analytics hear

/// How far new players come.
class TutorialAnalyticsModifierSimple final : public TutorialDataModifier {
    DESCRIBED(TutorialAnalyticsModifierSimple, TutorialDataModifier)
    FIELD(int, m_TutorialNumber) = 0;
    FIELD(std::string, m_TutorialName);

    eng::Task<> Process(const IContextProvider& scenes) const override
    {
        InScene<IAnalyticGameService>(scenes).TutorialStep(m_TutorialNumber, m_TutorialName);
        return eng::finished();
    }
};

class TutorialAnalyticsModifier final : public TutorialDataModifier {
    DESCRIBED(TutorialAnalyticsModifier, TutorialDataModifier)
    FIELD(std::string, m_EventName) = "Tutorial";
    FIELD(bool, m_WithParam) = false;
    FIELD(std::string, m_ParamName) = "TutorialID";
    FIELD(std::string, m_Param);

    eng::Task<> Process(const IContextProvider& scenes) const override
    {
        AnalyticEvent event{m_EventName};
        if (m_WithParam)
            event.Parameters.emplace_back(m_ParamName, m_Param);
        InScene<IAnalyticService>(scenes).LogEvent(AnalyticModuleType::Game, event);
        return eng::finished();
    }
};

} // namespace Corvane
