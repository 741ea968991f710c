#include "inbox/delivery/InboxRetention.h"

#include <array>
#include <charconv>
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

/// Two to four numbers; the last ones may be missing, and are 0 then.
std::optional<std::array<int, 4>> ReadVersion(std::string_view text)
{
    std::array<int, 4> version{};
    size_t count = 0;
    for (; count < version.size(); ++count) {
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), version[count]);
        if (error != std::errc() || version[count] < 0)
            return {};
        text.remove_prefix(static_cast<size_t>(end - text.data()));
        if (text.empty())
            break;
        if (!text.starts_with('.'))
            return {};
        text.remove_prefix(1);
    }
    return count >= 1 && count < version.size() ? std::optional(version) : std::nullopt;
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
