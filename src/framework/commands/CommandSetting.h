#pragma once

#include "framework/commands/Command.h"
#include "settings/SettingsCollection.h"

namespace Corvane {

/// A command that designers set up. Each kind of command brings its own class.
class CommandSetting : public SettingObject {
    DESCRIBED(CommandSetting, SettingObject)
public:
    FIELD(bool, CmdEnabled) = true;
    FIELD(BaseCommandSetup, m_StartUpCmdSetup);
    FIELD(std::unique_ptr<Condition>, ActivationCondition); // asked once, when the game starts

    virtual std::shared_ptr<Command> CreateEventCommand() const = 0;
};

/// For commands that need nothing but their setup.
template <class T> class CommandSettingOf : public CommandSetting {
    std::shared_ptr<Command> CreateEventCommand() const final
    {
        return std::make_shared<T>(m_StartUpCmdSetup);
    }
};

class CommandSettingCollection final : public SettingsCollection<CommandSetting> {
    DESCRIBED(CommandSettingCollection, SettingsCollection<CommandSetting>)
};

} // namespace Corvane
