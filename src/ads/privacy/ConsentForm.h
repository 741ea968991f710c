#pragma once

#include "engine/tasks/Task.h"
#include "framework/IContext.h"
#include "platform/ConsentSnapshot.h"
#include "settings/SettingObject.h"
#include "ui/UiIds.h"

namespace Corvane {

class GoogleUmpSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(GoogleUmpSetting, SettingObject)
public:
    FIELD(ScenerySettingId, Form);
};

/// The game's own form, for platforms without one. The answer stays on the device.
class ConsentForm {
public:
    static ConsentSnapshot GetAnswer(); // that of an earlier time; Status 1: there is none
    static eng::Task<> Ask(IContext& context); // whoever closes the form keeps the answers to what is left

    static constexpr int LeastAge = 16; // of those who may say yes

    struct Answer {
        bool AllowsAnalytics = false, AllowsPersonalAds = false;
    };
    static void Keep(const Answer& answer);
    static bool HasAnswer();
    static void KeepGrown(); // and never asks for the age again
    static bool IsGrown();
    static void KeepChild(); // who has said so isn't asked again for a month
    static bool IsChild();
    static bool MayAsk();
};

} // namespace Corvane
