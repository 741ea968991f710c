/*
 * Draws contact sheets of projectile attacks and blasts, and one picture of weapons and traps, on
 * a simulated battlefield. Each drawing function builds its own TestRange, puts a crowd in front
 * of the wall, steps time by hand and hands the frames to an Album or takes a picture. Within a
 * sheet one range serves several subjects in turn, so projectiles and enemies must be cleared
 * before the next one starts. The table at the end ties picture names to these functions.
 */
#include "Pictures.h"
#include "battle/TestRange.h"
#include "battle/agents/attacks/AttackData.h"
#include "battle/agents/attacks/AttackSequence.h"
#include "battle/agents/projectiles/ProjectileManager.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/effects/ParticleManager.h"
#include "designer/Album.h"
#include "settings/SettingsManager.h"

namespace Corvane {
namespace {

using eng::Vec3;

// The x values go round in steps of 3, since 37 % 17 is 3: -8, -5, -2, 1, 4, 7, -7 and so on. As
// 17 is prime, the 12 enemies get 12 different places between -8 and 8, while z grows from 15 to
// 31.5.
void AddCrowd(TestRange& range)
{
    const char* const Kinds[] = {"Brute", "Grunt", "Brute", "Shield Bearer"};
    for (int i = 0; i < 12; ++i)
        range.SpawnEnemy(Kinds[i % 4], {i * 37 % 17 - 8, 0, 15 + i * 1.5f});
}

/// All whose shots one sees: the player's, his traps' and the enemies'.
std::vector<AttackActionSettingId> AllShots()
{
    std::vector<AttackActionSettingId> shots;
    for (const auto& id : SettingsManager::Get<AttackActionSettingCollection>()->GetAllSettingIds()) {
        // The cast yields null for attacks of other types, which drops them here together with
        // those that have no visual.
        const auto* attack = dynamic_cast<const ProjectileAttackActionSetting*>(&*id);
        if (attack && !attack->Visual.isEmpty())
            shots.push_back(id);
    }
    return shots;
}

/// Some of them: just cast, in flight, and a moment after the end. Two shots a row.
void DrawShots(const std::filesystem::path& file, size_t page)
{
    constexpr size_t OnPage = 8;
    TestRange range;
    Album album({1080, 1920}, 3);
    auto& wall = range.Service<WallDefendedBase>().AttackActionAgent();
    auto& projectiles = range.Service<ProjectileManager>();
    EmptyAttackUnit nobody;
    const std::vector<AttackActionSettingId> shots = AllShots();
    // Page 1 takes shots 8 to 15. The upper bound is cut to the number of shots, so the last page
    // may be shorter, and a page past the end draws no shot.
    for (size_t i = page * OnPage; i < std::min((page + 1) * OnPage, shots.size()); ++i) {
        AddCrowd(range);
        range.Advance(0.3);
        wall.InitAdditionalAttack(shots[i]);
        // Both waits come before the attack, so that the projectile and its particles are loaded
        // when it is cast and loading takes no time out of the pictures.
        range.Game.WaitFor(projectiles.AllocateProjectile(shots[i]));
        range.Game.WaitFor(range.Service<ParticleManager>().AllocateAttack(shots[i]));
        AttackData data;
        data.FirePosition = Vec3(0, 2, 7);
        wall.Attacks().Attack(shots[i], data, nobody);
        // The steps add up: the pictures show 0.2 and 0.7 seconds after the cast.
        for (const double seconds : {0.2, 0.5}) {
            range.Advance(seconds);
            album.KeepSmall();
        }
        constexpr int Longest = 30; // tenths of a second
        // Ends early once no projectile is left. One that stays gets at most 3 more seconds, so
        // the loop ends for lasting shots too.
        for (int tenth = 0; tenth < Longest && projectiles.Count() > 0; ++tenth)
            range.Advance(0.1);
        album.KeepSmall();
        projectiles.Clear(ProjectileManager::ClearCache::No);
        range.Service<AgentService>().ResetEnemiesOnly();
    }
    album.SaveSheet(file, 6);
}

/// From their first frame to their last, one in each row.
void DrawBlasts(const std::filesystem::path& file)
{
    constexpr int Frames = 6;
    TestRange range;
    Album album({1080, 1920}, Frames);
    for (const char* name : {"Particles/Blast", "Particles/Mine Blast"}) {
        const auto particle = Named<ParticleSettingId>(name);
        AddCrowd(range);
        range.Game.WaitFor(range.Service<ParticleManager>().Allocate({particle}));
        range.Service<ParticleManager>().Spawn(particle, {0, 0, 14}, {1, 0, 0, 0}, 1);
        for (int frame = 0; frame < Frames; ++frame) {
            range.Advance(0.06);
            album.KeepSmall();
        }
        range.Service<AgentService>().ResetEnemiesOnly();
    }
    // As many columns as frames, so a blast fills exactly one row, from 0.06 to 0.36 seconds.
    album.SaveSheet(file, Frames);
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

// The lambdas fix the page, because a registered function gets nothing but the file. Seven pages
// of 8 hold the shots 0 to 55.
const pictures::Register All{{"range-arsenal", DrawArsenal}, {"range-blasts", DrawBlasts},
    {"range-shots-1", [](auto& file) { DrawShots(file, 0); }},
    {"range-shots-2", [](auto& file) { DrawShots(file, 1); }},
    {"range-shots-3", [](auto& file) { DrawShots(file, 2); }},
    {"range-shots-4", [](auto& file) { DrawShots(file, 3); }},
    {"range-shots-5", [](auto& file) { DrawShots(file, 4); }},
    {"range-shots-6", [](auto& file) { DrawShots(file, 5); }},
    {"range-shots-7", [](auto& file) { DrawShots(file, 6); }}};

} // namespace
} // namespace Corvane
