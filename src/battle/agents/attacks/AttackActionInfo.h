#pragma once

#include "abilities/attributes/AttributeAttackInfo.h"
#include "abilities/buffs/Buff.h"
#include "engine/objects/Handle.h"

namespace Corvane {

class GameAttackActionAgent;
class ProjectileAttackActionSetting;

/// Moments of an attack at which it may set off another one.
enum class AttackMoment { Start, Hit, Kill, End, Custom };

/// Where the attack that was set off begins.
struct SubAttackInfo {
    eng::Vec3 Position{0}, Forward{0, 0, 1};
    int ProtectedSpawnIndex = 0; // an enemy that it leaves out
};

/// One attack on its way to whatever it hits, with all that it does there. Lent by the attack-action service;
/// whoever created it gives it back.
class AttackActionInfo {
public:
    const ProjectileAttackActionSetting* Action = nullptr;
    int ActionGroupId = 0; // shared by an attack and all that it sets off
    bool IsManualAttack = false; // the player aimed it
    Corvane::AttackMetaData AttackMetaData; // of its last hit
    Corvane::AttributeAttackInfo AttributeAttackInfo;
    Corvane::BuffAttackInfo BuffAttackInfo;

    /// None when the attacker is gone: shots outlive who shot them.
    GameAttackActionAgent* AttackOwner() const { return m_OwnerLife.exists() ? m_Owner : nullptr; }
    void SetOwner(GameAttackActionAgent* owner);
    /// Lets the attacker set off what its settings say.
    void Tell(AttackMoment moment, const SubAttackInfo& info);

private:
    GameAttackActionAgent* m_Owner = nullptr;
    eng::Handle<const eng::LifeMark> m_OwnerLife;
};

} // namespace Corvane
