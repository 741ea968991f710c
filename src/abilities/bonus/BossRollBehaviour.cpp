#include "abilities/bonus/BonusRollBehaviourSetting.h"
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

    std::shared_ptr<BonusAbilityRollData> MakeRoll() override
    {
        const Filter filter = m_Setting.ExclusiveCardsEnabled
            ? [](const BonusAbilitySetting&) { return true; }
            : [](const BonusAbilitySetting& card) { return !card.IsExclusive; };
        auto roll = std::make_shared<BonusAbilityRollData>();
        BonusAbilities available = AllCards();
        for (int i = 0; i < m_Setting.CardCount; ++i)
            if (!RollOne(available, roll->RolledItems, filter))
                break;
        roll->SecondCardPrice = m_Setting.SecondCardPrice;
        return roll;
    }

private:
    const BossRollBehaviourSetting& m_Setting;
};

std::unique_ptr<RollBehaviour> BossRollBehaviourSetting::CreateBonusRollBehaviour(
    IContext& context, RollSession) const
{
    return std::make_unique<BossRollBehaviour>(*this, context);
}

} // namespace Corvane
