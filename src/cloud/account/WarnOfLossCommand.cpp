#include "core/Lifecycle.h"
#include "engine/app/App.h"
#include "engine/data/Preferences.h"
#include "engine/text/Texts.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "framework/commands/CommandSetting.h"
#include "framework/commands/ICommandService.h"
#include "ui/dialogs/DefaultConfirmScreenData.h"
#include "ui/dialogs/InfoScreenData.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/ICloud.h"
#include "userdata/IOtherCastles.h"
#include "userdata/IUser.h"
#include "userdata/SaveCopies.h"

#include <set>
#include <utility>

namespace Corvane {

namespace {

constexpr std::string_view StaysHereKey = "Account.StaysHere"; // the castle that isn't to return to the cloud
constexpr std::string_view ToldKey = "Account.OtherCastle"; // of which the player has heard

} // namespace

/// Tells players what has happened to their castle, or will: each thing once in a run of the game. They are
/// asked whether one that they have deleted elsewhere returns to the cloud.
class WarnOfLossCommand final : public Command {
public:
    WarnOfLossCommand(const BaseCommandSetup& setup, const ScenerySettingId& restartScenery)
        : Command(setup)
        , m_RestartScenery(restartScenery)
    {
    }

private:
    bool IsToBeAsked() const
    {
        return Service<IUserCloudSync>().IsGoneFromCloud()
            && eng::Preferences::current().text(StaysHereKey) != Service<IUserIds>().GetAnalyticsUserId();
    }
    std::string_view GetNews() const
    {
        const LocalSaveFate fate = Service<IUser>().GetLocalSaveFate();
        const bool hasSecond = !OtherCastle().empty();
        const std::pair<bool, std::string_view> all[] = {
            {fate == LocalSaveFate::OfNewerBuild, "ACCOUNT_OUTDATED"},
            {fate == LocalSaveFate::Unreadable, "ACCOUNT_UNREADABLE"},
            {Service<IAuthenticateService>().IsSomebodyElse(), SomebodyElseTerm},
            {Service<IUserCloudSync>().IsUploadBlocked(), NewerTerm},
            {Service<IUser>().HasSaveFailed(), "ACCOUNT_UNSAVED"},
            {fate == LocalSaveFate::Restored, "ACCOUNT_RESTORED"},
            {fate == LocalSaveFate::Lost, "ACCOUNT_LOST"},
            {hasSecond && eng::Preferences::current().text(ToldKey) != OtherCastle(), CastlesTerm},
            {fate == LocalSaveFate::GaveWay && !hasSecond, "ACCOUNT_GAVE_WAY"},
            {IsToBeAsked(), AskTerm},
        };
        for (const auto& [isTrue, term] : all)
            if (isTrue && !m_Told.contains(term))
                return term;
        return {};
    }
    /// What tells the latest one from others; empty without any.
    std::string OtherCastle() const
    {
        const std::vector<std::string>& castles = Service<IOtherCastles>().GetOtherCastles();
        if (castles.empty())
            return "";
        const SaveCopy castle(castles.back());
        return castle.PlayerId + " " + std::to_string(castle.Version) + " "
            + std::to_string(static_cast<int64_t>(castle.Time));
    }
    bool IsNeeded() const override { return !GetNews().empty(); }

    eng::Task<> OnExecuteAsync() override
    {
        const std::string_view news = *m_Told.insert(GetNews()).first;
        const auto& sceneries = Settings<GameScenerySettingCollection>();
        if (news == CastlesTerm) {
            eng::Preferences::current().set(ToldKey, OtherCastle());
            eng::Preferences::current().save();
        }
        if (news == NewerTerm || news == SomebodyElseTerm) {
            if (co_await AskPlayer(Service<ISceneryService>(), m_RestartScenery, eng::translate(news)))
                eng::App::current().quit(); // the next start plays the right one
            else if (std::ranges::count(Service<ISceneryService>().GetSceneryStack(), m_RestartScenery) > 0)
                m_Told.erase(news); // a battle came before the answer: the way back asks again
            co_return;
        }
        if (news != AskTerm) {
            const InfoScreenData text{LocalizedTermId(std::string(news))};
            co_await Service<ISceneryService>().Show(sceneries.InfoScreen, {text}).WaitForHide();
            co_return;
        }
        if (co_await AskPlayer(
                Service<ISceneryService>(), sceneries.ConfirmDefaultButtonsScenery, eng::translate(AskTerm)))
            co_return Service<IUserCloudSync>().SaveInCloud();
        eng::Preferences::current().set(StaysHereKey, Service<IUserIds>().GetAnalyticsUserId());
        eng::Preferences::current().save();
    }

    static constexpr std::string_view AskTerm = "ACCOUNT_ASK", CastlesTerm = "CASTLES_TOLD",
                                      NewerTerm = "ACCOUNT_NEWER", SomebodyElseTerm = "ACCOUNT_SOMEBODY_ELSE";
    const ScenerySettingId m_RestartScenery;
    std::set<std::string_view> m_Told;
};

/// Who is at the hub hears at once that another castle should be played: a battle fought now would be one too
/// many.
class NewerCastleWatch final : public ISlowUpdate, public UsesContext {
    void OnSlowUpdate(float) override
    {
        const bool isBlocked
            = Service<IUserCloudSync>().IsUploadBlocked() || Service<IAuthenticateService>().IsSomebodyElse();
        if (isBlocked && !std::exchange(m_WasBlocked, isBlocked))
            Service<ICommandService>().ProcessShowEventAgain(
                Settings<GameScenerySettingCollection>().MainScenery);
    }
    bool m_WasBlocked = false;
};
const RegisterService<NewerCastleWatch> Registered;

class WarnOfLossCommandSetting final : public CommandSetting {
    DESCRIBED(WarnOfLossCommandSetting, CommandSetting)
    FIELD(ScenerySettingId, m_RestartScenery); // tells why another start is needed, and asks whether to leave

    std::shared_ptr<Command> CreateEventCommand() const override
    {
        return std::make_shared<WarnOfLossCommand>(m_StartUpCmdSetup, m_RestartScenery);
    }
};

} // namespace Corvane
