#pragma once

#include "abilities/attributes/ItemAttribute.h"
#include "abilities/buffs/BuffSetup.h"
#include "battle/BattleIds.h"
#include "framework/Condition.h"
#include "settings/SettingsCollection.h"

#include <array>

namespace Corvane {

/// An attack that another one sets off. With a condition it runs while that holds; with an attribute, while
/// its owner has it; with neither, always.
struct SubAttack {
    DESCRIBED(SubAttack)
    FIELD(AttackActionSettingId, AttackId); // none: there is no such attack
    FIELD(std::shared_ptr<Condition>, ActivateCondition);
    FIELD(AttributeSettingId, ActivateAttributeId);

    bool HasAction() const { return !AttackId.IsEmpty(); }
};

/// One way in which a combatant attacks.
class AttackActionSetting : public SettingObject {
    DESCRIBED(AttackActionSetting, SettingObject)
public:
    FIELD(ItemAttributes, m_Attributes);
    FIELD(std::vector<GenerateItemAttribute>, m_GeneratedAttributes); // from those of the attacker
    FIELD(std::vector<BuffSetup>, m_Buffs); // that its hits may leave
    FIELD(SubAttack, StartSubAttack);
    FIELD(SubAttack, HitSubAttack); // for each enemy hit
    FIELD(SubAttack, EndSubAttack); // when its projectile is gone
    FIELD(SubAttack, KillSubAttack);
    FIELD(SubAttack, CustomSubAttack); // started by the projectile at a moment of its own
    FIELD(bool, IsLeftToLuck) = false; // whom it meets is: nobody can tell before what it will do

    /// In the order of AttackMoment.
    std::array<const SubAttack*, 5> GetSubAttacks() const
    {
        return {&StartSubAttack, &HitSubAttack, &KillSubAttack, &EndSubAttack, &CustomSubAttack};
    }
};

class AttackActionSettingCollection final : public SettingsCollection<AttackActionSetting> {
    DESCRIBED(AttackActionSettingCollection, SettingsCollection<AttackActionSetting>)
};

} // namespace Corvane
