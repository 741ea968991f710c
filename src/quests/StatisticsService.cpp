#include "castle/campaign/CampaignMessages.h"
#include "core/Lifecycle.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "inventory/ItemSettingsCollection.h"
#include "quests/Deeds.h"
#include "quests/IStatisticService.h"
#include "quests/StatisticsData.h"

#include <map>

namespace Corvane {
namespace {

class StatisticsService final : public IStatisticService, public IStarteableWithContext, public ISlowUpdate {
public:
    void OnStart(IContext& context) override
    {
        m_StatisticsData = context.UserData().Require<StatisticsData>();
        m_Items = context.Settings().Require<ItemSettingsCollection>();
        Messages::Subscribe(DEED_DONE, {this, &StatisticsService::OnDeed});
        Messages::Subscribe(CampaignMessages::STAGE_CHEST_OPENED, {this, &StatisticsService::OnChestOpened});
    }
    void OnFinish(IContext&) override
    {
        Messages::Unsubscribe(DEED_DONE, {this, &StatisticsService::OnDeed});
        Messages::Unsubscribe(
            CampaignMessages::STAGE_CHEST_OPENED, {this, &StatisticsService::OnChestOpened});
    }

    float GetData(StatisticsCategory category) const override { return m_StatisticsData->GetData(category); }

    void OnSlowUpdate(float time) override
    {
        constexpr float Portion = 10; // seconds: shorter ones would make the saved game dirty all the time
        m_AccumulatedPlayTime += time;
        if (m_AccumulatedPlayTime >= Portion)
            m_StatisticsData->AddPlayTime(std::exchange(m_AccumulatedPlayTime, 0));
    }

private:
    void OnDeed(const Deed& deed)
    {
        using enum StatisticsCategory;
        static const std::map<DeedKind, StatisticsCategory> counters{{DeedKind::BattleWon, BATTLE_WIN},
            {DeedKind::EnemyDefeated, ENEMY_KILLED}, {DeedKind::QuestDone, QUESTS_FINISHED}};
        if (const auto counter = counters.find(deed.Kind); counter != counters.end())
            m_StatisticsData->AddData(counter->second, deed.Count);
        if (deed.Kind == DeedKind::ItemEarned && deed.Subject == m_Items->CoinID.GetGuid())
            m_StatisticsData->AddData(COINS_EARNED, deed.Count);
        if (deed.Kind == DeedKind::ItemEarned && deed.Subject == m_Items->ExperienceID.GetGuid())
            m_StatisticsData->AddData(EXPERIENCES, deed.Count);
    }
    void OnChestOpened(StageClearRewardType type)
    {
        static const std::map<StageClearRewardType, StatisticsCategory> counters{
            {StageClearRewardType::First, StatisticsCategory::BASIC_CHEST},
            {StageClearRewardType::Second, StatisticsCategory::SILVER_CHEST},
            {StageClearRewardType::Third, StatisticsCategory::GOLDEN_CHEST}};
        if (const auto counter = counters.find(type); counter != counters.end())
            m_StatisticsData->AddData(counter->second, 1);
    }

    const ItemSettingsCollection* m_Items = nullptr;
    StatisticsData* m_StatisticsData = nullptr;
    float m_AccumulatedPlayTime = 0; // seconds that aren't counted yet
};

const RegisterService<StatisticsService> Registered;

} // namespace
} // namespace Corvane
