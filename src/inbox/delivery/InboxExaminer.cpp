#include "inbox/delivery/InboxExaminer.h"

#include "core/ICrashService.h"
#include "device/BuilderData.h"
#include "engine/data/Format.h"
#include "engine/data/Text.h"
#include "inbox/delivery/IInboxTransport.h"
#include "inbox/delivery/InboxRetention.h"
#include "inventory/IInventoryController.h"
#include "userdata/time/ITimeService.h"

#include <algorithm>
#include <cmath>

namespace Corvane {

namespace {

constexpr const char *UnknownKey = "unknown-signing-key", *NotReady = "not-ready";

/// Else it has only waited for its key or its time, and starts afresh.
bool WasTried(const DeferredInboxMessage* pending)
{
    return pending && pending->Reason != UnknownKey && pending->Reason != NotReady;
}

std::string GameVersion() // with its build: a letter may end with the one that mends something
{
    const eng::Int4& version = BuilderData::GetInstance().m_Version;
    return eng::format("{0}.{1}.{2}.{3}", version.x, version.y, version.z, version.w);
}

} // namespace

struct InboxExaminer::Verdict {
    enum class Kind {
        Wait, // nothing changes
        Done, // it never has an effect; `Reason` is kept, if there is one
        Defer, // it is tried again
        Apply,
    } What;
    std::string Reason{};
    std::optional<InboxReward> Reward{};
    eng::DateTime ReadyAt{}; // of one that isn't yet
};

eng::DateTime InboxExaminer::Now() const
{
    return Service<ITimeService>().UtcNow();
}

std::optional<InboxExaminer::Transition> InboxExaminer::Examine(
    const InboxReadState& before, const InboxMessage& message, Attempt attempt)
{
    if (message.EnvelopeJson.size() > static_cast<size_t>(Settings<InboxSettings>().MaximumMessageBytes))
        throw eng::Error(eng::ErrorKind::InvalidData,
            "Inbox message exceeds the configured size limit; discovery is paused for this stream.");
    const DeferredInboxMessage* pending = before.FindPending(message.Sequence);
    Verdict verdict = Judge(before, message, pending, attempt);
    if (verdict.What == Verdict::Kind::Wait)
        return {};
    Transition transition{before, std::move(verdict.Reward)};
    InboxReadState& next = transition.State;
    std::erase_if(next.Pending,
        [&](const DeferredInboxMessage& one) { return one.Message.Sequence == message.Sequence; });
    if (verdict.What == Verdict::Kind::Defer && !Defer(next, message, verdict, pending))
        return {};
    if (verdict.What == Verdict::Kind::Done && !verdict.Reason.empty())
        next.AddReference(message, verdict.Reason, Settings<InboxSettings>().ExpiredReferenceCount);
    if (transition.Reward)
        next.AddGift(message.Sequence, transition.Reward->Items);
    if (attempt == Attempt::First)
        next.ExaminedThrough = message.Sequence;
    return transition;
}

InboxExaminer::Verdict InboxExaminer::Judge(const InboxReadState& before, const InboxMessage& message,
    const DeferredInboxMessage* pending, Attempt attempt)
{
    using enum Verdict::Kind;
    const eng::Json envelope = eng::Json::parse(message.EnvelopeJson, "an inbox message");
    const InboxPlace place{before.InboxId, before.Generation, message.Sequence};
    const bool waitsForKey = pending && pending->Reason == UnknownKey;
    switch (Service<IInboxTransport>().Verify(place, envelope)) {
    case InboxSignature::UnknownKey:
        return waitsForKey ? Verdict{Wait} : Verdict{Defer, UnknownKey};
    case InboxSignature::Invalid:
        Report(FailureOf("Inbox message signature is invalid."), before.InboxId);
        return {Done};
    case InboxSignature::Valid:
        break;
    }
    if (waitsForKey)
        pending = nullptr; // it starts afresh
    if (message.Retired)
        return {Done};
    if (pending && Now() >= pending->RetryUntil)
        return {Done, "retry-expired"};
    try {
        return JudgeContent(envelope, message, pending, attempt);
    } catch (const InboxDeferredException&) {
        return {Defer, "domain-condition"};
    } catch (...) {
        if (!WasTried(pending))
            Report(std::current_exception(), before.InboxId);
        return {Defer, "invalid-message"};
    }
}

InboxExaminer::Verdict InboxExaminer::JudgeContent(const eng::Json& envelope, const InboxMessage& message,
    const DeferredInboxMessage* pending, Attempt attempt)
{
    using enum Verdict::Kind;
    const int64_t version = envelope["version"].asInteger();
    if (!envelope["readyAt"].isNull()) {
        const eng::DateTime readyAt = eng::DateTime::ofUnixSeconds(0)
            + eng::TimeSpan::ofSeconds(static_cast<double>(envelope["readyAt"].asInteger()) / 1000);
        if (readyAt > Now())
            return pending && pending->Reason == NotReady ? Verdict{Wait}
                                                          : Verdict{Defer, NotReady, {}, readyAt};
    }
    const InboxRetention retention = Evaluate(envelope["retention"], Now(), GameVersion());
    if (retention == InboxRetention::Expired)
        return {Done, "expired"};
    if (attempt == Attempt::Again && pending && Now() < pending->NextAttempt)
        return {Wait};
    if (retention == InboxRetention::Unknown)
        return {Defer, "unsupported-retention"};
    if (eng::trimmed(message.MessageId).empty())
        return {Defer, "invalid-envelope"};
    if (envelope["type"] != eng::Json(InboxReward::MessageType) || version != InboxReward::SchemaVersion)
        return {Defer, "unsupported-message"};
    Verdict verdict{Apply, "", InboxReward::Read(envelope["payload"])};
    verdict.Reward->RequireRoom(Service<IInventoryController>());
    return verdict;
}

/// False when there is no room for one more.
bool InboxExaminer::Defer(InboxReadState& state, const InboxMessage& message, const Verdict& verdict,
    const DeferredInboxMessage* pending) const
{
    const auto& settings = Settings<InboxSettings>();
    size_t bytes = message.EnvelopeJson.size();
    for (const DeferredInboxMessage& other : state.Pending)
        bytes += other.Message.EnvelopeJson.size();
    if (state.Pending.size() >= static_cast<size_t>(settings.MaximumPendingMessages)
        || bytes > static_cast<size_t>(settings.MaximumPendingBytes))
        return false;
    if (!WasTried(pending))
        pending = nullptr;
    DeferredInboxMessage& deferred = state.Pending.emplace_back();
    deferred.Message = message;
    deferred.Reason = verdict.Reason;
    deferred.AttemptCount = pending ? pending->AttemptCount + 1 : 1;
    deferred.FirstDeferred = pending ? pending->FirstDeferred : Now();
    if (verdict.Reason == UnknownKey || verdict.Reason == NotReady) { // it never lapses
        deferred.NextAttempt = verdict.Reason == NotReady ? verdict.ReadyAt : eng::DateTime::max();
        deferred.RetryUntil = eng::DateTime::max();
        return true;
    }
    const double delay = std::min<double>(settings.RetryMaximumSeconds,
        std::exp2(std::min(deferred.AttemptCount - 1, 16)) * settings.RetryBaseSeconds);
    deferred.NextAttempt = Now() + eng::TimeSpan::ofSeconds(delay);
    deferred.RetryUntil
        = pending ? pending->RetryUntil : Now() + eng::TimeSpan::ofDays(settings.MaximumDeferralDays);
    return true;
}

InboxExaminer::Remains InboxExaminer::GetRemains(
    const InboxReadState& state, const InboxMessage& message) const
{
    const eng::Json envelope = eng::Json::parse(message.EnvelopeJson, "an inbox message");
    const InboxSignature signature
        = Service<IInboxTransport>().Verify({state.InboxId, state.Generation, message.Sequence}, envelope);
    if (signature == InboxSignature::UnknownKey)
        return Remains::Unread;
    const bool hasLapsed = signature == InboxSignature::Valid && !message.Retired
        && Evaluate(envelope["retention"], Now(), GameVersion()) == InboxRetention::Expired;
    return hasLapsed ? Remains::Lapsed : Remains::Done;
}

bool InboxExaminer::HasLearntKey(const InboxReadState& state, const DeferredInboxMessage& pending) const
{
    return pending.Reason == UnknownKey && GetRemains(state, pending.Message) != Remains::Unread;
}

void InboxExaminer::Report(const std::exception_ptr& failure, const std::string& inboxId) const
{
    Service<ICrashService>().LogException(failure, "Transactional inbox: " + inboxId);
}

} // namespace Corvane
