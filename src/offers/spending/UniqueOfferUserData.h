#pragma once

#include "core/Deadline.h"
#include "inventory/ClaimedSteps.h"
#include "inventory/InventoryItemCreateData.h"
#include "userdata/DataModule.h"
#include "userdata/KnownRecords.h"

namespace Corvane {

using UniqueOffersTypeSettingId = SettingsID<class UniqueOffersTypeSetting>;

// Saved games hold these as vectors.

struct SpendingRound {
    DESCRIBED(SpendingRound)
    FIELD(int, Group, eng::storedAs("x")) = 0; // each round has the next one
    FIELD(int, RoundsBefore, eng::storedAs("y")) = 0;
    FIELD(int, Segment, eng::storedAs("z")) = -1; // -1: not chosen yet
};

struct PurchaseDays {
    DESCRIBED(PurchaseDays)
    FIELD(int, Day, eng::storedAs("x")) = 0;
    FIELD(int, LastWithPurchase, eng::storedAs("y")) = -1;
    FIELD(int, HadPurchaseBefore, eng::storedAs("z")) = 0; // 1: in the round before
};

struct RushTickets {
    DESCRIBED(RushTickets)
    FIELD(int, Count, eng::storedAs("x")) = 0;
};

struct PurchaseMark {
    DESCRIBED(PurchaseMark)
    FIELD(int, WasMade, eng::storedAs("x")) = 0;
};

/// How far the player is with one spending reward. Times are local ones.
struct UniqueOfferData {
    DESCRIBED(UniqueOfferData)
    FIELD(ItemList, m_UnclaimedRewards); // of rounds that are over
    FIELD(Corvane::UniqueOffersTypeSettingId, UniqueOffersTypeSettingId);
    FIELD(eng::DateTime, m_StartTime);
    FIELD(eng::DateTime, m_EndTime);
    FIELD(eng::DateTime, m_LastSeenTime);
    FIELD(SpendingRound, m_Round, eng::storedAs("m_GlobalData"));
    FIELD(ClaimedSteps<StepBits>, m_Claimed, eng::storedAs("m_RewardData"));
    FIELD(bool, m_IsCompleted) = false; // it was offered once, and never comes again
};

struct DailyIAPRewardData : UniqueOfferData {
    DESCRIBED(DailyIAPRewardData, UniqueOfferData)
    FIELD(PurchaseDays, m_Days, eng::storedAs("m_Data"));
    FIELD(eng::DateTime, m_GracePeriodStartTimer);
    FIELD(Deadline, m_GracePeriodEndTime);
    FIELD(Deadline, m_NextRewardTime); // when the next day begins; the smallest: it has
};

struct RushOfferData : UniqueOfferData {
    DESCRIBED(RushOfferData, UniqueOfferData)
    FIELD(RushTickets, m_Tickets, eng::storedAs("m_Data"));
};

struct PurchaseRewardData : UniqueOfferData {
    DESCRIBED(PurchaseRewardData, UniqueOfferData)
    FIELD(PurchaseMark, m_Purchase, eng::storedAs("m_Data"));
};

struct RetentionOfferData : UniqueOfferData {
    DESCRIBED(RetentionOfferData, UniqueOfferData)
    FIELD(bool, m_IsStarted) = false; // the main product was bought
    FIELD(Deadline, m_NextStepUnlockTime); // the smallest: there is nothing to wait for
};

class UniqueOfferUserData final : public DataModule {
    DESCRIBED(UniqueOfferUserData, DataModule)
public:
    // One record for each spending reward at most. Their order is that of the lists.
    FIELD(std::vector<DailyIAPRewardData>, m_SavedIAPData);
    FIELD(std::vector<RushOfferData>, m_SavedRushData);
    FIELD(std::vector<PurchaseRewardData>, m_SavedPurchaseRewardData);
    FIELD(std::vector<RetentionOfferData>, m_SavedRetentionData);
    FIELD(eng::DateTime, m_LastSeenTimeGlobal);
    FIELD(ItemList, m_OwedRewards); // of those that are gone: only a newer version of the game can pay them

    SavedSlot Slot() const override { return {"UniqueOfferUserData", 1}; }

    template <class Visitor> void ForEachList(const Visitor& visit)
    {
        visit(m_SavedIAPData), visit(m_SavedRushData);
        visit(m_SavedPurchaseRewardData), visit(m_SavedRetentionData);
    }
    /// The known ones; valid until one comes or goes.
    std::vector<UniqueOfferData*> GetSavedOffers()
    {
        std::vector<UniqueOfferData*> offers;
        ForEachList([&](auto& list) {
            for (UniqueOfferData& offer : Known(list, &UniqueOfferData::UniqueOffersTypeSettingId))
                offers.push_back(&offer);
        });
        return offers;
    }
    void Remove(const Corvane::UniqueOffersTypeSettingId& type)
    {
        ForEachList([&](auto& list) {
            std::erase_if(list, [&](const auto& offer) { return offer.UniqueOffersTypeSettingId == type; });
        });
        MarkAsDirty();
    }
};

} // namespace Corvane
