#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "device/BuilderData.h"
#include "framework/IContext.h"
#include "ui/screens/SimpleScreen.h"
#include "userdata/ICloud.h"

namespace Corvane {

/// The player's options, each a widget of its own, and the version of the game.
class OptionsMenuScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(OptionsMenuScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_AppVersion);
    const IUserDatabaseProvider* m_Cloud = nullptr;

    void Initialize(IContext& context) override
    {
        m_Cloud = context.Services().Require<IUserDatabaseProvider>();
    }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        const std::string user = m_Cloud->IsSigned() ? m_Cloud->GetUserId() + " " : "";
        m_AppVersion->SetText(user + BuilderData::GetInstance().GetFullVersionText());
        return eng::finished();
    }
};

} // namespace Corvane
