#include "battle/BattleMessages.h"
#include "castle/campaign/CampaignMessages.h"
#include "core/Lifecycle.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "quests/StatisticsData.h"
#include "quests/system/QuestMessages.h"

namespace Corvane {
namespace {

/// Counts what the player does. Events will tell it, too, once there are any.
class StatisticsService final : public IInitializeWithContext,
                                public IStarteableWithContext,
                                public ISlowUpdate {
public:
    void Initialize(IContext& context) override
    {
        m_InventoryController = context.Services().Require<IInventoryController>();
    }

    void OnStart(IContext& context) override
    {
        m_StatisticsData = context.UserData().Require<StatisticsData>();
        m_Items = context.Settings().Require<ItemSettingsCollection>();
        m_InventoryController->RegisterAnyItemChange({this, &StatisticsService::OnItemChanged});
        Messages::Subscribe(BattleMessages::BATTLE_WON, {this, &StatisticsService::OnBattleWon});
        Messages::Subscribe(BattleMessages::ENEMY_KILLED, {this, &StatisticsService::OnEnemyKilled});
        Messages::Subscribe(CampaignMessages::STAGE_CHEST_OPENED, {this, &StatisticsService::OnChestOpened});
        Messages::Subscribe(QuestMessages::QUEST_FINISHED, {this, &StatisticsService::OnQuestFinished});
    }

    void OnFinish(IContext&) override
    {
        m_InventoryController->UnRegisterAnyItemChange({this, &StatisticsService::OnItemChanged});
        Messages::Unsubscribe(BattleMessages::BATTLE_WON, {this, &StatisticsService::OnBattleWon});
        Messages::Unsubscribe(BattleMessages::ENEMY_KILLED, {this, &StatisticsService::OnEnemyKilled});
        Messages::Unsubscribe(
            CampaignMessages::STAGE_CHEST_OPENED, {this, &StatisticsService::OnChestOpened});
        Messages::Unsubscribe(QuestMessages::QUEST_FINISHED, {this, &StatisticsService::OnQuestFinished});
    }

    void OnSlowUpdate(float time) override
    {
        constexpr float Portion = 10; // seconds: shorter ones would make the saved game dirty all the time
        m_AccumulatedPlayTime += time;
        if (m_AccumulatedPlayTime >= Portion)
            m_StatisticsData->AddPlayTime(std::exchange(m_AccumulatedPlayTime, 0));
    }

private:
    void OnBattleWon() { m_StatisticsData->AddData(StatisticsCategory::BATTLE_WIN, 1); }
    void OnQuestFinished(const QuestSettingsId&)
    {
        m_StatisticsData->AddData(StatisticsCategory::QUESTS_FINISHED, 1);
    }
    void OnEnemyKilled(const EnemySettingId&, int, bool)
    {
        m_StatisticsData->AddData(StatisticsCategory::ENEMY_KILLED, 1);
    }
    void OnChestOpened(StageClearRewardType type)
    {
        if (type == StageClearRewardType::First)
            m_StatisticsData->AddData(StatisticsCategory::BASIC_CHEST, 1);
        if (type == StageClearRewardType::Second)
            m_StatisticsData->AddData(StatisticsCategory::SILVER_CHEST, 1);
        if (type == StageClearRewardType::Third)
            m_StatisticsData->AddData(StatisticsCategory::GOLDEN_CHEST, 1);
    }
    void OnItemChanged(const ItemPointer& item, ItemChangeStatus status, int countDiff)
    {
        if (status != ItemChangeStatus::IncreasedCount && status != ItemChangeStatus::NewItem)
            return;
        if (item->GetSettingsID() == m_Items->CoinID)
            m_StatisticsData->AddData(StatisticsCategory::COINS_EARNED, countDiff);
        if (item->GetSettingsID() == m_Items->ExperienceID)
            m_StatisticsData->AddData(StatisticsCategory::EXPERIENCES, countDiff);
    }

    IInventoryController* m_InventoryController = nullptr;
    const ItemSettingsCollection* m_Items = nullptr;
    StatisticsData* m_StatisticsData = nullptr;
    float m_AccumulatedPlayTime = 0; // seconds that aren't counted yet
};

const RegisterService<StatisticsService> Registered;

} // namespace
} // namespace Corvane
