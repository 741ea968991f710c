#pragma once

#include "engine/data/Json.h"

#include <string_view>

namespace Corvane {

/// The file in the player's folder that tells a device its servers and their keys, which stand in no
/// repository. Each member is "Cloud", "InboxKey", or one of the settings below "Services", whose fields it
/// sets.
inline constexpr std::string_view LocalServicesFile = "local/services.json";

/// A null where nothing is told.
eng::Json ReadLocalService(std::string_view name);

} // namespace Corvane
