#pragma once

#include "engine/data/Json.h"

#include <string_view>

namespace Corvane {

class SettingObject;

/// The file in the player's folder that tells a device its servers and their keys, which stand in no
/// repository. Each member is "Cloud", "InboxKey", or one of the settings below "Services", whose fields it
/// sets.
inline constexpr std::string_view LocalServicesFile = "local/services.json";

/// A null where nothing is told.
eng::Json ReadLocalService(std::string_view name);
/// What this device sets of the settings at `path`, as far as it fits. It counts more than live data, too.
void ApplyLocalService(std::string_view path, SettingObject& settings);

} // namespace Corvane
