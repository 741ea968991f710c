#include "inbox/delivery/InboxSettings.h"

namespace Corvane {

std::vector<std::string> InboxSettings::GetMistakes() const
{
    std::vector<std::string> mistakes;
    const auto check = [&](bool isFine, const char* mistake) {
        if (!isFine)
            mistakes.emplace_back(mistake);
    };
    const bool isKey = GlobalInbox.find_first_not_of(' ') != std::string::npos
        && GlobalInbox.find_first_of(".#$[]/") == std::string::npos;
    check(isKey && !GlobalInbox.starts_with("uid:"), "has a GlobalInbox that no database takes as a key");
    check(PageSize >= 1 && PageSize <= 100, "asks for fewer than 1 or more than 100 messages at once");
    check(MaximumTransitionsPerRefresh > 0 && MaximumPendingMessages > 0, "lets no message through");
    check(MaximumMessageBytes > 0 && MaximumPendingBytes >= MaximumMessageBytes,
        "has no room for its largest message");
    check(ExpiredReferenceCount >= 0, "keeps fewer than no references");
    check(RetryBaseSeconds > 0 && RetryMaximumSeconds >= RetryBaseSeconds, "tries again without a pause");
    check(MaximumDeferralDays >= 1 && MaximumDeferralDays <= 365, "gives up at once, or never");
    return mistakes;
}

} // namespace Corvane
