#include "cards/SideStrength.h"

#include "abilities/attributes/AttributeSystemService.h"
#include "cards/CardService.h"
#include "cards/DamageASecond.h"
#include "castle/wall/WallSkinService.h"
#include "framework/IContext.h"

#include <numeric>

namespace Corvane {

SideStrength SideStrength::Measure(IContext& context, const SideRise& rise)
{
    constexpr size_t Places = 4; // for heroes, on a wall; the strongest are there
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
    std::vector<double> heroes;
    for (const int uid : cards.GetCompleteCardList(UnitCardType::Hero, CardService::Unlocked::Only))
        heroes.push_back(damageOf(uid));
    std::ranges::sort(heroes, std::ranges::greater());
    heroes.resize(std::min(heroes.size(), Places));
    auto& walls = context.Service<WallSkinService>();
    const WallSkinSettingsId wall = walls.GetEquipped();
    const double health = wall.IsEmpty()
        ? 0
        : walls.GetAttributePower(wall, wall->m_HealthAttribute.Sid, walls.GetWallLevel());
    return {damageOf(cards.GetEquipped()), std::accumulate(heroes.begin(), heroes.end(), 0.),
        health + rise.WallHealth};
}

double SideStrength::GainOver(const SideStrength& before) const
{
    return 0.5 * GainOf(before.Weapon, Weapon) + 0.35 * GainOf(before.Heroes, Heroes)
        + 0.4 * GainOf(before.Wall, Wall);
}

} // namespace Corvane
