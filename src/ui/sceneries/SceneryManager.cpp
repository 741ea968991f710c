#include "ui/sceneries/SceneryManager.h"

#include "core/ICrashService.h"
#include "device/IPerformanceService.h"
#include "engine/input/Input.h"
#include "engine/tasks/Wait.h"
#include "framework/RegisterService.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/sceneries/ScenerySetting.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

const RegisterService<SceneryManager> Registered;

void RequireValid(const ScenerySettingId& sceneryId)
{
    if (!sceneryId.IsValid())
        throw eng::Error(eng::ErrorKind::Argument, "Invalid scenery ID!!! " + sceneryId.ToString());
}

} // namespace

// --- the answers to a show

eng::Task<ScreenView*> ShowSceneryOperation::WaitForShow() const
{
    const ShownScreen shown = co_await eng::Task<ShownScreen>(m_Shown);
    co_return shown.Item ? shown.Item->GetScreen() : nullptr;
}

eng::Task<ScreenView*> ShowSceneryOperation::WaitForHide() const
{
    const ShownScreen shown = co_await eng::Task<ShownScreen>(m_Shown);
    if (!shown.Item)
        co_return nullptr;
    co_await eng::until([shown] { return shown.Visit.expired() || !shown.Item->IsValid(); });
    co_return shown.Item->GetScreen();
}

eng::Task<ScreenView*> ShowSceneryOperation::WaitWhileOnTop() const
{
    const ShownScreen shown = co_await eng::Task<ShownScreen>(m_Shown);
    co_return shown.Item ? co_await shown.Item->WaitWhileOnTop() : nullptr;
}

// --- the service

void SceneryManager::Initialize(IContext& context)
{
    m_SceneService = context.Services().Require<ISceneService>();
    m_InputBlocking = context.Services().Require<IInputBlockingService>();
    m_TimeService = context.Services().Require<ITimeService>();
    m_CrashService = context.Services().Require<ICrashService>();
}

void SceneryManager::OnStart(IContext& context)
{
    const IPerformanceService* performance = context.Services().Get<IPerformanceService>();
    m_LowLevelDevice = performance && performance->Details() == PerformanceDetails::Low;
}

void SceneryManager::OnUpdate(float)
{
    if (eng::Input::current().wasKeyPressed(eng::Key::Escape))
        TryRequestBack();
}

SceneryTools SceneryManager::Tools()
{
    return {*m_SceneService, m_Stack, *m_CrashService, m_LowLevelDevice};
}

ShowSceneryOperation SceneryManager::Show(const ScenerySettingId& sceneryId, SceneryData data)
{
    return ShowAt(sceneryId, SceneryStack::At::Top, std::move(data));
}

ShowSceneryOperation SceneryManager::ShowUnder(const ScenerySettingId& sceneryId, SceneryData data)
{
    return ShowAt(sceneryId, SceneryStack::At::UnderTop, std::move(data));
}

ShowSceneryOperation SceneryManager::ShowAt(
    const ScenerySettingId& sceneryId, SceneryStack::At at, SceneryData data)
{
    RequireValid(sceneryId);
    if (data.IsEmpty() && IsSceneryTopAndReady(sceneryId))
        return ShowSceneryOperation(eng::finished(GetShown(*m_SceneService, *m_Stack.FromTop(0))));
    return ShowSceneryOperation(
        Add(std::make_unique<ShowOperation>(Tools(), sceneryId, at, std::move(data))).Shown);
}

eng::Task<> SceneryManager::Close(const ScenerySettingId& sceneryId, SceneryData data)
{
    RequireValid(sceneryId);
    if (GetTopScenery() == sceneryId && HasCloseScenery(sceneryId))
        return Add(std::make_unique<ShowOperation>(
                       Tools(), sceneryId->CloseSceneryId, SceneryStack::At::Top, std::move(data)))
            .Finished;
    return Add(std::make_unique<CloseOperation>(Tools(), sceneryId, std::move(data))).Finished;
}

