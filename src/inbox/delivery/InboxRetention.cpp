#include "inbox/delivery/InboxRetention.h"

#include "core/VersionNumbers.h"

#include <optional>

namespace Corvane {

namespace {

/// "2026-05-26T12:00:00", with a fraction and a zone if need be; without one it is UTC.
std::optional<eng::DateTime> ReadUtc(std::string_view text)
{
    constexpr std::string_view Form = "yyyy-MM-ddTHH:mm:ss";
    const auto time = eng::parseDate(text.substr(0, Form.size()), Form);
    if (!time)
        return eng::parseDate(text, "yyyy-MM-dd");
    text.remove_prefix(Form.size());
    if (text.starts_with('.'))
        text.remove_prefix(std::min(text.find_first_not_of("0123456789", 1), text.size()));
    if (text.empty() || text == "Z")
        return time;
    const auto offset = eng::parseDate(text.substr(1), "HH:mm");
    if (!offset || (text[0] != '+' && text[0] != '-'))
        return {};
    return text[0] == '+' ? *time - offset->timeOfDay() : *time + offset->timeOfDay();
}

std::optional<std::vector<int>> ReadVersion(std::string_view text)
{
    std::vector<int> version = ReadVersionNumbers(text);
    if (version.empty())
        return {};
    version.resize(4); // 1.2 is 1.2.0.0
    return version;
}

template <class Value>
InboxRetention Compare(const std::optional<Value>& now, const std::optional<Value>& end)
{
    if (!now || !end)
        return InboxRetention::Unknown;
    return *now >= *end ? InboxRetention::Expired : InboxRetention::Active;
}

InboxRetention EvaluateCondition(
    const eng::Json& condition, eng::DateTime nowUtc, std::string_view gameVersion)
{
    const auto text = [&](const char* name) {
        return condition[name].isText() ? std::string_view(condition[name].asText()) : std::string_view();
    };
    if (!condition.isObject() || condition["version"] != eng::Json(1))
        return InboxRetention::Unknown;
    if (text("kind") == "time")
        return Compare(std::optional(nowUtc), ReadUtc(text("expiresAt")));
    if (text("kind") == "gameVersion")
        return Compare(ReadVersion(gameVersion), ReadVersion(text("expiresFromVersion")));
    return InboxRetention::Unknown;
}

} // namespace

InboxRetention Evaluate(const eng::Json& policy, eng::DateTime nowUtc, std::string_view gameVersion)
{
    if (policy.isNull())
        return InboxRetention::Active;
    if (!policy.isList())
        return InboxRetention::Unknown;
    InboxRetention result = InboxRetention::Active;
    for (const eng::Json& condition : policy.items()) {
        const InboxRetention one = EvaluateCondition(condition, nowUtc, gameVersion);
        if (one == InboxRetention::Expired)
            return one;
        if (one == InboxRetention::Unknown)
            result = one;
    }
    return result;
}

} // namespace Corvane
