#pragma once

#include "framework/UsesContext.h"

#include <vector>

namespace Corvane {

class EmpireEventBehaviour;
class EmpireEventSetting;

/// Knows the places of the empire that need help, and finds room for them on its map.
class EmpireEventsService final : public UsesContext {
public:
    std::vector<EmpireEventBehaviour*> GetActiveEmpireEvents() const; // in the order in which they began
    /// Where on the map it may stand, best on land that it likes. -1, and a report: all places are taken.
    int GetPointId(const EmpireEventSetting& event) const;

    bool IsReviveAvailable() const; // in this battle
    void ResetRevivePrice(); // before the next one
};

} // namespace Corvane
