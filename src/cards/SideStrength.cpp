#include "cards/SideStrength.h"

#include "abilities/attributes/AttributeSystemService.h"
#include "cards/CardService.h"
#include "cards/DamageASecond.h"
#include "castle/wall/WallSkinService.h"
#include "framework/IContext.h"

#include <cmath>

namespace Corvane {

SideStrength SideStrength::Measure(IContext& context, const SideRise& rise)
{
    constexpr size_t Places = 4; // for heroes, on a wall; cards offer any of them
    auto& system = context.Service<AttributeSystemService>();
    if (rise.Bonus.Group().IsValid())
        system.RegisterProvider(rise.Bonus);
    const eng::Subscription onlyHere([&] { system.UnRegisterProvider(rise.Bonus); });

    auto& cards = context.Service<CardService>();
    const auto damageOf = [&](int uid) {
        const UnitInventoryItem* card = cards.GetCard(uid);
        const int levelsAbove = card && cards.GetUnitSettingsID(uid) == rise.Card;
        return card ? GetDamageASecond(context, *card, levelsAbove) : 0;
    };
    const auto heroes = cards.GetCompleteCardList(UnitCardType::Hero, CardService::Unlocked::Only);
    double heroesDamage = 0;
    for (const int uid : heroes)
        heroesDamage += damageOf(uid);
    if (heroes.size() > Places)
        heroesDamage *= static_cast<double>(Places) / static_cast<double>(heroes.size());
    int trapCount = 0;
    double trapRoots = 0; // some kill with one bite: the usual mean would be theirs alone
    for (const int uid : cards.GetCompleteCardList(UnitCardType::Trap, CardService::Unlocked::Only))
        if (const double damage = damageOf(uid); damage > 0) {
            trapRoots += std::sqrt(damage);
            ++trapCount;
        }
    const double typicalTrap = trapCount > 0 ? std::pow(trapRoots / trapCount, 2) : 0;
    auto& walls = context.Service<WallSkinService>();
    const WallSkinSettingsId wall = walls.GetEquipped();
    const double health = wall.IsEmpty()
        ? 0
        : walls.GetAttributePower(wall, wall->m_HealthAttribute.Sid, walls.GetWallLevel() + rise.WallLevels);
    return {damageOf(cards.GetEquipped()), heroesDamage, typicalTrap, health + rise.WallHealth};
}

double SideStrength::GainOver(const SideStrength& before) const
{
    return 0.5 * GainOf(before.Weapon, Weapon) + 0.35 * GainOf(before.Heroes, Heroes)
        + 0.15 * GainOf(before.Traps, Traps) + 0.4 * GainOf(before.Wall, Wall);
}

} // namespace Corvane
