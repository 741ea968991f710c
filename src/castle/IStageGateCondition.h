#pragma once

#include "castle/CastleIds.h"
#include "core/Locatable.h"

namespace Corvane {

/// Conditions that wait for a stage of the campaign to open.
class IStageGateCondition : public virtual Locatable {
public:
    virtual StageSettingId GetRequiredStage() const = 0; // empty: it waits for something else
};

} // namespace Corvane
