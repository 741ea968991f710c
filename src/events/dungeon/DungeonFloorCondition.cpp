#include "events/IEventeryService.h"
#include "events/dungeon/DungeonEventBehaviour.h"
#include "framework/ConditionCompare.h"

namespace Corvane {

/// How deep the player is in a dungeon that is open.
class DungeonFloorCondition final : public Condition {
    DESCRIBED(DungeonFloorCondition, Condition)
    FIELD(EventeryEventSettingId, m_DungeonSettingId);
    FIELD(ConditionCompare, m_Compare, eng::storedAs("C")) = ConditionCompare::Smaller;
    FIELD(int, m_Floor, eng::storedAs("L")) = 0; // the floor, from 1

    bool Holds(const IContext& context) const override
    {
        const auto* dungeon
            = context.Service<IEventeryService>().GetBehaviour<DungeonEventBehaviour>(m_DungeonSettingId);
        return dungeon && Compare(m_Compare, dungeon->GetFloorNumber(), m_Floor);
    }
};

} // namespace Corvane
