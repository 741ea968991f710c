#pragma once

#include "framework/commands/Command.h"
#include "ui/UiIds.h"

namespace Corvane {

class ISceneryService;

/// Shows a scenery and waits for it.
class ShowScreenCommand : public Command {
public:
    enum class Until {
        Hidden, // nothing else runs before the player has closed it
        Covered, // another one may open over it
    };
    ShowScreenCommand(const BaseCommandSetup& setup, const ScenerySettingId& sceneryId, Until until);

protected:
    void OnGameContexts(IContext& context) override;
    eng::Task<> OnExecuteAsync() override;

    const ScenerySettingId m_SceneryId;
    ISceneryService* m_SceneryService = nullptr;

private:
    Until m_Until;
};

} // namespace Corvane
