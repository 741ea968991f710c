#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "device/BuilderData.h"
#include "engine/app/Window.h"
#include "ui/LocalizedTermId.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/GuiButton.h"
#include "userdata/DataModule.h"
#include "userdata/ICloud.h"

namespace Corvane {

/// The player's options, each a widget of its own, and which game this is: the player can copy it into a
/// mail.
class OptionsMenuScreen final : public SimpleScreen {
    DESCRIBED(OptionsMenuScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_AppVersion);
    FIELD(eng::Handle<GuiButton>, m_CopyButton);
    FIELD(LocalizedTermId, m_CopiedText);

    void created() override { m_CopyButton->SetListener({this, &OptionsMenuScreen::OnCopyClicked}); }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        m_AppVersion->SetText(Identity());
        return eng::finished();
    }
    void OnBeforeHide(bool, bool) override { Service<IUserSave>().Save(); } // the language and reminders, too

    std::string Identity() const
    {
        const auto& cloud = Service<IUserDatabaseProvider>();
        const std::string user = cloud.IsSigned() ? cloud.GetUserId() + " " : "";
        return user + BuilderData::GetInstance().GetFullVersionText();
    }
    void OnCopyClicked()
    {
        eng::Window::copyText(Identity());
        Service<IFlyOverManager>().Hint(m_CopiedText.GetTranslation());
    }
};

} // namespace Corvane
