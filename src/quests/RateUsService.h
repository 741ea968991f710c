#pragma once

#include "core/Lifecycle.h"
#include "engine/tasks/Task.h"
#include "quests/IRateUs.h"
#include "settings/SettingObject.h"
#include "ui/UiIds.h"

namespace Corvane {

class CommonData;
class IPlatformUtilities;
class ISceneryService;

class RateUsSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(RateUsSetting, SettingObject)
public:
    FIELD(ScenerySettingId, RateUsScenerySettingId);
};

/// Asks players what they think of the game, until they have said it: a yes counts at once, a no the second
/// time.
class RateUsService final : public IInitializeWithContext, public IStarteableWithContext, public IRateUs {
public:
    void Initialize(IContext& context) override;
    void OnStart(IContext& context) override;

    bool RateUsDone() const;
    eng::Task<> ShowRateUs(); // until the player has answered; nothing where no store takes stars

    // --- IRateUs
    void OpenNativeReview() override;
    void NotLikeGame() override;

private:
    void Answer(bool like);

    ISceneryService* m_SceneryService = nullptr;
    IPlatformUtilities* m_PlatformUtilities = nullptr;
    const RateUsSetting* m_RateUsSetting = nullptr;
    CommonData* m_CommonData = nullptr;
};

} // namespace Corvane
