/*
 * Draws up to CardCount cards for the choice after a boss and names the product that pays for a
 * second one. It never reports a choice as due: BonusAbilityService keeps that flag and starts the
 * roll.
 */
#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/RollBehaviour.h"

namespace Corvane {

/// After a boss has fallen; the service knows when.
class BossRollBehaviour final : public RollBehaviour {
public:
    BossRollBehaviour(const BossRollBehaviourSetting& setting, IContext& context)
        : RollBehaviour(setting, context)
        , m_Setting(setting)
    {
    }
    bool ShouldSwitchToRollState() const override { return false; }

private:
    BonusAbilities RollItems() override
    {
        const Filter filter = m_Setting.ExclusiveCardsEnabled
            ? [](const BonusAbilitySetting&) { return true; }
            : [](const BonusAbilitySetting& card) { return !card.IsExclusive; };
        BonusAbilities available = AllCards(), offer;
        // Ends early when RollOne finds no further card, so the offer may be shorter or empty.
        // Each hero is reserved before the next draw, so conditions asked there count it: after
        // two hero cards the number is up by two.
        for (int i = 0; i < m_Setting.CardCount && RollOne(available, offer, filter); ++i)
            if (offer.back()->UsesHeroSlot())
                ++Service().ReservedHeroSlots; // the player may take several of these cards
        return offer;
    }

    void SetOffers(BonusAbilityRollData& roll) const override
    {
        roll.SecondCardProduct = m_Setting.SecondCardProduct;
    }

    const BossRollBehaviourSetting& m_Setting;
};

std::unique_ptr<RollBehaviour> BossRollBehaviourSetting::CreateBonusRollBehaviour(
    IContext& context, RollSession) const
{
    return std::make_unique<BossRollBehaviour>(*this, context);
}

} // namespace Corvane
