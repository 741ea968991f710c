#include "abilities/attributes/DescribeGain.h"

#include "TestGame.h"
#include "abilities/attributes/AttackAttributeSetting.h"
#include "abilities/attributes/BonusAttributeSetting.h"
#include "abilities/attributes/SetupAttributeSettings.h"

namespace Corvane {
namespace {

TEST(DescribeGain, AddsUpWithWhatIsShownBeforeAndAfter)
{
    TestGame game;
    const auto& plain = game.Add<SetupAttributeSettings>("Plain");
    auto& attack = game.Add<AttackAttributeSetting>("Attack");
    attack.DamageDispersion = 0.1f;
    const auto& share = game.Add<BonusMultiplyAttributeSetting>("Share");
    struct Case {
        const char* Why;
        const AttributeSettings& Kind;
        double Now, Next;
        const char* Gain;
    };
    const Case cases[] = {
        {"1268 and 1361, though 92.4 are added", plain, 1268.4, 1360.8, "+93"},
        {"with the decimals that both have", plain, 36.44, 39.16, "+2.8"}, // 36.4 and 39.2
        {"12,346 and 13,579", plain, 12345.6, 13579.4, "+1233"},
        {"898-1098 and 963-1177", attack, 998, 1070.2, "+65-79"},
        {"18-22 and 20-24", attack, 20, 22, "+2"},
        {"23-29 and 25-30: no range from 2 to 1", attack, 26.04, 27.6, "+2"},
        {"18.8% and 19.3%", share, 0.1875, 0.1934, "+0.5%"},
        {"1.4 before and after", plain, 1.4, 1.41, "+0.01"},
    };
    for (const Case& c : cases)
        EXPECT_EQ(DescribeGain(c.Kind, c.Now, c.Next), c.Gain) << c.Why;
}

} // namespace
} // namespace Corvane
