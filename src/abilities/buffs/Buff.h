#pragma once

#include "abilities/attributes/AttributeProvider.h"
#include "engine/base/Maths.h"

namespace Corvane {

class AttributeAttackInfo;
class BuffSetting;
struct BuffSetup;

/// Where and from where a hit came, and whose it was.
struct AttackMetaData {
    eng::Vec3 Position{0}, Direction{0};
    eng::Guid Owner{}; // of the attacker's settings
};

/// A buff with its figures: as an attack carries it, or active on a target. Lent by the buff service.
struct Buff {
    const BuffSetting* Kind = nullptr;
    float Chance = 0;
    int HitCount = 0; // ticks that are left
    float HitInterval = 0, HitIntervalTimer = 0; // seconds
    bool HasAction = false;
    float ActionPower = 0; // before the target's defence
    AttributeAttackInfo* AttackInfo = nullptr; // what each tick does; none: nothing
    std::vector<AttackItem::Entry> Attributes; // that the target has while it is active
};

/// The buffs that one attack carries.
using BuffAttackInfo = std::vector<Buff*>;

/// A buff as one combatant can apply it: the setup is shared, the attack has this combatant's power.
struct BuffItem {
    const BuffSetup* Setup;
    AttackItem Attack;
};

} // namespace Corvane
