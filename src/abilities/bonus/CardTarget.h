#pragma once

namespace Corvane {

class BonusAbilitySetting;
class IContext;

/// Whom a card of a run makes stronger, or weaker.
enum class CardTarget {
    Unit, // its own, which it may bring
    Side, // all weapons and heroes
    Leader,
    Wall,
    Enemies
};
CardTarget GetTarget(const IContext& context, const BonusAbilitySetting& card);
/// For the wall or against enemies: none of those who fight is stronger by it.
bool IsForField(const IContext& context, const BonusAbilitySetting& card);

} // namespace Corvane
