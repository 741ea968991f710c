#pragma once

#include "engine/tasks/Task.h"
#include "ui/UiIds.h"

#include <memory>
#include <string>

namespace Corvane {

class ISceneryService;

/// A question for the player, and the answer.
struct DefaultConfirmScreenData final : Locatable, std::enable_shared_from_this<DefaultConfirmScreenData> {
    std::string Text;
    bool Success = false;
};

/// Shows the question in that scenery and waits for the answer. Closing it in any other way means no.
eng::Task<bool> AskPlayer(ISceneryService& sceneries, ScenerySettingId confirmScenery, std::string text);

} // namespace Corvane
