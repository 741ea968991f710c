/*
 * Ties an attack to its attacker through the attacker's life mark, so that a moment told after the
 * attacker is gone sets off nothing.
 */
#include "battle/agents/attacks/AttackActionInfo.h"

#include "battle/agents/attacks/AttackSequence.h"
#include "battle/agents/attacks/GameAttackActionAgent.h"

namespace Corvane {

void AttackActionInfo::SetOwner(GameAttackActionAgent* owner)
{
    m_Owner = owner;
    m_OwnerLife = owner ? &owner->lifeMark() : nullptr;
}

void AttackActionInfo::Tell(AttackMoment moment, const SubAttackInfo& info)
{
    if (GameAttackActionAgent* owner = AttackOwner())
        owner->Attacks().SetOff(moment, *this, info);
}

} // namespace Corvane
