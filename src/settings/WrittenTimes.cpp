#include "settings/WrittenTimes.h"

#include "engine/base/Maths.h"
#include "engine/data/DateTime.h"
#include "engine/data/Format.h"
#include "engine/data/JsonConverter.h"

#include <charconv>

namespace Corvane {

namespace {

using eng::TimeSpan;

constexpr std::string_view DayOnly = "yyyy-MM-dd", WithMinutes = "yyyy-MM-dd HH:mm",
                           WithSeconds = "yyyy-MM-dd HH:mm:ss";

struct Unit {
    std::string_view Name; // of one
    int64_t Ticks;
};
constexpr Unit Units[] = {{"day", TimeSpan::TicksPerDay}, {"hour", TimeSpan::TicksPerHour},
    {"minute", TimeSpan::TicksPerMinute}, {"second", TimeSpan::TicksPerSecond}};

std::string_view TakeWord(std::string_view& text)
{
    text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
    const std::string_view word = text.substr(0, text.find(' '));
    text.remove_prefix(word.size());
    return word;
}

std::optional<int64_t> ReadSpan(std::string_view text)
{
    if (text.empty())
        return {};
    double ticks = 0;
    for (std::string_view number = TakeWord(text); !number.empty(); number = TakeWord(text)) {
        double count = 0;
        const auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), count);
        std::string_view name = TakeWord(text);
        name.remove_suffix(name.ends_with('s') ? 1 : 0);
        const auto unit = std::ranges::find(Units, name, &Unit::Name);
        if (error != std::errc() || end != number.data() + number.size() || unit == std::end(Units))
            return {};
        ticks += count * static_cast<double>(unit->Ticks);
    }
    return eng::nearest(ticks);
}

eng::Json WriteSpan(int64_t ticks)
{
    std::string text;
    int64_t rest = ticks;
    for (const Unit& unit : Units) {
        if (const int64_t count = rest / unit.Ticks; count > 0)
            text += (text.empty() ? "" : " ") + std::to_string(count) + " " + std::string(unit.Name)
                + (count == 1 ? "" : "s");
        rest %= unit.Ticks;
    }
    return ticks > 0 && rest == 0 ? eng::Json(text) : eng::Json(ticks);
}

eng::Json WriteDate(int64_t ticks)
{
    const eng::DateTime date(ticks);
    if (ticks % TimeSpan::TicksPerSecond != 0 || date == eng::DateTime::min())
        return ticks;
    const bool isDay = date == date.date();
    return eng::format("{0:"
            + std::string(isDay     ? DayOnly
                    : date.second() ? WithSeconds
                                    : WithMinutes)
            + "}",
        date);
}

class Times final : public eng::JsonConverter {
    static bool IsDate(const eng::ValueType& type) { return &type == &eng::valueType<eng::DateTime>(); }
    bool takes(const eng::ValueType& type, const eng::Field*) const override
    {
        return IsDate(type) || &type == &eng::valueType<TimeSpan>();
    }
    eng::Json write(const eng::ValueType& type, const void* value, eng::JsonWriter&) const override
    {
        const int64_t ticks = static_cast<const eng::IntegerValue&>(type).get(value);
        return IsDate(type) ? WriteDate(ticks) : WriteSpan(ticks);
    }
    void read(const eng::Json& json, const eng::ValueType& type, void* value,
        eng::JsonReader& reader) const override
    {
        const auto& time = static_cast<const eng::IntegerValue&>(type);
        if (!json.isText()) {
            const int64_t ticks = json.asInteger();
            if (!IsDate(type) && ticks != 0 && std::abs(ticks) < TimeSpan::TicksPerSecond / 1000)
                reader.fail(json, std::to_string(ticks) + " lacks its unit: write a span like \"7 days\"");
            return time.set(value, ticks);
        }
        std::optional<int64_t> ticks;
        if (!IsDate(type))
            ticks = ReadSpan(json.asText());
        else if (const auto date = ReadWrittenDate(json.asText()))
            ticks = date->ticks();
        if (!ticks)
            reader.fail(json,
                "\"" + json.asText() + "\" is no "
                    + (IsDate(type) ? "date like \"2026-12-20\" or \"2026-12-20 18:00\""
                                    : "span like \"7 days\" or \"1 hour 30 minutes\""));
        time.set(value, *ticks);
    }
};

} // namespace

std::optional<eng::DateTime> ReadWrittenDate(std::string_view text)
{
    for (const std::string_view pattern : {DayOnly, WithMinutes, WithSeconds})
        if (const auto date = eng::parseDate(text, pattern))
            return date;
    return {};
}

const eng::JsonConverter& WrittenTimes()
{
    static const Times times;
    return times;
}

} // namespace Corvane
