/*
 * Builds small condition trees from short patterns and checks what they evaluate to and how they
 * print themselves.
 */
#include "framework/Condition.h"
#include "framework/Context.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

std::unique_ptr<Condition> Make(std::string_view pattern)
{
    // "A" and "O" open a group that runs to the next ")"; "t" and "f" are leaves, "0" a missing one
    if (pattern == "t")
        return std::make_unique<TrueCondition>();
    if (pattern == "f")
        return std::make_unique<FalseCondition>();
    if (pattern == "0")
        return nullptr;
    // The cast gives both branches one type, as the two unique_ptr types have none in common.
    // Whatever isn't "A" becomes an OR group here.
    auto group = pattern[0] == 'A' ? std::unique_ptr<ConditionGroup>(std::make_unique<ANDCondition>())
                                   : std::make_unique<ORCondition>();
    for (const char leaf : pattern.substr(1))
        group->m_Operands.push_back(Make({&leaf, 1}));
    return group;
}

TEST(Condition, GroupsSkipMissingOperandsAndAreTrueWhenEmpty)
{
    // In "O0f" the missing operand is skipped and the false one decides; in "O0" nothing is left
    // after skipping, so the group counts as empty and is true.
    const std::pair<const char*, bool> cases[] = {{"A", true}, {"O", true}, {"A0", true}, {"O0", true},
        {"O0f", false}, {"A0t", true}, {"Atf", false}, {"Oft", true}};
    for (const auto& [pattern, expected] : cases)
        EXPECT_EQ(Make(pattern)->Holds(Context()), expected) << pattern;
}

TEST(Condition, TellsItsTree)
{
    const auto tree = Make("Atf");
    EXPECT_EQ(tree->DEBUG_GetConditionInfo(Context()),
        "  └ANDCondition: False\n  │  └TrueCondition: True\n  │  └FalseCondition: False");
}

} // namespace
} // namespace Corvane
