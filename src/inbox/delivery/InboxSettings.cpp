#include "inbox/delivery/InboxSettings.h"

#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

const CheckedClass<InboxSettings> Checked([](const InboxSettings& inbox) {
    Mistakes mistakes;
    const auto check = [&](bool isFine, const char* mistake) {
        if (!isFine)
            mistakes.emplace_back(mistake);
    };
    const bool isKey = inbox.GlobalInbox.find_first_not_of(' ') != std::string::npos
        && inbox.GlobalInbox.find_first_of(".#$[]/") == std::string::npos;
    check(
        isKey && !inbox.GlobalInbox.starts_with("uid:"), "has a GlobalInbox that no database takes as a key");
    check(inbox.PageSize >= 1 && inbox.PageSize <= 100,
        "asks for fewer than 1 or more than 100 messages at once");
    check(inbox.MaximumTransitionsPerRefresh > 0 && inbox.MaximumPendingMessages > 0,
        "lets no message through");
    check(inbox.MaximumMessageBytes > 0 && inbox.MaximumPendingBytes >= inbox.MaximumMessageBytes,
        "has no room for its largest message");
    check(inbox.ExpiredReferenceCount >= 0, "keeps fewer than no references");
    check(inbox.RetryBaseSeconds > 0 && inbox.RetryMaximumSeconds >= inbox.RetryBaseSeconds,
        "tries again without a pause");
    check(inbox.MaximumDeferralDays >= 1 && inbox.MaximumDeferralDays <= 365, "gives up at once, or never");
    return mistakes;
});

} // namespace

} // namespace Corvane
