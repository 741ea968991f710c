/*
 * Compares the table of game services with the makers that have registered, in both directions,
 * and then starts the game with the services in shuffled order.
 */
#include "game/GameServices.h"

#include "framework/RegisterService.h"
#include "play/Player.h"

#include <random>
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
    // A new service has to be named in the table or here, or this test fails; so does one listed
    // here that no longer registers.
    const Names ofScenes = {
        "AgentService",
        "BattleInformationService",
        "BonusAbilityService",
        "CardForecast",
        "CardLedger",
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

/// But for the first six and the last: the table tells why.
TEST(GameServices, StartInAnyOrder)
{
    const ServiceMakers makers = AllServiceMakers();
    // The makers are shared by the whole program, so they are put back however the test ends.
    const eng::Subscription atEnd([&] { AllServiceMakers() = makers; });
    const std::vector<std::string_view> rows(GameServices().begin(), GameServices().end());
    for (const unsigned seed : {1u, 2u}) {
        SCOPED_TRACE(seed);
        std::vector<std::string_view> shuffled = rows;
        // Leaves the first six and the last in place.
        std::shuffle(shuffled.begin() + 6, shuffled.end() - 1, std::mt19937(seed));
        // The table keeps its order; the makers behind its names change places. They are read from
        // the copy: swapping A and B within the live map would give A the maker of B, and then B
        // the same one again.
        for (size_t i = 0; i < rows.size(); ++i)
            AllServiceMakers().find(rows[i])->second = makers.find(shuffled[i])->second;
        Player player;
        player.HasWon(13);
        // Each order has to hold for a first start and for a second one after some progress.
        player.CloseGame();
        player.OpenGame();
        player.WaitForFirstScenery();
        player.Wait(3);
        EXPECT_EQ(player.Errors, "");
    }
}

} // namespace
} // namespace Corvane
