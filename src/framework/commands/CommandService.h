#pragma once

#include "core/Lifecycle.h"
#include "framework/IActivate.h"
#include "framework/commands/CommandProcessor.h"
#include "framework/commands/ICommandService.h"
#include "ui/sceneries/ISceneryService.h"

#include <optional>

namespace Corvane {

class GeneralCommandSetting;

/// The game's commands: those of the settings, and those that services register. Going to a scenery and
/// leaving it raises the events that designers gave it.
class CommandService final : public ICommandService,
                             public IInitializeWithContext,
                             public IStarteableWithContext,
                             public IActivate,
                             public UsesContext,
                             private ISceneryState {
public:
    void Initialize(IContext& context) override;
    void OnStart(IContext& context) override;
    void OnFinish(IContext& context) override;
    void Activate() override; // conditions of commands ask services: all have started by then

    void RegisterCommand(std::shared_ptr<Command> command) override;
    void ProcessEvent(const CommandEventId& eventId) override;
    void ProcessShowEventAgain(const ScenerySettingId& scenery) override;
    void ProcessCommand(std::shared_ptr<Command> command, const CommandEventId& eventId) override;
    eng::Task<> TryExecuteFirstCommand(CommandEventId eventId) override;
    eng::Subscription Block() override;
    eng::Subscription HoldNews() override;
    bool IsBusy() const override { return m_CommandProcessor && m_CommandProcessor->IsBusy(); }

private:
    void OnFirstScenery(const ScenerySettingId& newTop) override;
    void OnSceneryChange(const ScenerySettingId& oldTop, const ScenerySettingId& newTop) override;
    void OnSceneryClose(const ScenerySettingId& oldTop, const ScenerySettingId& newTop) override;

    void ChangeBlockers(int by);
    void OnBattle() { m_CommandProcessor.value().AllowNews(); }

    std::optional<CommandProcessor> m_CommandProcessor; // from Initialize on
    const GeneralCommandSetting* m_GeneralSetting = nullptr;
    int m_Blockers = 0;
};

} // namespace Corvane
