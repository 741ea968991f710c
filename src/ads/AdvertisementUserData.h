#pragma once

#include "core/Count.h"
#include "engine/base/Maths.h"
#include "engine/data/DateTime.h"
#include "userdata/DataModule.h"

namespace Corvane {

ENUMERATION(AdsImpressionType, None, Interstitial, RewardedVideo, Banner, OfferWall)

/// Amounts of the offer wall's currency. Saved games hold them as a vector.
struct OfferWallAmounts {
    DESCRIBED(OfferWallAmounts)
    FIELD(Count, Requested, eng::storedAs("y")) = 0; // the provider hasn't told yet whether it's taken
    FIELD(Count, Earned, eng::storedAs("z")) = 0;
    FIELD(Count, Given, eng::storedAs("w")) = 0; // as items
};

/// What others have shown the player, and how long they may not. All times are UTC.
class AdvertisementUserData final : public DataModule {
    DESCRIBED(AdvertisementUserData, DataModule)
    FIELD(eng::DateTime, m_NoAdsEnd, eng::storedAs("m_NAT"));
    FIELD(eng::Int4, m_Impressions, eng::storedAs("I")) { 0 }; // of each type, in their order
    FIELD(eng::DateTime, m_LastInterstitial, eng::storedAs("LS_Int"));
    FIELD(eng::DateTime, m_LastRewardedVideo, eng::storedAs("LS_RV"));
    FIELD(eng::DateTime, m_LastBanner, eng::storedAs("LS_Ban"));
    FIELD(eng::DateTime, m_LastOfferWall, eng::storedAs("LS_OW"));
    FIELD(OfferWallAmounts, m_OfferWall, eng::storedAs("OWD"));

public:
    SavedSlot Slot() const override { return {"Ads", 1}; }
    void afterReading() { m_Impressions = glm::clamp(m_Impressions, 0, Count::Limit); }

    void AddImpression(AdsImpressionType type, eng::DateTime now, eng::DateTime today)
    {
        if (type == AdsImpressionType::None)
            return;
        ++*CountOf(type);
        *TimeOf(type) = now;
        if (std::exchange(m_Today, today) != today)
            m_TodayCounts = {};
        ++m_TodayCounts[static_cast<size_t>(type)];
    }
    int GetImpression(AdsImpressionType type) const
    {
        return type == AdsImpressionType::None ? 0 : *const_cast<AdvertisementUserData*>(this)->CountOf(type);
    }
    int GetTodayImpression(AdsImpressionType type, eng::DateTime today) const
    {
        return m_Today == today ? m_TodayCounts[static_cast<size_t>(type)] : 0;
    }
    eng::DateTime GetImpressionTimeUTC(AdsImpressionType type) const // the smallest: never
    {
        return type == AdsImpressionType::None ? eng::DateTime::min()
                                               : *const_cast<AdvertisementUserData*>(this)->TimeOf(type);
    }
    void SetImpressionTime(AdsImpressionType type, eng::DateTime time)
    {
        *TimeOf(type) = time;
        MarkAsDirty();
    }

    eng::DateTime GetEndTimeNoAdsUTC() const { return m_NoAdsEnd; }
    void SetTimeToNoAds(eng::DateTime end)
    {
        m_NoAdsEnd = end;
        MarkAsDirty();
    }

    // --- what players earn with offers: it's taken from the provider, then given as items
    int GetOfferWallRequested() const { return m_OfferWall.Requested; }
    void RequestOfferWallReward(int amount) { m_OfferWall.Requested = amount; }
    void SettleOfferWallRequest(bool wasTaken)
    {
        const int requested = std::exchange(m_OfferWall.Requested, 0);
        if (wasTaken)
            m_OfferWall.Earned += requested;
    }
    int GetOfferWallOwed() const { return m_OfferWall.Earned - m_OfferWall.Given; }
    void AddOfferWallUserRewarded(int amount) { m_OfferWall.Given += amount; }

private:
    int* CountOf(AdsImpressionType type)
    {
        int* const counts[] = {&m_Impressions.x, &m_Impressions.y, &m_Impressions.z, &m_Impressions.w};
        return counts[static_cast<size_t>(type) - 1];
    }
    eng::DateTime* TimeOf(AdsImpressionType type)
    {
        eng::DateTime* const times[]
            = {&m_LastInterstitial, &m_LastRewardedVideo, &m_LastBanner, &m_LastOfferWall};
        return times[static_cast<size_t>(type) - 1];
    }

    eng::DateTime m_Today; // the player's day; it and its counts aren't saved
    std::array<int, 5> m_TodayCounts{}; // by type
};

} // namespace Corvane
