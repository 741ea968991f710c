#pragma once

#include "abilities/attributes/ItemAttribute.h"
#include "battle/BattleIds.h"
#include "settings/SettingsCollection.h"

namespace Corvane {

/// What a buff does to whom it is on, beside its attributes and ticks.
ENUMERATION(BuffActionType, None, // only its effect is seen
    KnockBack, SlowDown, Freeze, Stun, Root,
    HitParticle) // its effect is seen at each tick

/// One kind of buff: what an attack leaves on its target for a while.
class BuffSetting final : public SettingObject {
    DESCRIBED(BuffSetting, SettingObject)
public:
    FIELD(BuffActionType, m_ActionType) = BuffActionType::None;
    FIELD(ParticleSettingId, EffectId);
    FIELD(eng::Colour, Tint) { 0, 0, 0, 0 }; // of who is slowed or held by it; its alpha is the strength
    FIELD(AttributeSettingId, DefenseAttrId); // of the target: the share of the power that it resists
    FIELD(ItemAttributes, m_ItemAttributes); // the target has them while the buff lasts
};

class BuffSettingCollection final : public SettingsCollection<BuffSetting> {
    DESCRIBED(BuffSettingCollection, SettingsCollection<BuffSetting>)
};

} // namespace Corvane
