#include "ads/analytics/LimitedAnalyticsPolicy.h"

#include <algorithm>
#include <cctype>

namespace Corvane::LimitedAnalyticsPolicy {

namespace {

constexpr std::string_view Denied[] = {"user_id", "userid", "userdataid", "user_data_id", "save_id",
    "account_id", "device_id", "deviceid", "session_id", "sessionid", "app_instance_id",
    "firebase_instance_id", "idfa", "idfv", "gaid", "aaid", "gclid", "dclid", "gbraid", "wbraid", "receipt",
    "transaction_id", "transactionid", "original_transaction_id", "email", "email_address"};

bool IsDenied(std::string name)
{
    std::ranges::transform(name, name.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return name.empty() || std::ranges::find(Denied, name) != std::end(Denied);
}

} // namespace

AnalyticEvent Strip(const AnalyticEvent& event)
{
    AnalyticEvent stripped = event;
    std::erase_if(stripped.Parameters, [](const auto& parameter) { return IsDenied(parameter.first); });
    return stripped;
}

} // namespace Corvane::LimitedAnalyticsPolicy
