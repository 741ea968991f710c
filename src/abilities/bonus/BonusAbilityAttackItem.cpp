#include "abilities/bonus/BonusAbilitySetting.h"
#include "abilities/bonus/ICardEffects.h"
#include "battle/agents/attacks/AttackActionSetting.h"

namespace Corvane {

/// Lets an attack act on the wall at once: mending it, for one.
class BonusAbilityAttackItem final : public BonusAbilitySetting {
    DESCRIBED(BonusAbilityAttackItem, BonusAbilitySetting)
    FIELD(AttackActionSettingId, AttackActionId);

    BonusAbilitySettingType GetSettingType() const override { return BonusAbilitySettingType::AttackItem; }

    ItemAttributes GetShownAttributes(int) const override { return AttackActionId->m_Attributes; }

    eng::Task<> UseAbility(IContext& context) const override
    {
        return context.Service<ICardEffects>().HitWall(AttackActionId);
    }
};

} // namespace Corvane
