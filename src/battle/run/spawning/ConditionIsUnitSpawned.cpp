#include "abilities/bonus/IUnitOnField.h"
#include "battle/agents/AgentService.h"
#include "framework/Condition.h"

namespace Corvane {

/// Whether that weapon, hero or trap stands on the field of the present run.
class ConditionIsUnitSpawned final : public Condition, public IUnitOnField {
    DESCRIBED(ConditionIsUnitSpawned, Condition)
    FIELD(UnitSettingId, m_UnitId);
    FIELD(bool, m_IsSpawned) = true;

    UnitSettingId GetUnitOnField() const override { return m_IsSpawned ? m_UnitId : UnitSettingId(); }
    bool Holds(const IContext& context) const override
    {
        const auto* agents = InScene<AgentService>(context); // none outside battles
        return (agents && agents->IsUnitSpawned(m_UnitId)) == m_IsSpawned;
    }
};

} // namespace Corvane
