#include "cloud/links/DeepLinkActionSetting.h"
#include "cloud/links/IDeepLinkService.h"
#include "core/Lifecycle.h"
#include "framework/Condition.h"
#include "framework/IGameState.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "framework/commands/CommandSetting.h"
#include "framework/commands/ICommandService.h"
#include "ui/sceneries/GameScenerySettingCollection.h"

#include <deque>

namespace Corvane {
namespace {

class DeepLinkController final : public IDeepLinkService,
                                 public IStarteableWithContext,
                                 public ISlowUpdate,
                                 public IGameState,
                                 public UsesContext {
public:
    void OnStart(IContext&) override
    {
        m_IsStarted = true;
        for (const std::string& path : std::exchange(m_EarlyPaths, {}))
            AddAction(path);
        OpenLinks();
    }
    void OnSlowUpdate(float) override { OpenLinks(); }
    void OnFinish(IContext&) override { m_IsStarted = m_IsGameStarted = false; }
    void GameStarted() override { m_IsGameStarted = true; }

    void AddAction(std::string_view localPath) override
    {
        if (!m_IsStarted) {
            m_EarlyPaths.emplace_back(localPath);
            return;
        }
        const std::string parts = "/" + std::string(localPath) + "/";
        for (const auto& action : Settings<DeepLinkActionSettingCollection>().GetAllSettingIds())
            if (parts.find("/" + action->GetId() + "/") != parts.npos)
                m_Actions.push_back(action);
        if (m_IsGameStarted && IsDeepLinkReady())
            FireEvent();
    }
    bool IsDeepLinkReady() const override { return !m_Actions.empty(); }
    eng::Task<> ExecuteCurrentActionAsync() override
    {
        if (m_Actions.empty())
            co_return;
        const DeepLinkActionSettingId action = m_Actions.front();
        m_Actions.pop_front();
        co_await action->Execute(Context());
    }

private:
    void OpenLinks()
    {
        for (const std::string& link : std::exchange(OpenedWith, {})) {
            eng::logInfo("DeepLink: Custom: " + link);
            const std::string path = link.substr(0, link.find_first_of("?#")); // mails add such ends
            AddAction(path.substr(std::min(path.size(), path.find('/', Scheme.size()))));
        }
    }

    /// The commands of the hub run there alone, so the link waits until the player is back.
    void FireEvent()
    {
        Service<ICommandService>().ProcessShowEventAgain(
            Settings<GameScenerySettingCollection>().MainScenery);
    }

    std::vector<std::string> m_EarlyPaths;
    std::deque<DeepLinkActionSettingId> m_Actions;
    bool m_IsStarted = false, m_IsGameStarted = false;
};

const RegisterService<DeepLinkController> Registered;

class DeepLinkCommand final : public Command {
public:
    using Command::Command;

private:
    eng::Task<> OnExecuteAsync() override { return Service<IDeepLinkService>().ExecuteCurrentActionAsync(); }
};

} // namespace

class DeepLinkCommandSetting final : public CommandSettingOf<DeepLinkCommand> {
    DESCRIBED(DeepLinkCommandSetting, CommandSetting)
};

class ConditionIsDeepLinkReady final : public Condition {
    DESCRIBED(ConditionIsDeepLinkReady, Condition)
    FIELD(bool, m_Active) = true;

    bool Holds(const IContext& context) const override
    {
        return context.Service<IDeepLinkService>().IsDeepLinkReady() == m_Active;
    }
};

} // namespace Corvane
