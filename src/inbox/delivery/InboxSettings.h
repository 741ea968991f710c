#pragma once

#include "settings/SettingObject.h"
#include "ui/UiIds.h"

namespace Corvane {

ENUMERATION(InboxStartPolicy,
    ReplayRetained, // new players get what is still published
    FromNow)

/// What this game takes from its inboxes in the cloud.
class InboxSettings final : public SettingObject, public ILocatorSettings {
    DESCRIBED(InboxSettings, SettingObject)
public:
    FIELD(bool, Enabled) = false;
    FIELD(std::string, GlobalInbox); // the name of the one that all players share
    FIELD(InboxStartPolicy, GlobalStartPolicy) = InboxStartPolicy::ReplayRetained; // for that one
    FIELD(ScenerySettingId, RewardScenery); // shows what a message has brought
    FIELD(int, PageSize) = 20; // messages of one request
    FIELD(int, MaximumTransitionsPerRefresh) = 40; // messages of one inbox; the rest waits for the next time
    FIELD(int, MaximumPendingMessages) = 32; // that are tried again
    FIELD(int, MaximumPendingBytes) = 128 * 1024; // of all of them: they are in the saved game
    FIELD(int, MaximumMessageBytes) = 16 * 1024;
    FIELD(int, ExpiredReferenceCount) = 10;
    FIELD(int, RetryBaseSeconds) = 60; // twice as long after each attempt
    FIELD(int, RetryMaximumSeconds) = 3600;
    FIELD(int, MaximumDeferralDays) = 30;
};

} // namespace Corvane
