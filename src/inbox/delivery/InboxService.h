#pragma once

#include "battle/run/BetweenRuns.h"
#include "core/Retry.h"
#include "inbox/delivery/IInboxTransport.h"
#include "inbox/delivery/InboxExaminer.h"
#include "inventory/RewardInfo.h"

#include <deque>

namespace Corvane {

class UserDocument;

/// Brings what the makers send to one player or to all of them. A message takes effect exactly once, whenever
/// the game is closed: its reward and the mark that it was read are one save, and the server forgets it only
/// when the cloud has that save.
class InboxService final : public BetweenRuns, public IGameState {
public:
    void OnStart(IContext& context) override;
    void OnAppGamePause(bool isPaused) override { m_WantsRefresh |= !isPaused; }
    void OnAppGameFocus(bool hasFocus) override { m_WantsRefresh |= hasFocus; }

private:
    void UpdateBetweenRuns() override;
    bool HasAccount();
    void ShowNextReward();
    void EnsureActive(); // ends the work for now when the account is another one, or a run has begun
    /// For `Network` errors and the end of the game it is silent; all else is reported.
    eng::Task<> Guard(std::string inboxId, eng::Task<> work) const;

    // --- reading
    eng::Task<> Refresh();
    eng::Task<> ReadInbox(std::string inboxId, InboxKind kind);
    eng::Task<int> TryPendingAgain(std::string inboxId); // how many have changed
    eng::Task<InboxMessage> FetchAnew(std::string inboxId, InboxMessage known);
    bool Subscribe(
        const std::string& inboxId, InboxKind kind, const InboxPage& page); // whether it got further
    eng::Task<> SkipMissing(std::string inboxId, InboxKind kind, int64_t through);
    bool Process(const std::string& inboxId, const InboxMessage& message, InboxExaminer::Attempt attempt);
    void Commit(InboxExaminer::Transition transition);
    eng::DateTime GetNextAttempt() const;
    void TakeOver(const UserDocument& replaced); // what its castle was given, and this one wasn't

    // --- clean-up of the player's own inbox
    bool MayCleanUp() const;
    eng::Task<> TryCleanUp();
    eng::Task<> CleanUp(); // a page of it
    bool SettleForGood(const InboxMessage& message);

    std::string OwnInbox() const { return "uid:" + m_AccountId; }
    const InboxReadState* FindState(const std::string& inboxId) const;

    InboxExaminer m_Examiner;
    std::string m_AccountId; // the first one; others have to wait for the next start
    eng::Task<> m_Work; // one thing at a time
    bool m_WantsRefresh = true;
    eng::DateTime m_RetryAt = eng::DateTime::max();
    int m_SaveRevision = 0; // of the last change
    bool m_HasRead = true; // perhaps there are messages that the server may forget
    int64_t m_CleanedThrough = 0;
    std::optional<RetryPause> m_CleanUpPause;
    std::deque<RewardInfo> m_Rewards; // that the player has, and hasn't seen
};

} // namespace Corvane
