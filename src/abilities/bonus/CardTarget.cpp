/*
 * Tells whom a card acts on by a fixed order of tests, where the first match wins: its unit, its
 * leader, then the attribute group of its bonuses. IsForField builds on that result.
 */
#include "abilities/bonus/CardTarget.h"

#include "abilities/bonus/BonusAbilityAttributes.h"
#include "battle/GameplayCommonSetting.h"
#include "castle/wall/WallSkinSetting.h"
#include "framework/IContext.h"

namespace Corvane {

CardTarget GetTarget(const IContext& context, const BonusAbilitySetting& card)
{
    const auto* bonuses = eng::as<const BonusAbilityAttributes>(&card);
    if (!card.GetUnit().IsEmpty())
        return CardTarget::Unit;
    if (!bonuses)
        return CardTarget::Wall; // it's mended
    if (!bonuses->m_Leader.IsEmpty())
        return CardTarget::Leader;
    // Groups are compared only here, after unit and leader, so a card that names either never
    // counts as one for the whole side.
    if (bonuses->m_GroupId == context.Settings<GameplayCommonSetting>().PlayerGroupId)
        return CardTarget::Side;
    // A wall skin has two groups, and either makes the card one for the wall. A group that matches
    // nothing falls to the enemies.
    const bool isOfWall = std::ranges::any_of(
        context.Settings<WallSkinSettingCollection>().m_WallSkinSettingsId, [&](const auto& wall) {
            return bonuses->m_GroupId == wall->AttributeData.AttributeGroupId
                || bonuses->m_GroupId == wall->m_SubAttributeGroupId;
        });
    return isOfWall ? CardTarget::Wall : CardTarget::Enemies;
}

bool IsForField(const IContext& context, const BonusAbilitySetting& card)
{
    const CardTarget target = GetTarget(context, card);
    return target == CardTarget::Wall || target == CardTarget::Enemies;
}

} // namespace Corvane
