#include "inbox/delivery/InboxService.h"

#include "battle/run/MatchMakingService.h"
#include "core/Clockwork.h"
#include "engine/tasks/Join.h"
#include "framework/RegisterService.h"
#include "framework/commands/ICommandService.h"
#include "inbox/delivery/InboxUserData.h"
#include "inventory/InventoryController.h"
#include "inventory/RewardGrant.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/IUser.h"
#include "userdata/UserDocument.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

const RegisterService<InboxService> Registered;

constexpr float Spread = 0.3f; // of the pauses between players who all wait for the server

[[noreturn]] void Fail(const char* message)
{
    throw eng::Error(eng::ErrorKind::InvalidData, message);
}

} // namespace

void InboxService::OnStart(IContext& context)
{
    m_Examiner.SetContext(context);
    m_SaveRevision = Service<IUserCloudSync>().SaveRevision();
    Service<IReplacedSaves>().SaveReplaced.add({this, &InboxService::TakeOver});
    const auto& settings = Settings<InboxSettings>();
    m_CleanUpPause.emplace(RetryStrategy::Exponential(RetryStrategy::Unlimited,
        settings.RetryBaseSeconds * 1000, settings.RetryMaximumSeconds * 1000, 2, Spread));
}

void InboxService::UpdateBetweenRuns()
{
    ShowNextReward();
    if (m_Work.pending() || !Settings<InboxSettings>().Enabled || !HasAccount())
        return;
    if (m_WantsRefresh || Service<ITimeService>().UtcNow() >= m_RetryAt)
        m_Work = Refresh();
    else if (MayCleanUp())
        m_Work = TryCleanUp();
}

bool InboxService::HasAccount()
{
    const std::string account = Service<IInboxTransport>().GetAccountId();
    if (m_AccountId.empty())
        m_AccountId = account;
    return !account.empty() && account == m_AccountId;
}

void InboxService::ShowNextReward()
{
    auto& sceneries = Service<ISceneryService>();
    if (m_Rewards.empty() || sceneries.IsProcessRunning()
        || Service<ICommandService>().IsBusy() // a lesson would end for good
        || !sceneries.IsSceneryTopAndReady(Settings<GameScenerySettingCollection>().MainScenery))
        return;
    sceneries.Show(Settings<InboxSettings>().RewardScenery, {m_Rewards.front()});
    m_Rewards.pop_front();
}

void InboxService::EnsureActive()
{
    if (Service<IInboxTransport>().GetAccountId() == m_AccountId
        && !Service<MatchMakingService>().IsMatchRunning())
        return;
    m_WantsRefresh = true; // the rest is read when it may go on
    eng::throwCancelled();
}

eng::Task<> InboxService::Guard(std::string inboxId, eng::Task<> work) const
{
    try {
        co_await work;
    } catch (const eng::Error& error) {
        if (error.kind() == eng::ErrorKind::Cancelled)
            throw; // perhaps this service is gone
        if (error.kind() != eng::ErrorKind::Network)
            m_Examiner.Report(std::current_exception(), inboxId);
    }
}

const InboxReadState* InboxService::FindState(const std::string& inboxId) const
{
    return UserData<InboxUserData>().Find(inboxId);
}

// --- reading

eng::Task<> InboxService::Refresh()
{
    const std::string shared = Settings<InboxSettings>().GlobalInbox;
    const int revision = m_SaveRevision;
    m_WantsRefresh = false;
    m_RetryAt = eng::DateTime::max();
    co_await Guard(OwnInbox(), ReadInbox(OwnInbox(), InboxKind::Personal));
    co_await Guard(shared, ReadInbox(shared, InboxKind::Shared));
    const eng::DateTime soon = Service<ITimeService>().UtcNow()
        + eng::TimeSpan::ofSeconds(Settings<InboxSettings>().RetryBaseSeconds);
    m_RetryAt = std::max(GetNextAttempt(), soon);
    if (m_SaveRevision == revision)
        co_return;
    co_await eng::next(
        eng::FramePoint::End, eng::life(lifeMark())); // what belongs together is together by then
    const Clockwork change; // nobody has played
    Service<IUserSave>().SaveNow();
}

eng::DateTime InboxService::GetNextAttempt() const
{
    eng::DateTime next = eng::DateTime::max();
    const std::string shared = Settings<InboxSettings>().GlobalInbox;
    for (const InboxReadState& state : UserData<InboxUserData>().m_Inboxes)
        if (state.InboxId == OwnInbox() || state.InboxId == shared) // others are no longer read
            for (const DeferredInboxMessage& pending : state.Pending)
                next = std::min({next, pending.NextAttempt, pending.RetryUntil});
    return next;
}

