#include "game/scenes/GameScene.h"

namespace Corvane {

namespace {

constexpr std::string_view BetweenBattles[] = {
    "DefaultScreenHolder",
    "FlyOverLoaderService",
    "ClickParticleWidget",
    "CardForecast",
};

} // namespace

/// Open when the game starts, until the first scenery is shown.
class InitScene final : public GameScene {
    DESCRIBED(InitScene, GameScene)
    std::span<const std::string_view> Services() const override
    {
        static constexpr std::string_view services[] = {"DefaultScreenHolder"};
        return services;
    }
};

/// The hub, with all that players do between battles.
class MainScene final : public GameScene {
    DESCRIBED(MainScene, GameScene)
    std::span<const std::string_view> Services() const override { return BetweenBattles; }
};

class WorldMapScene final : public GameScene {
    DESCRIBED(WorldMapScene, GameScene)
    std::span<const std::string_view> Services() const override { return BetweenBattles; }
};

/// The field and the castle wall: hosts a run.
class GameplayScene final : public GameScene {
    DESCRIBED(GameplayScene, GameScene)
    std::span<const std::string_view> Services() const override
    {
        static constexpr std::string_view services[] = {
            "DefaultScreenHolder",
            "WallDefendedBase",
            "ArenaSpawner",
            "UnitSpawnService",
            "EnemySpawnService",
            "FieldDescription",
            "GameplayLightManager",
            "ParticleManager",
            "ProjectileManager",
            "AgentService",
            "TargetCastService",
            "EnemyLeaderService",
            "GameplayService",
            "BonusAbilityService",
            "RunCards",
            "CardForecast",
            "CardLedger",
            "BattleInformationService",
        };
        return services;
    }
};

} // namespace Corvane
