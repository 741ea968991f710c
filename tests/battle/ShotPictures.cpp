#include "Pictures.h"
#include "battle/TestRange.h"
#include "battle/agents/attacks/AttackData.h"
#include "battle/agents/attacks/AttackSequence.h"
#include "battle/agents/projectiles/ProjectileManager.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/effects/ParticleManager.h"
#include "play/Album.h"

namespace Corvane {
namespace {

using eng::Vec3;

void AddCrowd(TestRange& range)
{
    const char* const Kinds[] = {"Brute", "Grunt", "Brute", "Shield Bearer"};
    for (int i = 0; i < 12; ++i)
        range.SpawnEnemy(Kinds[i % 4], {i * 37 % 17 - 8, 0, 15 + i * 1.5f});
}

/// Each of them in flight, and a little later: two pictures a shot, four shots a row.
void DrawAll(const std::filesystem::path& file, std::initializer_list<const char*> attacks)
{
    TestRange range;
    Album album({1080, 1920}, 3);
    auto& wall = range.Service<WallDefendedBase>().AttackActionAgent();
    EmptyAttackUnit nobody;
    for (const char* name : attacks) {
        AddCrowd(range);
        range.Advance(0.3);
        const auto attack = Named<AttackActionSettingId>("Gameplay/Attack Actions/" + std::string(name));
        wall.InitAdditionalAttack(attack);
        range.Game.WaitFor(range.Service<ProjectileManager>().AllocateProjectile(attack));
        range.Game.WaitFor(range.Service<ParticleManager>().AllocateAttack(attack));
        AttackData data;
        data.FirePosition = Vec3(0, 2, 1);
        wall.Attacks().Attack(attack, data, nobody);
        for (const double seconds : {0.45, 0.7}) {
            range.Advance(seconds);
            album.KeepSmall();
        }
        range.Service<ProjectileManager>().Clear(ProjectileManager::ClearCache::No);
        range.Service<AgentService>().ResetEnemiesOnly();
    }
    album.SaveSheet(file, 8);
}

/// Whoever came last into the game.
void DrawArsenal(const std::filesystem::path& file)
{
    TestRange range;
    const char* const Weapons[] = {"Bombard", "Burning Glass", "Stone Sling", "Lantern Girl"};
    for (int i = 0; i < 4; ++i)
        range.SpawnUnit(Weapons[i], {-7 + static_cast<float>(i) * 4.6f, 4.2f, -0.5f});
    const char* const Traps[] = {"Snare", "Oil Pool", "Scarecrow", "Hungry Flower", "Whirl Gate"};
    for (int i = 0; i < 5; ++i)
        range.SpawnUnit(
            Traps[i], {-7.2f + static_cast<float>(i) * 3.6f, 0, 10 + static_cast<float>(i % 2) * 3});
    AddCrowd(range);
    range.Advance(2.2);
    range.Game.TakePicture(file);
}

const pictures::Register All{{"range-arsenal", DrawArsenal},
    {"range-shots",
        [](auto& file) {
            DrawAll(file,
                {"Ice Shard", "Sky Strike", "Thrown Net", "Wall of Light", "Sundial", "Sun Ray",
                    "Reflected Beam", "Deep Crack", "Whirlwind", "Small Whirl", "Cold Whirl",
                    "Lantern Ghost"});
        }},
    {"range-more-shots", [](auto& file) {
         DrawAll(file,
             {"Boulder", "Boulder Burst", "Bomb", "Bomb Blast", "Rolling Log", "Chained Ball", "Iron Ball",
                 "Cold Bar", "Charged Ground", "Stubble Field", "Split Arrow", "Mortar Stone", "Mortar Burst",
                 "Fire Arrow", "Oil Fire"});
     }}};

} // namespace
} // namespace Corvane
