#include "game/GameServices.h"

#include "framework/RegisterService.h"

#include <gtest/gtest.h>

#include <set>

namespace Corvane {
namespace {

using Names = std::set<std::string, std::less<>>;

/// A misspelt or renamed service would be missing.
TEST(GameServices, AreAllThere)
{
    Names missing;
    for (const std::string_view row : GameServices())
        if (!AllServiceMakers().contains(row))
            missing.emplace(row);
    EXPECT_EQ(missing, Names());
}

TEST(GameServices, HoldAllThatRegisterButThoseOfScenes)
{
    const Names ofScenes = {
        "AgentService",
        "BattleInformationService",
        "BonusAbilityService",
        "EnemyLeaderService",
        "FlyOverLoaderService",
        "GameplayService",
        "ParticleManager",
        "ProjectileManager",
        "RunCards",
        "TargetCastService",
    };
    Names others;
    for (const auto& [name, maker] : AllServiceMakers())
        others.insert(name);
    for (const std::string_view row : GameServices())
        others.erase(std::string(row));
    EXPECT_EQ(others, ofScenes);
}

} // namespace
} // namespace Corvane
