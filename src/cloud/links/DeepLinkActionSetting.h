#pragma once

#include "engine/tasks/Task.h"
#include "settings/SettingsCollection.h"

namespace Corvane {

class IContext;

/// What a link into the game does. The link names it by its id: "bastionfall://open/" and the id.
class DeepLinkActionSetting : public SettingObject {
    DESCRIBED(DeepLinkActionSetting, SettingObject)
public:
    virtual eng::Task<> Execute(IContext& context) const = 0;
};

class DeepLinkActionSettingCollection final : public SettingsCollection<DeepLinkActionSetting> {
    DESCRIBED(DeepLinkActionSettingCollection, SettingsCollection<DeepLinkActionSetting>)
};

using DeepLinkActionSettingId = SettingsID<DeepLinkActionSetting>;

} // namespace Corvane
