/*
 * Compares the running version with the least one supported, and provides a screen that leads to
 * the store and refuses to be hidden. The condition tells whether the version is too old, the
 * command setting makes the command that shows a scenery, and the screen asks
 * IMinSupportedGameVersion itself for the number it displays, so it doesn't depend on the
 * condition having run.
 */
#include "cloud/backend/IMinSupportedGameVersion.h"
#include "core/ui/TextHandler.h"
#include "engine/data/Format.h"
#include "engine/text/Texts.h"
#include "framework/Condition.h"
#include "framework/commands/CommandSetting.h"
#include "framework/commands/ShowScreenCommand.h"
#include "platform/IPlatformUtilities.h"
#include "ui/screens/ScreenView.h"
#include "ui/widgets/GuiButton.h"
#include "userdata/CommonData.h"

// When the backend no longer serves this version of the game, players are sent to the store for a newer one.
namespace Corvane {

class GameVersionObsoleteCondition final : public Condition {
    DESCRIBED(GameVersionObsoleteCondition, Condition)

    bool Holds(const IContext& context) const override
    {
        const eng::Int3 ours = context.UserData<IGameVersion>().GetVersion();
        const eng::Int3 least = context.Service<IMinSupportedGameVersion>().GetMinSupportedGameVersion();
        // The parts compare as numbers from left to right: 1.10.0 is above 1.9.5, as 10 > 9. Equal
        // versions aren't obsolete. A least version of (2, 5, -1) lets 2.5.0 pass, since -1 < 0.
        return std::tuple(least.x, least.y, least.z) > std::tuple(ours.x, ours.y, ours.z);
    }
};

class ShowForceUpdateScreenCommandSetting final : public CommandSetting {
    DESCRIBED(ShowForceUpdateScreenCommandSetting, CommandSetting)
    FIELD(ScenerySettingId, m_SceneryId);

    std::shared_ptr<Command> CreateEventCommand() const override
    {
        return std::make_shared<ShowScreenCommand>(
            m_StartUpCmdSetup, m_SceneryId, ShowScreenCommand::Until::Hidden);
    }
};

/// Nothing closes it: this version can only be replaced.
class ForceUpdateScreen final : public ScreenView {
    DESCRIBED(ForceUpdateScreen, ScreenView)
    FIELD(eng::Handle<GuiButton>, m_GoButton);
    FIELD(eng::Handle<TextHandler>, m_VersionText);

    void start() override { m_GoButton->SetListener({this, &ForceUpdateScreen::OnGoButtonClick}); }
    void OnShow(bool) override
    {
        const eng::Int3 least = Service<IMinSupportedGameVersion>().GetMinSupportedGameVersion();
        // A negative z means that the last part doesn't matter, so it is left out: (2, 5, -1)
        // reads "2.5".
        const std::string version = least.z < 0 ? eng::format("{0}.{1}", least.x, least.y)
                                                : eng::format("{0}.{1}.{2}", least.x, least.y, least.z);
        m_VersionText->SetText(eng::format(eng::translate("UPDATE_VERSION"), version));
    }
    eng::Task<bool> OnCanHideScreen(bool) override { return eng::finished(false); }
    void OnGoButtonClick() { Service<IPlatformUtilities>().OpenThisAppStorePage(); }
};

} // namespace Corvane
