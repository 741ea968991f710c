/*
 * Puts the same switchable condition into two wrappers, one of which saves that it was true. When
 * the condition turns false again, only the other one may follow it.
 */
#include "TestGame.h"
#include "ui/conditions/ConditionWrapperService.h"

namespace Corvane {
namespace {

struct Rain final : Condition {
    bool Holds(const IContext&) const override { return Falls; }
    // Shared by both conditions, so they turn together.
    static inline bool Falls = false;
};

TEST(ConditionWrappers, MayStayTrue)
{
    TestGame game;
    auto& all = game.Settings<ConditionWrapperSettingCollection>();
    auto& now = game.Add<ConditionWrapperSetting>("Now", all);
    auto& ever = game.Add<ConditionWrapperSetting>("Ever", all);
    now.m_Condition = std::make_unique<Rain>();
    ever.m_Condition = std::make_unique<Rain>();
    ever.m_SaveAsTrue = true;
    const auto& service = game.Service<ConditionWrapperService>();
    Rain::Falls = true;
    game.Advance(5); // slow updates look at it
    EXPECT_TRUE(service.IsTrue(now) && service.IsTrue(ever));
    Rain::Falls = false;
    // No time passes in between: the plain wrapper must not answer with an old result.
    EXPECT_FALSE(service.IsTrue(now));
    EXPECT_TRUE(service.IsTrue(ever));
}

} // namespace
} // namespace Corvane
