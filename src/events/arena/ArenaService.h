#pragma once

#include "battle/run/BetweenRuns.h"
#include "engine/objects/Callback.h"
#include "events/arena/ArenaNewsData.h"
#include "events/arena/ArenaSettings.h"
#include "events/arena/ArenaUserData.h"
#include "inventory/RewardInfo.h"

namespace Corvane {

/// What outlasts the arena's battles: tickets, which come back with time, and what each day pays for them.
/// Trophies are the leagues' business.
class ArenaService final : public BetweenRuns {
public:
    void OnStart(IContext& context) override;

    bool IsUnlocked() const;
    bool HasActionsWaiting() const; // a reward, or news that bring something
    const ArenaUserData& Data() const { return *m_Data; }

    // --- the kind of battles that the player chose, until the game is closed
    const EventeryEventSettingId& GetChosenEvent() const { return m_ChosenEvent; } // empty: none yet
    void ChooseEvent(const EventeryEventSettingId& event) { m_ChosenEvent = event; }

    // --- tickets
    int GetTicketCount() const;
    bool HasTicket() const; // can pay for a battle
    int GetCurrentCapacity() const; // up to which they come by themselves
    eng::DateTime GetNextGenerationTime() const; // UTC; the smallest: none is on its way

    // --- the day
    void BattleBegins(); // its ticket is spent: the next one is on its way, even if the game ends now
    void CountBattle();
    bool CanClaim(size_t reward) const;
    /// Once a day each. None: there was nothing to claim.
    std::optional<RewardInfo> ClaimBigReward(size_t reward);
    eng::Notice<> Changed;

    // --- what the player hasn't been told yet
    ItemList OpenPromotionChests(const std::vector<ChestSettingId>& chests, const InventorySource& source);
    void AddPromotion(const ItemList& chestContents);
    bool HasNews(ArenaNews kind) const;
    /// The next news, which counts as told from now on; none when there is nothing more.
    std::optional<ArenaNewsData> TakeNews(ArenaNews kind = ArenaNews::Any);

private:
    void UpdateBetweenRuns() override;
    void CheckTicketGeneration(eng::DateTime now);
    void EndDay(eng::DateTime nextEnd);
    bool IsEarned(size_t reward) const; // by the battles of this day
    void FillTickets();
    void OnSeasonBegan();
    void OnWeekBegan() { Changed.tell(); }

    // None: there is nothing of that kind.
    std::optional<ArenaNewsData> TakePromotion();
    std::optional<ArenaNewsData> TakeLateRewards();
    std::optional<ArenaNewsData> TakeSeasonResult();
    std::optional<ArenaNewsData> TakeRanking();
    std::optional<ArenaNewsData> TakeNewSeason();

    const ArenaSettings* m_Settings = nullptr;
    ArenaUserData* m_Data = nullptr;
    EventeryEventSettingId m_ChosenEvent;
};

} // namespace Corvane
