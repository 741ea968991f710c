#include "designer/Means.h"

#include "abilities/bonus/BonusAbilityAttributes.h"
#include "battle/run/BattleInformationService.h"
#include "cards/CharacterSetting.h"
#include "castle/wall/WallSkinSetting.h"
#include "designer/GameData.h"
#include "framework/IContext.h"
#include "settings/SettingsManager.h"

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

bool ChangesOnly(const BonusAbilityAttributes& card, std::string_view attribute)
{
    return std::ranges::all_of(card.m_AttributeBonusProviders, [&](const AttributeBonusProvider& provider) {
        return std::ranges::all_of(
            provider.Attrs, [&](const ItemAttribute& item) { return item.Sid->GetName() == attribute; });
    });
}

} // namespace

Means MeansOf(const BonusAbilitySetting& card)
{
    if (const UnitSettingId unit = card.GetUnit(); unit.IsValid())
        return MeansOf(unit->m_CardType);
    if (card.GetSettingType() == BonusAbilitySettingType::AttackItem)
        return Means::Wall; // it mends
    const auto wall = Named<AttributeGroupId>("AttributeSystem/Common#Wall"),
               wallWeapons = Named<AttributeGroupId>("AttributeSystem/Common#Wall Weapons");
    const auto* bonus = dynamic_cast<const BonusAbilityAttributes*>(&card);
    return bonus && (bonus->m_GroupId == wall || bonus->m_GroupId == wallWeapons) ? Means::Wall : Means::All;
}

DamageBySource DamageOfBattle(const IContext& field)
{
    DamageBySource damage{};
    for (const BattleDamageEntry& entry : field.Service<BattleInformationService>().GetSortedDamageInfo()) {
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
    const UnitSettingId unit = card ? card->GetUnit() : UnitSettingId();
    const bool isOfWall = card && MeansOf(*card) == Means::Wall;
    const auto* bonus = dynamic_cast<const BonusAbilityAttributes*>(card);
    const bool isOfCommander = bonus && ChangesOnly(*bonus, "Net Charge Bonus");
    int64_t damage = 0;
    for (const BattleDamageEntry& entry : field.Service<BattleInformationService>().GetSortedDamageInfo())
        if (unit.IsValid()      ? entry.Unit == unit
                : isOfWall      ? entry.Wall.IsValid(Report::Silent)
                : isOfCommander ? entry.Character.IsValid(Report::Silent)
                                : true)
            damage += entry.TotalHits;
    return damage;
}

} // namespace Corvane
