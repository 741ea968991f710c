#include "battle/run/BetweenRuns.h"
#include "device/IDebugService.h"
#include "engine/base/Log.h"
#include "framework/RegisterService.h"
#include "offers/segments/IUserSegmentation.h"
#include "platform/IAnalyticService.h"

#include <algorithm>

namespace Corvane {
namespace {

/// Measures the player once a second while nothing is fought, so that no segment needs to know who changes
/// what it measures. Tiers aren't saved: each start finds them anew.
class UserSegmentationService final : public IUserSegmentation, public BetweenRuns {
public:
    void OnStart(IContext&) override
    {
        m_Tiers.clear();
        if (Settings<UserSegmentCollection>().IsEnabled)
            for (const auto& id : Settings<UserSegmentCollection>().GetAllSettingIds())
                if (id->IsEnabled && id->GetChildCount() > 0)
                    m_Tiers.emplace_back(id.GetSettings(), 0);
        m_IsStarted = true;
        if (auto* debug = Services().Get<IDebugService>())
            debug->AddCommand({"segments", "tells in which segments the player is",
                [this](const std::string&) { LogSegments(); }});
    }

    std::vector<UserSegmentTierSettingId> CurrentTiers() const override
    {
        std::vector<UserSegmentTierSettingId> tiers;
        for (const auto& [segment, tier] : m_Tiers)
            tiers.emplace_back((*segment)[static_cast<size_t>(tier)]);
        return tiers;
    }
    bool IsInAllActiveSegments(const std::vector<UserSegmentTierSettingId>& tiers) const override
    {
        const std::vector<UserSegmentTierSettingId> active = CurrentTiers();
        return std::ranges::all_of(
            tiers, [&](const auto& tier) { return std::ranges::find(active, tier) != active.end(); });
    }

    bool IsInAllSuperUserSegments(const std::vector<SuperUserSegmentSettingId>& segments) const override
    {
        return std::ranges::all_of(segments, [this](const SuperUserSegmentSettingId& segment) {
            return segment.IsValid() && IsIn(*segment.GetSettings());
        });
    }
    std::string GetUserSuperSegment() const override
    {
        const auto& all = Settings<SuperUserSegmentCollection>();
        for (size_t i = 0; i < all.GetChildCount(); ++i)
            if (IsIn(all[i]))
                return all[i].GetName();
        return "U_?";
    }

private:
    void BeginBetweenRuns() override { Measure(); }
    void UpdateBetweenRuns() override
    {
        Measure();
        if (!std::exchange(m_WasTold, true))
            TellAnalytics();
    }
    void Measure()
    {
        for (auto& [segment, tier] : m_Tiers)
            tier = segment->GetTier(tier, segment->Measure(Context()), Context());
    }
    bool IsIn(const SuperUserSegmentSettings& segment) const
    {
        return m_IsStarted && Settings<SuperUserSegmentCollection>().IsEnabled
            && segment.IsConditionMet(Context());
    }
    void LogSegments() const
    {
        for (const auto& [segment, tier] : m_Tiers)
            eng::logInfo(segment->GetName() + ": " + (*segment)[static_cast<size_t>(tier)].GetName());
        const auto& groups = Settings<SuperUserSegmentCollection>();
        for (size_t i = 0; i < groups.GetChildCount(); ++i)
            if (IsIn(groups[i]))
                eng::logInfo(groups[i].GetName());
    }
    void TellAnalytics() const
    {
        AnalyticEvent event{"user_segments"};
        for (const auto& [segment, tier] : m_Tiers)
            event.Parameters.emplace_back(segment->AnalyticsName, std::to_string(tier));
        Service<IAnalyticService>().LogEvent(AnalyticModuleType::Game, event);
    }

    std::vector<std::pair<const UserSegmentSettings*, int>> m_Tiers;
    bool m_IsStarted = false, m_WasTold = false;
};

const RegisterService<UserSegmentationService> Registered;

} // namespace

class ConditionIsInUserSegment final : public Condition {
    DESCRIBED(ConditionIsInUserSegment, Condition)
    FIELD(std::vector<UserSegmentTierSettingId>, m_SegmentTierSettingIds); // in all of them

    bool Holds(const IContext& context) const override
    {
        return context.Service<IUserSegmentation>().IsInAllActiveSegments(m_SegmentTierSettingIds);
    }
};

class ConditionIsInSuperUserSegment final : public Condition {
    DESCRIBED(ConditionIsInSuperUserSegment, Condition)
    FIELD(std::vector<SuperUserSegmentSettingId>, m_SuperUserSegmentSettingId);

    bool Holds(const IContext& context) const override
    {
        return context.Service<IUserSegmentation>().IsInAllSuperUserSegments(m_SuperUserSegmentSettingId);
    }
};

} // namespace Corvane