eng::Task<int> InboxService::TryPendingAgain(std::string inboxId)
{
    const InboxReadState* state = FindState(inboxId);
    const std::vector<DeferredInboxMessage> all
        = state ? state->Pending : std::vector<DeferredInboxMessage>();
    int count = 0;
    for (const DeferredInboxMessage& pending : all) {
        const bool isDue = pending.NextAttempt <= Service<ITimeService>().UtcNow()
            || m_Examiner.HasLearntKey(*FindState(inboxId), pending);
        const InboxMessage message = isDue ? co_await FetchAnew(inboxId, pending.Message) : pending.Message;
        if (!Process(inboxId, message, InboxExaminer::Attempt::Again))
            continue;
        ++count;
        co_await eng::nextFrame(eng::life(lifeMark()));
        EnsureActive();
    }
    co_return count;
}

/// While it waited, it may have been taken back. One that is missing was read by another device, whose save
/// is lost.
eng::Task<InboxMessage> InboxService::FetchAnew(std::string inboxId, InboxMessage known)
{
    const auto page = co_await eng::attach(
        Service<IInboxTransport>().FetchAsync({inboxId, known.Sequence, known.Sequence}, 1),
        eng::life(lifeMark()));
    EnsureActive();
    const bool isThere
        = page && page->Generation == FindState(inboxId)->Generation && !page->Messages.empty();
    co_return isThere ? page->Messages.front() : known;
}

eng::Task<> InboxService::ReadInbox(std::string inboxId, InboxKind kind)
{
    const auto& settings = Settings<InboxSettings>();
    int left = settings.MaximumTransitionsPerRefresh - co_await TryPendingAgain(inboxId);
    while (left > 0) {
        InboxRange range{inboxId};
        if (const InboxReadState* state = FindState(inboxId))
            range.First = state->ExaminedThrough + 1;
        const auto page = co_await eng::attach(
            Service<IInboxTransport>().FetchAsync(range, std::min(left, settings.PageSize)),
            eng::life(lifeMark()));
        EnsureActive();
        if (!page)
            co_return;
        bool hasMoved = Subscribe(inboxId, kind, *page);
        for (const InboxMessage& message : page->Messages) {
            const int64_t next = FindState(inboxId)->ExaminedThrough + 1;
            if (message.Sequence < next)
                continue;
            if (message.Sequence > next)
                co_await SkipMissing(inboxId, kind, message.Sequence - 1);
            if (!Process(inboxId, message, InboxExaminer::Attempt::First))
                co_return; // it has to wait, and all behind it too
            hasMoved = true;
            --left;
            co_await eng::nextFrame(eng::life(lifeMark()));
            EnsureActive();
        }
        if (FindState(inboxId)->ExaminedThrough >= page->PublishedThrough)
            co_return;
        if (!hasMoved)
            co_return co_await SkipMissing(inboxId, kind, page->PublishedThrough);
    }
}

bool InboxService::Subscribe(const std::string& inboxId, InboxKind kind, const InboxPage& page)
{
    if (page.Kind != kind || page.Generation.empty() || page.RetiredThrough < 0
        || page.PublishedThrough < page.RetiredThrough)
        Fail("Inbox metadata does not match this subscription.");
    InboxReadState next;
    if (const InboxReadState* state = FindState(inboxId)) {
        if (state->Generation != page.Generation)
            Fail("Inbox generation changed; an explicit subscription reset is required.");
        if (state->ExaminedThrough >= page.RetiredThrough)
            return false;
        next = *state;
    }
    const bool startsNow = next.Generation.empty() && kind == InboxKind::Shared
        && Settings<InboxSettings>().GlobalStartPolicy == InboxStartPolicy::FromNow;
    next.InboxId = inboxId;
    next.Generation = page.Generation;
    next.ExaminedThrough = startsNow ? page.PublishedThrough : page.RetiredThrough;
    Commit({std::move(next)});
    return true;
}

/// In the player's own inbox those are missing that another device has read; the cloud's save knew it, and
/// was lost.
eng::Task<> InboxService::SkipMissing(std::string inboxId, InboxKind kind, int64_t through)
{
    InboxReadState next = *FindState(inboxId);
    const InboxRange range{inboxId, next.ExaminedThrough + 1, through};
    if (kind == InboxKind::Shared
        || !co_await eng::attach(
            Service<IInboxTransport>().IsEmptyAsync(range, next.Generation), eng::life(lifeMark())))
        Fail("Inbox contains an unexplained sequence gap.");
    EnsureActive();
    next.ExaminedThrough = through;
    Commit({std::move(next)});
    eng::logWarning("Skipped missing personal inbox positions " + std::to_string(range.First) + " through "
        + std::to_string(through) + " after server confirmation.");
}

bool InboxService::Process(
    const std::string& inboxId, const InboxMessage& message, InboxExaminer::Attempt attempt)
{
    auto transition = m_Examiner.Examine(*FindState(inboxId), message, attempt);
    if (transition)
        Commit(std::move(*transition));
    return transition.has_value();
}

