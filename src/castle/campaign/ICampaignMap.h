#pragma once

#include "engine/tasks/Task.h"

namespace Corvane {

/// The map of the campaign on the hub, while it is shown: it plays what the last run has changed.
class ICampaignMap {
public:
    virtual eng::Task<> ScrollToStage() = 0; // on to the stage that was unlocked
    virtual eng::Task<> ScrollToAct() = 0; // to the newest act
    virtual eng::Task<> AnimateReward() = 0; // the chests that the last run unlocked

protected:
    ~ICampaignMap() = default;
};

} // namespace Corvane
