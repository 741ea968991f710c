#pragma once

#include "settings/SettingObject.h"

namespace Corvane {

/// A kind of new thing. Whatever brings one names it, and so do the badges of all buttons on the way there.
class NewNotificationSetting final : public SettingObject {
    DESCRIBED(NewNotificationSetting, SettingObject)
};

} // namespace Corvane
