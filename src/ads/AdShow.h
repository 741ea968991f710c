#pragma once

#include "ads/IAdsProvider.h"
#include "engine/tasks/Stopwatch.h"
#include "platform/IAnalyticService.h"

namespace Corvane {

/// One ad that covers the game, from the moment that it's asked for. It comes to an end whatever the provider
/// tells, or keeps to itself.
class AdShow {
public:
    AdShow(int number, AdsImpressionType type, std::string placement, bool leavesGame);

    int Number() const { return m_Number; }
    void Take(AdsStep step, const AdInfo& ad);
    void SetForeground(bool isInForeground);

    bool IsOver(); // ask each frame
    bool IsDisplayed() const { return m_DisplayedAt >= 0; }
    bool IsHidden() const { return m_HiddenAt >= 0; } // some providers tell nothing before
    bool IsEarned() const { return m_IsRewarded || (!PaysReward() && m_HiddenAt >= 0); }
    bool HasFailed() const { return m_HasFailed; }
    bool HasHung() const { return m_HasHung; } // the provider never told its end
    const AdInfo& Ad() const { return m_Ad; }

    AnalyticEvent Describe(std::string name) const;
    AnalyticEvent DescribeEnd() const;

private:
    bool PaysReward() const { return m_Type != AdsImpressionType::Interstitial; }

    const int m_Number;
    const AdsImpressionType m_Type;
    const std::string m_Placement, m_ShowId;
    const bool m_LeavesGame;
    AdInfo m_Ad;
    const double m_Start; // real time, as the others; below 0: not yet
    double m_DisplayedAt = -1, m_HiddenAt = -1;
    std::optional<eng::Stopwatch> m_Here; // how long the player has looked at the game; none: he doesn't
    bool m_IsRewarded = false, m_HasFailed = false, m_HasLeft = false, m_HasHung = false;
};

} // namespace Corvane
