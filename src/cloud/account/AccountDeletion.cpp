#include "cloud/account/CloudCopy.h"
#include "cloud/account/FirebaseSetting.h"
#include "cloud/account/IAccountDeletion.h"
#include "cloud/account/ICloudAccount.h"
#include "core/ICrashService.h"
#include "core/LocalDataUtility.h"
#include "core/LogFile.h"
#include "engine/app/App.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/tasks/Wait.h"
#include "engine/text/Texts.h"
#include "framework/RegisterService.h"
#include "platform/INotificationProvider.h"
#include "platform/IPrivacyService.h"
#include "ui/dialogs/DefaultConfirmScreenData.h"
#include "ui/dialogs/InfoScreenData.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/IOtherCastles.h"
#include "userdata/IUser.h"

namespace Corvane {
namespace {

constexpr double LastWords = 2; // real seconds for the services that were told
constexpr const char* OwnFolders[] = {"damaged", LogFolder, "VDM"};

class AccountDeletion final : public IAccountDeletion, public UsesContext {
public:
    eng::Task<> DeleteUser() override
    {
        if (Service<IAuthenticateService>().IsSomebodyElse()) {
            const InfoScreenData why(LocalizedTermId("ACCOUNT_SOMEBODY_ELSE"));
            co_await Service<ISceneryService>()
                .Show(Settings<GameScenerySettingCollection>().InfoScreen, {why})
                .WaitForHide();
            co_return;
        }
        auto& copy = Service<CloudCopy>();
        const bool isSure = co_await AskPlayer(Service<ISceneryService>(),
            Settings<FirebaseSetting>().DeleteAccountScenery, eng::translate("DELETE_TEXT"));
        if (!isSure)
            co_return;
        for (IUserChange* listener : Services().GetAll<IUserChange>())
            eng::guard(nullptr, [&] { listener->OnBeforeUserDelete(); });
        copy.SetCanSave(false);
        const eng::Subscription noInput = Service<IInputBlockingService>().Block();
        Hint("DELETE_RUNNING");
        co_await eng::delay(LastWords, eng::Clock::Real);
        if (!co_await DeleteInCloud(copy)) {
            copy.SetCanSave(true);
            Hint("DELETE_FAILED");
            co_return;
        }
        // Only now it's certain who plays: the start may have had no net.
        const std::vector<std::string> others = Service<IOtherCastles>().GetFilesOfOthers();
        Service<ICloudAccount>().SignOut();
        Service<IPrivacyService>().DisableFirebaseCollection();
        Service<IPrivacyService>().Changed.tell(); // analytics forget, and take no more
        eng::guard(nullptr, [&] { Service<INotificationProvider>().CancelAll(); });
        DeleteOnDevice(others);
        eng::App::current().quit();
    }

private:
    void Hint(std::string_view text) const
    {
        const IContext* scene = Service<IContextProvider>().GetCurrentSceneContext();
        if (auto* flyOvers = scene ? scene->Services().Get<IFlyOverManager>() : nullptr)
            flyOvers->Hint(eng::translate(text));
    }

    /// True too when nothing is there. The account itself stays, empty.
    eng::Task<bool> DeleteInCloud(CloudCopy& copy)
    {
        ICloudAccount& account = Service<ICloudAccount>();
        try {
            if (!account.IsSigned() && !account.CanSignIn())
                co_return !Service<IUserCloudSync>().IsInCloud(); // it may only be out of reach
            const CloudSignIn outcome
                = account.IsSigned() ? CloudSignIn::Done : co_await account.SignInAgain();
            if (outcome != CloudSignIn::Done)
                co_return outcome == CloudSignIn::NoAccount;
            for (ICloudBelongings* owner : Services().GetAll<ICloudBelongings>())
                co_await owner->DeleteInCloud();
            co_await copy.Delete();
        } catch (...) {
            Service<ICrashService>().LogException(std::current_exception(), "deleting the cloud copy");
            co_return false;
        }
        co_return true;
    }

    static void DeleteOnDevice(const std::vector<std::string>& others)
    {
        LocalDataUtility::DeleteAll(others);
        for (const char* folder : OwnFolders)
            eng::guard(nullptr, [&] { eng::dataFiles().remove(folder); });
        eng::Preferences::current().removeAll();
        eng::Preferences::current().save();
        eng::logInfo("the player is deleted");
    }
};

const RegisterService<AccountDeletion> Registered;

} // namespace
} // namespace Corvane
