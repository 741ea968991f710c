#pragma once

#include "engine/base/Maths.h"
#include "engine/data/DateTime.h"
#include "userdata/DataModule.h"

namespace Corvane {

ENUMERATION(AdsImpressionType, None, Interstitial, RewardedVideo, Banner, OfferWall)

/// What others have shown the player, and how long they may not. All times are UTC.
class AdvertisementUserData final : public DataModule {
    DESCRIBED(AdvertisementUserData, DataModule)
    FIELD(eng::DateTime, m_NAT); // when the time without ads ends
    FIELD(eng::Int4, I) { 0 }; // how many of each type, in their order
    FIELD(eng::DateTime, LS_Int); // when the last one of each was shown
    FIELD(eng::DateTime, LS_RV);
    FIELD(eng::DateTime, LS_Ban);
    FIELD(eng::DateTime, LS_OW);
    FIELD(eng::Int4, OWD) { 0 }; // of the offer wall's currency: unused, requested there, earned, given here

public:
    SavedSlot Slot() const override { return {"Ads", 1}; }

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

    eng::DateTime GetEndTimeNoAdsUTC() const { return m_NAT; }
    void SetTimeToNoAds(eng::DateTime end)
    {
        m_NAT = end;
        MarkAsDirty();
    }

    // --- what players earn with offers: it's taken from the provider, then given as items
    int GetOfferWallRequested() const { return OWD.y; } // the provider hasn't told yet whether it's taken
    void RequestOfferWallReward(int amount) { OWD.y = amount; }
    void SettleOfferWallRequest(bool wasTaken)
    {
        const int requested = std::exchange(OWD.y, 0);
        if (wasTaken)
            OWD.z += requested;
    }
    int GetOfferWallOwed() const { return OWD.z - OWD.w; }
    void AddOfferWallUserRewarded(int amount) { OWD.w += amount; }

private:
    int* CountOf(AdsImpressionType type)
    {
        int* const counts[] = {&I.x, &I.y, &I.z, &I.w};
        return counts[static_cast<size_t>(type) - 1];
    }
    eng::DateTime* TimeOf(AdsImpressionType type)
    {
        eng::DateTime* const times[] = {&LS_Int, &LS_RV, &LS_Ban, &LS_OW};
        return times[static_cast<size_t>(type) - 1];
    }

    eng::DateTime m_Today; // the player's day; it and its counts aren't saved
    std::array<int, 5> m_TodayCounts{}; // by type
};

} // namespace Corvane
