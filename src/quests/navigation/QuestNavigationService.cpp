#include "core/Lifecycle.h"
#include "engine/tasks/Wait.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "quests/navigation/IQuestNavigationService.h"
#include "quests/system/QuestSystemSettings.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenView.h"

namespace Corvane {
namespace {

const eng::Object* FindShown(const eng::Object& tree, std::string_view name)
{
    if (!tree.isActive() || tree.name() == name)
        return tree.isActive() ? &tree : nullptr;
    for (const eng::Object* child : tree.children())
        if (const eng::Object* found = FindShown(*child, name))
            return found;
    return nullptr;
}

class QuestNavigationService final : public IQuestNavigationService, public IInitializeWithContext {
public:
    void Initialize(IContext& context) override
    {
        m_SceneryService = context.Services().Require<ISceneryService>();
    }
    void DeInitialize() override { ++m_Run; }

    bool CanNavigate(const QuestSettingsId& quest) const override
    {
        return quest->Navigation.IsValid(Report::Silent) && !quest->Navigation->m_Steps.empty();
    }
    void Navigate(const QuestSettingsId& quest) override
    {
        if (CanNavigate(quest))
            eng::detach(Lead(quest->Navigation->m_Steps, ++m_Run));
    }

    void RegisterPointer(INavigationPointer& pointer) override
    {
        UnregisterPointer(pointer);
        m_Pointers.push_back(&pointer);
    }
    void UnregisterPointer(INavigationPointer& pointer) override { std::erase(m_Pointers, &pointer); }

private:
    /// Ends as soon as the player goes elsewhere, or another run begins.
    eng::Task<> Lead(std::vector<NavigationStep> steps, int run)
    {
        co_await GoTo(steps.front().m_Scenery);
        for (size_t i = 0; run == m_Run && m_SceneryService->GetTopScenery() == steps[i].m_Scenery; ++i) {
            PointAt(steps[i].m_Target);
            if (i + 1 == steps.size())
                co_return;
            co_await eng::until([&] {
                return run != m_Run
                    || (m_SceneryService->IsTopSceneryReady()
                        && m_SceneryService->GetTopScenery() != steps[i].m_Scenery);
            });
        }
        if (run == m_Run && !m_Pointers.empty())
            m_Pointers.back()->HidePointer();
    }

    /// Back, if the player has come from there.
    eng::Task<> GoTo(ScenerySettingId scenery)
    {
        const std::vector<ScenerySettingId> way = m_SceneryService->GetSceneryStack();
        if (std::ranges::find(way, scenery) != way.end())
            co_await m_SceneryService->CloseUntil(scenery, ISceneryService::Included::No);
        else
            co_await m_SceneryService->Show(scenery).WaitForShow();
    }

    void PointAt(const std::string& name) const
    {
        const ScreenView* screen = name.empty() ? nullptr : m_SceneryService->GetTopScreen();
        const eng::Object* target = screen ? FindShown(screen->object(), name) : nullptr;
        if (target && !m_Pointers.empty())
            m_Pointers.back()->PointAt(*target);
    }

    ISceneryService* m_SceneryService = nullptr;
    std::vector<INavigationPointer*> m_Pointers;
    int m_Run = 0; // the newest
};

const RegisterService<QuestNavigationService> Registered;

} // namespace
} // namespace Corvane
