#include "castle/campaign/CampaignMessages.h"
#include "core/Lifecycle.h"
#include "engine/app/App.h"
#include "events/EventMessages.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "inventory/ItemSettingsCollection.h"
#include "quests/Deeds.h"
#include "quests/IStatisticService.h"
#include "quests/StatisticsData.h"

#include <map>

namespace Corvane {
namespace {

class StatisticsService final : public IStatisticService,
                                public IStarteableWithContext,
                                public ISlowUpdate,
                                public UsesContext {
public:
    void OnStart(IContext&) override
    {
        Messages::Subscribe(DEED_DONE, {this, &StatisticsService::OnDeed});
        Messages::Subscribe(CampaignMessages::STAGE_CHEST_OPENED, {this, &StatisticsService::OnChestOpened});
        Messages::Subscribe(EventMessages::EVENT_COMPLETED, {this, &StatisticsService::OnEventCompleted});
    }

    float GetData(StatisticsCategory category) const override
    {
        return UserData<StatisticsData>().GetData(category);
    }

    void OnSlowUpdate(float time) override
    {
        constexpr float Portion = 10; // seconds: shorter ones would make the saved game dirty all the time
        if (eng::App::current().isPaused())
            return;
        m_AccumulatedPlayTime += time;
        if (m_AccumulatedPlayTime >= Portion)
            UserData<StatisticsData>().AddPlayTime(std::exchange(m_AccumulatedPlayTime, 0));
    }

private:
    void OnDeed(const Deed& deed)
    {
        auto& statisticsData = UserData<StatisticsData>();
        using enum StatisticsCategory;
        static const std::map<DeedKind, StatisticsCategory> counters{{DeedKind::BattleWon, BATTLE_WIN},
            {DeedKind::EnemyDefeated, ENEMY_KILLED}, {DeedKind::QuestDone, QUESTS_FINISHED}};
        if (const auto counter = counters.find(deed.Kind); counter != counters.end())
            statisticsData.AddData(counter->second, deed.Count);
        if (deed.Kind == DeedKind::ItemEarned
            && deed.Subject == Settings<ItemSettingsCollection>().CoinID.GetGuid())
            statisticsData.AddData(COINS_EARNED, deed.Count);
        if (deed.Kind == DeedKind::ItemEarned
            && deed.Subject == Settings<ItemSettingsCollection>().ExperienceID.GetGuid())
            statisticsData.AddData(EXPERIENCES, deed.Count);
    }
    void OnChestOpened(StageClearRewardType type)
    {
        static const std::map<StageClearRewardType, StatisticsCategory> counters{
            {StageClearRewardType::First, StatisticsCategory::BASIC_CHEST},
            {StageClearRewardType::Second, StatisticsCategory::SILVER_CHEST},
            {StageClearRewardType::Third, StatisticsCategory::GOLDEN_CHEST}};
        if (const auto counter = counters.find(type); counter != counters.end())
            UserData<StatisticsData>().AddData(counter->second, 1);
    }

    void OnEventCompleted() { UserData<StatisticsData>().AddData(StatisticsCategory::EVENTS_FINISHED, 1); }

    float m_AccumulatedPlayTime = 0; // seconds that aren't counted yet
};

const RegisterService<StatisticsService> Registered;

} // namespace
} // namespace Corvane
