/*
 * Checks how ResourceAnalyzer words byte counts, and that its report, written to a data file whose
 * path it returns, names a loaded sprite.
 */
#include "device/debug/ResourceAnalyzer.h"

#include "TestGame.h"
#include "engine/assets/Asset.h"
#include "engine/data/Files.h"
#include "engine/render/Texture.h"

using namespace Corvane;

TEST(ResourceAnalyzer, WritesSizesForPeople)
{
    struct Case {
        int64_t Bytes;
        const char* Text;
    };
    // A unit is left only above 1024: 1024 stays in B, 1025 becomes 1025 / 1024 = 1.00 KB. GB is
    // the largest unit here, so 5 << 40 gives 5 * 1024 GB.
    for (const Case& c : {Case{0, "0.00 B"}, {1024, "1024.00 B"}, {1025, "1.00 KB"}, {1 << 20, "1024.00 KB"},
             {(1 << 20) + 1, "1.00 MB"}, {int64_t(5) << 40, "5120.00 GB"}})
        EXPECT_EQ(ResourceAnalyzer::GetSize(c.Bytes), c.Text);
}

TEST(ResourceAnalyzer, ListsWhatIsLoaded)
{
    TestGame game;
    // Held to the end, so that the sprite is still in use while the reports are written.
    const auto icon = eng::load<eng::Sprite>("icons/coin");
    game.Advance(0.1);
    const std::string first = ResourceAnalyzer::Analyze(), second = ResourceAnalyzer::Analyze();
    EXPECT_NE(first, second) << "two reports in one minute";
    EXPECT_NE(eng::dataFiles().readText(first).find("icons/coin"), std::string::npos);
}
