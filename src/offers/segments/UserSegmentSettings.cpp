#include "offers/segments/UserSegmentSettings.h"

#include "castle/campaign/CastleService.h"
#include "offers/IVipSystemService.h"
#include "quests/IUserLevelService.h"
#include "shop/PurchasesRecordData.h"
#include "userdata/time/ITimeService.h"
#include "userdata/time/TimeProviderData.h"

namespace Corvane {

namespace {

PurchaseStatistics GetPurchases(IContext& context)
{
    return context.UserData<PurchasesRecordData>().GetStatistics(context.Service<ITimeService>().Now());
}

} // namespace

int UserSegmentSettings::GetTier(int tier, float progress, IContext& context) const
{
    const auto count = static_cast<int>(GetChildCount());
    const auto goal = [this](int index) { return (*this)[static_cast<size_t>(index)].GoalForTierUp; };
    const auto isMovable
        = [&] { return IsTrue((*this)[static_cast<size_t>(tier)].TierUpCondition.get(), context); };
    if (tier >= count || !isMovable())
        return tier;
    while (tier > 0 && goal(tier - 1) > progress)
        --tier;
    while (tier + 1 < count && goal(tier + 1) >= 0 && progress >= goal(tier) && isMovable())
        ++tier;
    return tier;
}

bool SuperUserSegmentSettings::IsConditionMet(IContext& context) const
{
    return IsTrue(m_Condition.get(), context);
}

// --- what can be measured; purchases are those of the last 45 days, in US dollars

#define MEASURED_SEGMENT(Name, Value)                                                                        \
    class Name final : public UserSegmentSettings {                                                          \
        DESCRIBED(Name, UserSegmentSettings)                                                                 \
        float Measure(IContext& context) const override                                                      \
        {                                                                                                    \
            return static_cast<float>(Value);                                                                \
        }                                                                                                    \
    };

MEASURED_SEGMENT(UserSegmentHighestIAPCostSettings, GetPurchases(context).Highest)
MEASURED_SEGMENT(UserSegmentIAPFrequencySettings, GetPurchases(context).Count)
MEASURED_SEGMENT(UserSegmentIAPSumSettings, GetPurchases(context).Total)
MEASURED_SEGMENT(UserSegmentMedianIAPCostSettings, GetPurchases(context).Median)
MEASURED_SEGMENT(UserSegmentPlayerLevelSettings, context.Service<IUserLevelService>().GetLevel())
MEASURED_SEGMENT(UserSegmentStagesCompletedSettings,
    context.Service<CastleService>().GetMainCastleStageLevel(
        context.Service<CastleService>().GetLastClearedMainCastleStageId()))
MEASURED_SEGMENT(
    UserSegmentTimeSpendInGameSettings, context.UserData<TimeProviderData>().GetInGameTime().totalSeconds())
MEASURED_SEGMENT(UserSegmentVIPUserSettings, context.Service<IVipSystemService>().HasAnyPass())

#undef MEASURED_SEGMENT

} // namespace Corvane
