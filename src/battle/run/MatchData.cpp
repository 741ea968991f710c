#include "battle/run/MatchData.h"

#include "engine/data/Json.h"

namespace Corvane {

std::string MatchData::GetMainWeapon() const
{
    return SpawnedWeaponAndHeroes.empty() ? "" : SpawnedWeaponAndHeroes.front();
}

std::string MatchData::GetSpawnedHeroesJson() const
{
    eng::Json heroes = eng::Json::object();
    for (size_t i = 1; i < SpawnedWeaponAndHeroes.size(); ++i) // the first is the weapon
        if (!SpawnedWeaponAndHeroes[i].empty())
            heroes["h" + std::to_string(heroes.members().size() + 1)] = SpawnedWeaponAndHeroes[i];
    return heroes.members().empty() ? "" : heroes.toText();
}

} // namespace Corvane
