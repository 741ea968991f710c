#include "framework/commands/CommandService.h"

#include "framework/GameMessageChannels.h"
#include "framework/RegisterService.h"
#include "framework/commands/CommandSetting.h"
#include "framework/commands/GeneralCommandSetting.h"

namespace Corvane {

namespace {

const RegisterService<CommandService> Registered;

} // namespace

void CommandService::Initialize(IContext& context)
{
    m_CommandProcessor.emplace(context);
}

void CommandService::OnStart(IContext& context)
{
    m_GeneralSetting = context.Settings().Require<GeneralCommandSetting>();
    Service<ISceneryService>().RegisterStateListener(*this);
    Messages::Subscribe(GameMessageChannels::GAMEPLAY_START, {this, &CommandService::OnBattle});
}

void CommandService::OnFinish(IContext&)
{
    Service<ISceneryService>().UnregisterStateListener(*this);
}

void CommandService::RegisterCommand(std::shared_ptr<Command> command)
{
    m_CommandProcessor.value().Register(std::move(command));
}

void CommandService::ProcessEvent(const CommandEventId& eventId)
{
    if (eventId.IsValid())
        m_CommandProcessor.value().Process(eventId);
}

void CommandService::ProcessShowEventAgain(const ScenerySettingId& scenery)
{
    if (Service<ISceneryService>().IsSceneryTopAndReady(scenery))
        ProcessEvent(m_GeneralSetting->GetEvent(scenery, &SceneryEvents::ShowEvent));
}

void CommandService::ProcessCommand(std::shared_ptr<Command> command, const CommandEventId& eventId)
{
    if (!eventId.IsValid())
        return;
    RegisterCommand(std::move(command));
    ProcessEvent(eventId);
}

eng::Task<> CommandService::TryExecuteFirstCommand(CommandEventId eventId)
{
    return m_CommandProcessor.value().TryExecuteFirstCommand(eventId);
}

eng::Subscription CommandService::Block()
{
    ChangeBlockers(1);
    return eng::Subscription([this, life = eng::Handle(&lifeMark())] {
        if (life.exists())
            ChangeBlockers(-1);
    });
}

eng::Subscription CommandService::HoldNews()
{
    m_CommandProcessor.value().ChangeNewsHolders(1);
    return eng::Subscription([this, life = eng::Handle(&lifeMark())] {
        if (life.exists())
            m_CommandProcessor.value().ChangeNewsHolders(-1);
    });
}

void CommandService::OnFirstScenery(const ScenerySettingId& newTop)
{
    ProcessEvent(m_GeneralSetting->GetEvent(newTop, &SceneryEvents::FirstShowEvent));
}

void CommandService::OnSceneryChange(const ScenerySettingId&, const ScenerySettingId& newTop)
{
    m_CommandProcessor.value().ForgetWaitingNews();
    ProcessEvent(m_GeneralSetting->GetEvent(newTop, &SceneryEvents::ShowEvent));
}

void CommandService::OnSceneryClose(const ScenerySettingId& oldTop, const ScenerySettingId& newTop)
{
    ProcessEvent(m_GeneralSetting->GetEvent(oldTop, &SceneryEvents::HideEvent));
    ProcessEvent(m_GeneralSetting->GetEvent(newTop, &SceneryEvents::ShowEvent));
}

void CommandService::Activate()
{
    const auto& settings = Settings<CommandSettingCollection>();
    for (size_t i = 0; i < settings.GetChildCount(); ++i) {
        const CommandSetting& setting = settings[i];
        eng::guard(nullptr, [&] {
            if (!setting.CmdEnabled || !IsTrue(setting.ActivationCondition.get(), Context()))
                return;
            if (auto command = setting.CreateEventCommand(); command && !command->Events.empty())
                RegisterCommand(std::move(command));
            else
                eng::logError("Command is NULL or has no EventId!!! " + setting.GetName());
        });
    }
}

void CommandService::ChangeBlockers(int by)
{
    m_Blockers += by;
    m_CommandProcessor.value().SetBlocking(m_Blockers > 0);
}

} // namespace Corvane
