#pragma once

#include <cstdint>
#include <string_view>
#include <utility>

namespace Corvane {

class BonusAbilitySetting;
class IContext;

/// By what players win: what they put coins and cards into before anything else. All: into each alike.
enum class Means { All, Weapon, Heroes, Traps, Wall };

inline constexpr std::pair<Means, std::string_view> AllMeans[] = {{Means::All, "all"},
    {Means::Weapon, "weapon"}, {Means::Heroes, "heroes"}, {Means::Traps, "traps"}, {Means::Wall, "wall"}};

/// Which of them a card of a run makes stronger. All: more than one, or the enemies are weaker.
Means MeansOf(const IContext& field, const BonusAbilitySetting& card);

/// What each has done in a battle, its traps and its commander among them.
struct DamageBySource {
    double Weapon, Heroes, Traps, Wall, Commander;
    double Sum() const { return Weapon + Heroes + Traps + Wall + Commander; }
};
DamageBySource DamageOfBattle(const IContext& field);
/// By the strength of their hits: that of the unit, the wall or whoever else the card makes stronger. Without
/// a card everybody's.
int64_t DamageOfOwner(const BonusAbilitySetting* card, const IContext& field);

} // namespace Corvane
