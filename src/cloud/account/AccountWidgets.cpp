#include "cloud/account/IAccountDeletion.h"
#include "cloud/account/ICloudAccount.h"
#include "cloud/connectivity/NeedsInternet.h"
#include "core/ui/TextHandler.h"
#include "engine/tasks/Wait.h"
#include "engine/text/Texts.h"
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
        const auto& sync = Service<IUserCloudSync>();
        const auto& user = Service<IUser>();
        const LocalSaveFate fate = user.GetLocalSaveFate();
        const char* text = fate == LocalSaveFate::OfNewerBuild ? "ACCOUNT_OUTDATED"
            : fate == LocalSaveFate::Unreadable                ? "ACCOUNT_UNREADABLE"
            : Service<IAuthenticateService>().IsSomebodyElse() ? "ACCOUNT_SOMEBODY_ELSE"
            : user.HasSaveFailed()                             ? "ACCOUNT_UNSAVED"
            : !Service<ICloudAccount>().CanSignIn()            ? "ACCOUNT_DEVICE"
            : sync.IsUploadBlocked()                           ? "ACCOUNT_NEWER"
            : sync.IsGoneFromCloud()                           ? "ACCOUNT_GONE"
            : sync.IsInCloud()                                 ? "ACCOUNT_CLOUD"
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
        const bool isInCloud = Service<IUserCloudSync>().IsInCloud();
        const bool isKept = Service<IUser>().IsKept();
        m_SignInCloudSaveGroup->setActive(Service<ICloudAccount>().CanSignIn() && !isInCloud && isKept);
        m_CloudSaveEnabledGroup->setActive(isInCloud);
    }

    void OnClicked() { eng::detach(EnableCloudSave()); }
    eng::Task<> EnableCloudSave()
    {
        const eng::CancelToken life = eng::life(*this);
        m_EnableCloudSave->setInteractable(false);
        m_Failure->SetText(eng::translate("ACCOUNT_SAVING"));
        const bool isOnline = co_await NeedsInternet(Context(), life);
        life.throwIfCancelled();
        if (isOnline)
            co_await Save(life);
        else
            m_Failure->SetText("");
        m_EnableCloudSave->setInteractable(true);
    }
    eng::Task<> Save(eng::CancelToken life)
    {
        Service<IUserDatabaseProvider>().SetupUser(true, false);
        auto& sync = Service<IUserCloudSync>();
        sync.SaveInCloud();
        const double end = eng::sinceStart() + Patience;
        const int revision = sync.SaveRevision();
        co_await eng::until(
            [&] {
                return sync.IsSaveUploaded(revision) || sync.IsUploadBlocked() || eng::sinceStart() >= end;
            },
            life);
        m_Failure->SetText(sync.IsSaveUploaded(revision) ? ""
                : sync.IsUploadBlocked()                 ? eng::translate("ACCOUNT_NEWER")
                                                         : eng::translate("ACCOUNT_FAILED"));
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
