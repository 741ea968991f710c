#pragma once

#include "engine/tasks/Task.h"
#include "framework/UsesContext.h"
#include "quests/IRateUs.h"
#include "settings/SettingObject.h"
#include "ui/UiIds.h"

namespace Corvane {

class RateUsSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(RateUsSetting, SettingObject)
public:
    FIELD(ScenerySettingId, RateUsScenerySettingId);
};

/// Asks players what they think of the game, until they have said it: a yes counts at once, a no the second
/// time.
class RateUsService final : public IRateUs, public UsesContext {
public:
    bool RateUsDone() const;
    eng::Task<> ShowRateUs(); // until the player has answered; nothing where no store takes stars

    // --- IRateUs
    void OpenNativeReview() override;
    void NotLikeGame() override;

private:
    void Answer(bool like);
};

} // namespace Corvane
