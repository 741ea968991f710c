#include "designer/Collector.h"

#include "castle/buildings/ResourcesSystemService.h"
#include "castle/buildings/ResourcesVendorSetting.h"
#include "castle/wall/CastleSkinService.h"
#include "offers/passes/BattlePassService.h"
#include "offers/passes/BattlePassSetting.h"
#include "offers/passes/DailyRewardPassService.h"
#include "offers/passes/DailyRewardPassSetting.h"
#include "quests/awards/AwardService.h"
#include "quests/bestiary/IBestiaryService.h"

namespace Corvane {

namespace {

void CollectAwards(IContext& context)
{
    for (AwardService* family : {static_cast<AwardService*>(&context.Service<AchievementService>()),
             static_cast<AwardService*>(&context.Service<MedalService>())})
        for (const Award* award : family->GetAwards())
            while (family->ClaimReward(award->Setting)) { }
    auto& bestiary = context.Service<IBestiaryService>();
    for (int i = 0; i < bestiary.GetDiscoveredEnemyCount(); ++i)
        while (bestiary.ClaimReward(bestiary.GetDiscoveredByIndex(i))) { }
}

void CollectPasses(IContext& context)
{
    auto& seasons = context.Service<BattlePassService>();
    for (const auto& id : context.Settings<BattlePassVendorSettingCollection>().GetAllSettingIds())
        if (seasons.HasRewardsToClaim(id))
            seasons.ClaimAllRewards(id);
    auto& days = context.Service<DailyRewardPassService>();
    for (size_t day = 0; days.IsActive() && day < context.Settings<DailyRewardPassSetting>().m_Tiers.size();
        ++day)
        if (days.GetTierState(day) == DailyRewardPassTierState::SignIn)
            days.TakeTier(day);
}

void CollectFromCastle(IContext& context)
{
    auto& buildings = context.Service<ResourcesSystemService>();
    for (const auto& id : context.Settings<ResourcesVendorSettingCollection>().GetAllSettingIds()) {
        if (buildings.CanBuild(id))
            buildings.BuildVendor(id);
        if (buildings.CanUpgrade(id))
            buildings.UpgradeVendor(id);
        buildings.ClaimResources(id);
    }
    if (CastleIncome& income = context.Service<CastleSkinService>().Income(); !income.HasNothingToClaim())
        income.ClaimResources();
}

} // namespace

void CollectAll(IContext& context)
{
    CollectAwards(context);
    CollectPasses(context);
    CollectFromCastle(context);
}

} // namespace Corvane
