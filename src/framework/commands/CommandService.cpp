#include "framework/commands/CommandService.h"

#include "engine/tasks/Wait.h"
#include "framework/GameMessageChannels.h"
#include "framework/RegisterService.h"
#include "framework/commands/CommandSetting.h"
#include "framework/commands/GeneralCommandSetting.h"

namespace Corvane {

namespace {

const RegisterService<CommandService> Registered("GameCommandService");

} // namespace

void CommandService::Initialize(IContext& context)
{
    m_CommandProcessor.emplace(context);
}

eng::Task<> CommandService::OnStartAsync(IContext& context)
{
    m_GeneralSetting = context.Settings().Require<GeneralCommandSetting>();
    Service<ISceneryService>().RegisterStateListener(*this);
    Messages::Subscribe(GameMessageChannels::GAMEPLAY_START, {this, &CommandService::OnBattle});
    co_await eng::nextFrame(eng::life(lifeMark())); // conditions may ask services that start after this one
    InitCommandsFromSettings(context);
}

void CommandService::OnFinishAsync(IContext&)
{
    Messages::Unsubscribe(GameMessageChannels::GAMEPLAY_START, {this, &CommandService::OnBattle});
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

void CommandService::InitCommandsFromSettings(IContext& context)
{
    const auto& settings = *context.Settings().Require<CommandSettingCollection>();
    for (size_t i = 0; i < settings.GetChildCount(); ++i) {
        const CommandSetting& setting = settings[i];
        eng::guard(nullptr, [&] {
            if (!setting.CmdEnabled || !IsTrue(setting.ActivationCondition.get(), context))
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