eng::Task<> SceneryManager::CloseTopScenery(SceneryData data)
{
    return m_Stack.IsEmpty() ? eng::finished() : Close(GetTopScenery(), std::move(data));
}

bool SceneryManager::HasCloseScenery(const ScenerySettingId& sceneryId) const
{
    return sceneryId->HasCloseScenery && sceneryId->CloseSceneryId.IsValid()
        && (!sceneryId->OnlyLastInstance || m_Stack.CountOf(sceneryId) == 1);
}

eng::Task<> SceneryManager::CloseUntil(const ScenerySettingId& sceneryId, Included included, SceneryData data)
{
    RequireValid(sceneryId);
    return Add(std::make_unique<CloseUntilOperation>(Tools(), sceneryId, included, std::move(data))).Finished;
}

// --- carrying out

SceneryManager::Answers SceneryManager::Add(std::unique_ptr<SceneryOperation> operation)
{
    Answers answers{operation->Shown.task(), operation->Finished.task()};
    m_Operations.push_back(std::move(operation));
    if (!m_ProcessIsRunning)
        eng::detach(Run());
    return answers;
}

eng::Task<> SceneryManager::Run()
{
    m_ProcessIsRunning = true;
    const eng::Subscription block = m_InputBlocking->Block();
    while (!m_Operations.empty()) {
        const std::unique_ptr<SceneryOperation> operation = std::move(m_Operations.front());
        m_Operations.pop_front();
        const ScenerySettingId oldTop = GetTopScenery();
        const std::weak_ptr<const void> oldVisit
            = m_Stack.IsEmpty() ? SceneryVisit() : m_Stack.FromTop(0)->Visit;
        try {
            co_await operation->Process();
            operation->Finished.succeed();
        } catch (...) {
            m_CrashService->LogException(std::current_exception(), "A scenery can't be changed");
            operation->Fail(std::current_exception());
        }
        TellChange(oldTop, oldVisit.lock());
    }
    m_ProcessIsRunning = false;
}

void SceneryManager::TellChange(const ScenerySettingId& oldTop, const SceneryVisit& oldVisit)
{
    const ScenerySettingId newTop = GetTopScenery();
    if (!newTop.IsEmpty())
        m_LastSeenScenery[newTop] = m_TimeService->UtcNow();
    if (newTop == oldTop)
        return;
    const bool isClosed = !oldTop.IsEmpty()
        && std::ranges::count(m_Stack.Entries(), oldVisit, &SceneryStackObject::Visit) == 0;
    for (ISceneryState* listener : std::vector(m_StateListeners))
        eng::guard(nullptr, [&] {
            if (oldTop.IsEmpty() && m_Stack.Count() == 1)
                listener->OnFirstScenery(newTop);
            if (isClosed)
                listener->OnSceneryClose(oldTop, newTop);
            else
                listener->OnSceneryChange(oldTop, newTop);
        });
}

bool SceneryManager::TryRequestBack()
{
    if (m_InputBlocking->IsBackBlocked() || m_ProcessIsRunning || m_Stack.IsEmpty())
        return false;
    eng::detach(CloseTopScenery({}));
    return true;
}

// --- asking

ScreenView* SceneryManager::GetTopScreen() const
{
    const ScreenHolder* screens = m_SceneService->GetScreenHolder(m_SceneService->GetCurrentSceneId());
    return screens ? screens->GetTopOnStack() : nullptr;
}

std::vector<ScenerySettingId> SceneryManager::GetSceneryStack() const
{
    std::vector<ScenerySettingId> ids;
    for (const SceneryStackObject& entry : m_Stack.Entries())
        ids.push_back(entry.SceneryId);
    return ids;
}

eng::DateTime SceneryManager::GetLastSeenUtc(const ScenerySettingId& sceneryId) const
{
    const auto found = m_LastSeenScenery.find(sceneryId);
    return found == m_LastSeenScenery.end() ? eng::DateTime() : found->second;
}

} // namespace Corvane
