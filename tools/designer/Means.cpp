/*
 * Sorts cards and battle damage by what they belong to: units by their card type, the wall, or the
 * commander. MeansOf looks at a card alone, while the two damage functions go through the entries
 * of BattleInformationService and add up those that match.
 */
#include "designer/Means.h"

#include "abilities/bonus/BonusAbilitySetting.h"
#include "abilities/bonus/CardTarget.h"
#include "battle/run/BattleInformationService.h"
#include "cards/CharacterSetting.h"
#include "castle/wall/WallSkinSetting.h"
#include "framework/IContext.h"

namespace Corvane {

namespace {

Means MeansOf(UnitCardType kind)
{
    switch (kind) {
    case UnitCardType::Weapon:
        return Means::Weapon;
    case UnitCardType::Hero:
        return Means::Heroes;
    case UnitCardType::Trap:
        return Means::Traps;
    default:
        return Means::All;
    }
}

} // namespace

Means MeansOf(const IContext& field, const BonusAbilitySetting& card)
{
    const CardTarget target = GetTarget(field, card);
    // The unit is asked for only if the card targets one. A card for the leader ends up as All,
    // since Means has no value for the commander.
    return target == CardTarget::Unit ? MeansOf(card.GetUnit()->m_CardType)
        : target == CardTarget::Wall  ? Means::Wall
                                      : Means::All;
}

DamageBySource DamageOfBattle(const IContext& field)
{
    DamageBySource damage{};
    for (const BattleDamageEntry& entry : field.Service<BattleInformationService>().GetSortedDamageInfo()) {
        // Picks the field to add to. Wall and commander come first, so that Unit is read only for
        // entries that are neither. A unit that is neither weapon nor trap counts among the
        // heroes.
        double& source = entry.Wall.IsValid(Report::Silent)  ? damage.Wall
            : entry.Character.IsValid(Report::Silent)        ? damage.Commander
            : entry.Unit->m_CardType == UnitCardType::Weapon ? damage.Weapon
            : entry.Unit->m_CardType == UnitCardType::Trap   ? damage.Traps
                                                             : damage.Heroes;
        source += static_cast<double>(entry.TotalDamage);
    }
    return damage;
}

int64_t DamageOfOwner(const BonusAbilitySetting* card, const IContext& field)
{
    // Without a card the target is empty and equals none of the three below, so each entry counts.
    // The same goes for a card with another target.
    const std::optional<CardTarget> target = card ? std::optional(GetTarget(field, *card)) : std::nullopt;
    int64_t damage = 0;
    for (const BattleDamageEntry& entry : field.Service<BattleInformationService>().GetSortedDamageInfo())
        if (target == CardTarget::Unit         ? entry.Unit == card->GetUnit()
                : target == CardTarget::Wall   ? entry.Wall.IsValid(Report::Silent)
                : target == CardTarget::Leader ? entry.Character.IsValid(Report::Silent)
                                               : true)
            damage += entry.TotalHits;
    return damage;
}

} // namespace Corvane