/// What fails leaves everything as it was.
void InboxService::Commit(InboxExaminer::Transition transition)
{
    const Clockwork change; // it came by itself: see TakeOver
    std::optional<RewardGrant> grant;
    if (transition.Reward) {
        grant.emplace(
            Service<InventoryController>(), transition.Reward->Items, InventorySource("inbox", "reward"));
        grant->Apply();
    }
    m_HasRead |= transition.State.InboxId == OwnInbox();
    UserData<InboxUserData>().Replace(std::move(transition.State));
    Service<IUserSave>().Save();
    m_SaveRevision = Service<IUserCloudSync>().SaveRevision();
    if (!grant)
        return;
    grant->Notify();
    m_Rewards.push_back(grant->Result());
    m_Rewards.back().Message = transition.Reward->Message;
}

void InboxService::TakeOver(const UserDocument& replaced)
{
    for (const InboxReadState& theirs : replaced.GetLocator().Require<InboxUserData>()->m_Inboxes) {
        const InboxReadState* known = FindState(theirs.InboxId);
        InboxReadState next;
        next.InboxId = theirs.InboxId;
        next.Generation = theirs.Generation;
        if (known)
            next = *known;
        if (next.Generation != theirs.Generation)
            continue;
        std::vector<InboxGift> gifts;
        for (const InboxGift& gift : theirs.Gifts)
            if (gift.Sequence > next.ExaminedThrough || next.FindPending(gift.Sequence))
                gifts.push_back(gift);
        for (const InboxGift& gift : gifts) {
            Service<IInventoryController>().ClaimReward(gift.Items, InventorySource("inbox", "reward"));
            next.AddGift(gift.Sequence, gift.Items);
            std::erase_if(next.Pending,
                [&](const DeferredInboxMessage& one) { return one.Message.Sequence == gift.Sequence; });
        }
        std::ranges::copy_if(theirs.Pending, std::back_inserter(next.Pending),
            [&](const DeferredInboxMessage& one) { return one.Message.Sequence > next.ExaminedThrough; });
        next.ExaminedThrough = std::max(next.ExaminedThrough, theirs.ExaminedThrough);
        UserData<InboxUserData>().Replace(std::move(next));
    }
}

// --- clean-up

bool InboxService::MayCleanUp() const
{
    return m_HasRead && m_CleanUpPause->IsOver() && FindState(OwnInbox())
        && Service<IUserCloudSync>().IsSaveUploaded(m_SaveRevision);
}

eng::Task<> InboxService::TryCleanUp()
{
    m_CleanUpPause->Failed(); // unless it gets to its end
    co_await Guard(OwnInbox(), CleanUp());
}

eng::Task<> InboxService::CleanUp()
{
    const InboxReadState uploaded = *FindState(OwnInbox());
    const int revision = m_SaveRevision;
    const int size = Settings<InboxSettings>().PageSize;
    const InboxRange range{OwnInbox(), m_CleanedThrough + 1, uploaded.ExaminedThrough};
    const auto page
        = co_await eng::attach(Service<IInboxTransport>().FetchAsync(range, size), eng::life(lifeMark()));
    EnsureActive();
    const bool isSame = page && page->Generation == uploaded.Generation;
    const bool isLast = !isSame || page->Messages.size() < static_cast<size_t>(size);
    for (const InboxMessage& message : isSame ? page->Messages : std::vector<InboxMessage>()) {
        if (uploaded.FindPending(message.Sequence) || !SettleForGood(message))
            continue;
        const InboxPlace place{uploaded.InboxId, uploaded.Generation, message.Sequence};
        co_await eng::attach(Service<IInboxTransport>().DeletePersonalAsync(place, message.EnvelopeJson),
            eng::life(lifeMark()));
        EnsureActive();
    }
    m_CleanUpPause->Worked();
    const bool isCurrent = m_SaveRevision == revision;
    m_HasRead = !isCurrent || !isLast;
    m_CleanedThrough = isCurrent && !isLast ? page->Messages.back().Sequence : 0;
}

/// Whether it can be deleted. One that has lapsed is noted first, and goes when the cloud has that note.
bool InboxService::SettleForGood(const InboxMessage& message)
{
    using Remains = InboxExaminer::Remains;
    InboxReadState next = *FindState(OwnInbox());
    const Remains remains = m_Examiner.GetRemains(next, message);
    if (remains != Remains::Lapsed || next.HasReference(message.Sequence))
        return remains != Remains::Unread;
    next.AddReference(message, "expired", Settings<InboxSettings>().ExpiredReferenceCount);
    if (!next.HasReference(message.Sequence))
        return true; // so many aren't kept
    Commit({std::move(next)});
    return false;
}

} // namespace Corvane
