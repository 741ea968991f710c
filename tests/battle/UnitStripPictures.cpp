/*
 * Films the units of one card type, one after another, as a crowd comes at them, and saves the
 * strips as one sheet. All of them share a single range and camera view. A unit gets two rows of
 * frames; then projectiles, units and enemies are removed and the agents are made ready for the
 * next one.
 */
#include "Pictures.h"
#include "battle/RangeFilm.h"
#include "battle/agents/projectiles/ProjectileManager.h"
#include "cards/BaseUnitSetting.h"
#include "settings/SettingsManager.h"

namespace Corvane {
namespace {

using eng::Vec3;

/// What each of that kind does when a crowd comes.
void DrawUnits(const std::filesystem::path& file, UnitCardType kind, Vec3 place, float crowdAt)
{
    RangeFilm film(2);
    auto& agents = film.Range.Service<AgentService>();
    film.LookAt({0, 0, 12}, {240, 440});
    for (const UnitSettingId& unit : SettingsManager::Get<UnitsSettingCollection>()->GetAllSettingIds()) {
        if (unit->m_CardType != kind)
            continue;
        film.Range.SpawnUnit(unit->GetName().c_str(), place);
        const char* const Kinds[] = {"Grunt", "Brute", "Runner"};
        for (int i = 0; i < 9; ++i)
            film.Range.SpawnEnemy(Kinds[i % 3], {i * 5 % 7 - 3, 0, crowdAt + static_cast<float>(i)});
        film.Row(0.06);
        film.Row(0.06);
        // Without this, shots still in flight would show up in the next unit's strip. GameplayEnd
        // then clears the field, and PrepareGameplay has to follow before anything is spawned
        // again.
        film.Range.Service<ProjectileManager>().Clear(ProjectileManager::ClearCache::No);
        agents.GameplayEnd();
        agents.PrepareGameplay();
    }
    film.Album.SaveSheet(file, RangeFilm::Columns);
}

// Weapons and heroes stand on the wall, 4.2 high, and the crowd starts at 15. Traps lie on the
// ground at 11 with the crowd at 14, close enough to reach them while the film runs.
const pictures::Register All{
    {"strip-weapons", [](auto& file) { DrawUnits(file, UnitCardType::Weapon, {0, 4.2f, -0.5f}, 15); }},
    {"strip-heroes", [](auto& file) { DrawUnits(file, UnitCardType::Hero, {0, 4.2f, -0.5f}, 15); }},
    {"strip-traps", [](auto& file) { DrawUnits(file, UnitCardType::Trap, {0, 0, 11}, 14); }}};

} // namespace
} // namespace Corvane
