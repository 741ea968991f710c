#include "abilities/bonus/BonusAbilitySetting.h"
#include "abilities/bonus/ICardEffects.h"
#include "settings/attacks/AttackActionSetting.h"

namespace Corvane {

/// Lets an attack act on the wall at once: mending it, for one.
class BonusAbilityAttackItem final : public BonusAbilitySetting {
    DESCRIBED(BonusAbilityAttackItem, BonusAbilitySetting)
    FIELD(AttackActionSettingId, AttackActionId);

    BonusAbilitySettingType GetSettingType() const override { return BonusAbilitySettingType::AttackItem; }

    std::string GetEffectText(int) const override
    {
        std::vector<std::string> values;
        for (const ItemAttribute& item : AttackActionId->m_Attributes)
            values.push_back(item.Sid->FormatData(item.Sid->GetDisplayPower(item.V), 1, {}));
        return m_Description.Fill(std::vector<eng::FormatValue>(values.begin(), values.end()));
    }

    eng::Task<> UseAbility(IContext& context) const override
    {
        return context.Services().Require<ICardEffects>()->HitWall(AttackActionId);
    }
};

} // namespace Corvane
