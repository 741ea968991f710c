#include "cloud/account/IAccountDeletion.h"
#include "cloud/account/ICloudAccount.h"
#include "cloud/connectivity/NeedsInternet.h"
#include "core/ui/TextHandler.h"
#include "engine/tasks/Wait.h"
#include "engine/text/Texts.h"
#include "framework/commands/CommandSetting.h"
#include "ui/dialogs/InfoScreenData.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"
#include "userdata/ICloud.h"
#include "userdata/IUser.h"

namespace Corvane {

/// Tells where the player's castle is kept.
class AccountStateWidget final : public ScreenWidget {
    DESCRIBED(AccountStateWidget, ScreenWidget)
    FIELD(eng::Handle<TextHandler>, m_Text);

    void OnShow(bool) override
    {
        Follow(Service<IUserCloudSync>().SaveUploaded, {this, &AccountStateWidget::Refresh});
    }
    void Refresh()
    {
        const auto& account = Service<ICloudAccount>();
        const char* text = Service<IUser>().IsOfNewerBuild() ? "ACCOUNT_OUTDATED"
            : !account.CanSignIn()                           ? "ACCOUNT_DEVICE"
            : Service<IUserCloudSync>().IsUploadBlocked()    ? "ACCOUNT_NEWER"
            : account.IsSigned()                             ? "ACCOUNT_CLOUD"
                                                             : "ACCOUNT_OFFER";
        m_Text->SetText(eng::translate(text));
    }
};

/// Lets players keep their castle in the cloud, and tells those who do.
class CloudUserWidget final : public ScreenWidget {
    DESCRIBED(CloudUserWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_EnableCloudSave);
    FIELD(eng::Handle<eng::Object>, m_SignInCloudSaveGroup);
    FIELD(eng::Handle<eng::Object>, m_CloudSaveEnabledGroup);
    FIELD(eng::Handle<TextHandler>, m_Failure);
    static constexpr double Patience = 30; // real seconds

    void start() override { m_EnableCloudSave->AddListener({this, &CloudUserWidget::OnClicked}); }
    void OnShow(bool) override
    {
        m_Failure->SetText("");
        Follow(Service<IUserCloudSync>().SaveUploaded, {this, &CloudUserWidget::Setup});
    }
    void Setup()
    {
        const auto& account = Service<ICloudAccount>();
        m_SignInCloudSaveGroup->setActive(account.CanSignIn() && !account.IsSigned());
        m_CloudSaveEnabledGroup->setActive(account.IsSigned());
    }

    void OnClicked() { eng::detach(EnableCloudSave()); }
    eng::Task<> EnableCloudSave()
    {
        const eng::CancelToken life = eng::life(*this);
        if (!co_await NeedsInternet(Context()))
            co_return;
        life.throwIfCancelled();
        m_EnableCloudSave->setInteractable(false);
        m_Failure->SetText(eng::translate("ACCOUNT_SAVING"));
        Service<IUserDatabaseProvider>().SetupUser(true, false);
        const auto& sync = Service<IUserCloudSync>();
        Service<IUserSave>().SaveNow();
        const double end = eng::sinceStart() + Patience;
        const int revision = sync.SaveRevision();
        co_await eng::until(
            [&] {
                return sync.IsSaveUploaded(revision) || sync.IsUploadBlocked() || eng::sinceStart() >= end;
            },
            life);
        m_EnableCloudSave->setInteractable(true);
        m_Failure->SetText(sync.IsSaveUploaded(revision) ? ""
                : sync.IsUploadBlocked()                 ? eng::translate("ACCOUNT_NEWER")
                                                         : eng::translate("ACCOUNT_FAILED"));
    }
};

/// Tells players once that what they do here won't last: their other device has played on, a newer version of
/// the game has, or the disk is full.
class WarnOfLossCommand final : public Command {
public:
    using Command::Command;

private:
    const char* GetReason() const
    {
        return Service<IUser>().IsOfNewerBuild()          ? "ACCOUNT_OUTDATED"
            : Service<IUserCloudSync>().IsUploadBlocked() ? "ACCOUNT_NEWER"
            : Service<IUser>().HasSaveFailed()            ? "ACCOUNT_UNSAVED"
                                                          : "";
    }
    bool IsNeeded() const override { return *GetReason(); }
    eng::Task<> OnExecuteAsync() override
    {
        const InfoScreenData text{LocalizedTermId(GetReason())};
        const ScenerySettingId& scenery = Settings<GameScenerySettingCollection>().InfoScreen;
        co_await Service<ISceneryService>().Show(scenery, {text}).WaitForHide();
    }
};

class WarnOfLossCommandSetting final : public CommandSetting {
    DESCRIBED(WarnOfLossCommandSetting, CommandSetting)

    std::shared_ptr<Command> CreateEventCommand() const override
    {
        return std::make_shared<WarnOfLossCommand>(m_StartUpCmdSetup);
    }
};

class DeleteUserAccountButton final : public ScreenWidget {
    DESCRIBED(DeleteUserAccountButton, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_Button);

    void start() override { m_Button->AddListener({this, &DeleteUserAccountButton::OnClicked}); }
    void OnClicked() { eng::detach(Open()); }
    eng::Task<> Open()
    {
        const eng::Handle<GuiButton> button = m_Button;
        button->setInteractable(false);
        const eng::Subscription atEnd([button] {
            if (button)
                button->setInteractable(true);
        });
        co_await Service<IAccountDeletion>().DeleteUser();
    }
};

} // namespace Corvane
