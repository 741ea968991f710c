/*
 * Checks the converter that lets JSON hold dates and durations as readable text. Each value is
 * read into a Fair and written again, so one comparison covers both directions. Ticks of 100
 * nanoseconds are the common measure behind both forms.
 */
#include "settings/WrittenTimes.h"

#include "engine/base/Error.h"
#include "engine/types/Described.h"

#include "engine/data/DateTime.h"
#include "engine/data/DescribedJson.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

struct Fair {
    DESCRIBED(Fair)
    FIELD(eng::DateTime, Start);
    FIELD(eng::TimeSpan, Length);
};

std::string Rewrite(const std::string& json)
{
    // The same options serve reading and writing; without the converter in both, the texts would
    // not come back in the same form.
    const eng::JsonOptions options{.converters = {&WrittenTimes()}};
    return eng::toJson(eng::fromJson<Fair>(eng::Json::parse(json), options), options).toText();
}

TEST(WrittenTimes, AreReadAsPeopleWriteThem)
{
    struct Case {
        const char *Member, *Written;
        int64_t Ticks;
        const char* Usual;
    };
    constexpr int64_t Second = 10'000'000, Day = 86400 * Second;
    // Usual is set only where the text changes on its way: 1.5 hours comes back as 1 hour 30
    // minutes. Dates count from 0001-01-01, so 18:30 on the second day is one day and 66,600
    // seconds.
    const Case cases[] = {
        {"Start", R"("2024-04-12")", 738'987 * Day, nullptr},
        {"Start", R"("0001-01-02 18:30")", Day + 66'600 * Second, nullptr},
        {"Start", R"("0001-01-02 00:00:05")", Day + 5 * Second, nullptr},
        {"Length", R"("7 days")", 7 * Day, nullptr},
        {"Length", R"("1 day 1 hour 30 minutes")", Day + 5400 * Second, nullptr},
        {"Length", R"("1.5 hours")", 5400 * Second, R"("1 hour 30 minutes")"}, {"Length", "0", 0, nullptr},
        {"Length", "15000", 15000, nullptr}, // more exact than anybody would write
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Written);
        const auto json
            = [&](const std::string& value) { return "{\"" + std::string(c.Member) + "\":" + value + "}"; };
        const std::string usual = c.Usual ? c.Usual : c.Written;
        // Searches for the one member because the other is written out too, with its default.
        EXPECT_NE(
            Rewrite(json(c.Written)).find("\"" + std::string(c.Member) + "\":" + usual), std::string::npos)
            << Rewrite(json(c.Written));
        EXPECT_EQ(Rewrite(json(std::to_string(c.Ticks))), Rewrite(json(c.Written))) << "as ticks";
    }
    // A duration is no date, there is no month 13, and a quoted number needs a unit.
    for (const char* wrong : {R"("Start": "tomorrow")", R"("Start": "2024-13-01")", R"("Start": "7 days")",
             R"("Length": "soon")", R"("Length": "7")", R"("Length": "")", R"("Length": 3)"})
        EXPECT_THROW(Rewrite("{" + std::string(wrong) + "}"), eng::Error) << wrong;
}

} // namespace
} // namespace Corvane
