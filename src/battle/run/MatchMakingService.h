#pragma once

#include "castle/CastleIds.h"
#include "engine/objects/Callback.h"
#include "engine/tasks/Task.h"
#include "events/EventIds.h"
#include "framework/UsesContext.h"
#include "inventory/InventoryItemCreateData.h"
#include "inventory/InventorySource.h"
#include "ui/UiIds.h"
#include "ui/sceneries/SceneryData.h"

#include <memory>

namespace Corvane {

class IRunHost;
struct MatchData;

/// What is to be played.
struct MatchRequest {
    CastleSettingId Castle;
    StageSettingId Stage;
    ScenerySettingId BackToScenery{}; // empty: the hub
    SceneryData BackToData{}; // for it, in place of what it was opened with; empty: that stays
    EventeryEventSettingId Event{};
    IRunHost* Host = nullptr; // none: the campaign
    ItemList Price{};
    InventorySource PriceSource{};
};

enum class MatchStart { Played, CannotPay, NotPossible };

/// Takes the player into a run and back. One is played at a time: who comes meanwhile waits for its end, but
/// an impatient second tap doesn't. The tasks end when the player is back, with free hands, whatever
/// happened.
class MatchMakingService final : public UsesContext {
public:
    /// A stage of the campaign, for the energy that it costs. Who lacks it is led to where it is sold.
    eng::Task<MatchStart> StartGameplay(StageSettingId stageSettingId);
    /// For its price. Nothing is paid for a run that doesn't come about.
    eng::Task<MatchStart> PlayInstant(MatchRequest request);

    /// For those who play without screens: they pay, and hand it to the gameplay service themselves, in a
    /// turn of theirs.
    std::shared_ptr<MatchData> MakeMatch(const MatchRequest& request) const;
    eng::Subscription TakeTurn(); // as long as it is held, nobody else plays, and no event ends

    bool IsMatchRunning() const { return m_MatchIsRunning; }
    bool IsPlayerAway() const { return m_MatchIsRunning && !m_IsBack; } // in the run, or on the way back
    const std::shared_ptr<MatchData>& GetMatchData() const { return m_MatchData; } // of the last run; or none

private:
    bool CanPlay(const StageSettingId& stage) const;
    eng::Task<bool> WaitForTurn(); // false: somebody else waits already
    void EndTurn() { m_MatchIsRunning = false; }
    eng::Task<bool> Play(std::shared_ptr<MatchData> match);
    eng::Task<> GoBack(std::shared_ptr<MatchData> match);
    eng::Task<bool> ChangeSceneries(std::shared_ptr<MatchData> match);
    eng::Task<bool> Guard(eng::Task<bool> work) const; // false, and a report, for what fails

    std::shared_ptr<MatchData> m_MatchData;
    bool m_MatchIsRunning = false;
    bool m_IsBack = true; // the player, where he came from
    bool m_IsAwaited = false; // the end of the match
};

} // namespace Corvane
