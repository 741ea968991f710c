#include "battle/run/MatchMakingService.h"
#include "core/Lifecycle.h"
#include "engine/tasks/Wait.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "framework/commands/ICommandService.h"
#include "quests/navigation/IQuestNavigationService.h"
#include "quests/system/QuestSystemSettings.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/IShowsThings.h"
#include "ui/screens/IStandsFor.h"
#include "ui/screens/ScreenElements.h"
#include "ui/screens/ScreenView.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {
namespace {

class QuestNavigationService final : public IQuestNavigationService,
                                     public IInitializeWithContext,
                                     public UsesContext {
public:
    void DeInitialize() override { ++m_Run; }

    bool CanNavigate(const QuestNavigationSettingId& way) const override
    {
        return way.IsKnown() && !way->m_Steps.empty() && way->m_Steps.front().m_Scenery.IsKnown();
    }
    void Navigate(const QuestNavigationSettingId& way, const eng::Guid& thing) override
    {
        if (CanNavigate(way))
            eng::detach(Lead(*way, thing, ++m_Run));
    }

    void RegisterPointer(INavigationPointer& pointer) override
    {
        UnregisterPointer(pointer);
        m_Pointers.push_back(&pointer);
    }
    void UnregisterPointer(INavigationPointer& pointer) override { std::erase(m_Pointers, &pointer); }

private:
    /// Ends as soon as the player goes elsewhere, or another run begins.
    eng::Task<> Lead(const QuestNavigationSetting& way, eng::Guid thing, int run)
    {
        const std::vector<NavigationStep>& steps = way.m_Steps;
        eng::Subscription noNews = Service<ICommandService>().HoldNews(); // it may lead elsewhere
        const bool isLedByCommand = Service<ICommandService>().IsBusy(); // which may wait for this way
        co_await eng::until([this, run] { // who comes from a run is taken back first
            return run != m_Run || !Service<MatchMakingService>().IsPlayerAway();
        });
        const std::vector<ScenerySettingId> back = Service<ISceneryService>().GetSceneryStack();
        if (!isLedByCommand) // ... and sees what is new there, like his next level
            co_await WaitForCommands(run);
        if (run != m_Run || std::ranges::find(back, Service<ISceneryService>().GetTopScenery()) == back.end())
            co_return;
        co_await GoTo(steps.front().m_Scenery);
        noNews.end();
        const auto isAt = [&](const NavigationStep& step) {
            return run == m_Run && Service<ISceneryService>().GetTopScenery() == step.m_Scenery;
        };
        for (size_t i = 0; isAt(steps[i]); ++i) {
            if (!isLedByCommand) // a word about the page would lie over what the finger shows
                co_await WaitForCommands(run);
            if (!isAt(steps[i]))
                break;
            co_await ProcessMods(steps[i].m_SceneryMods, Service<IContextProvider>());
            if (run != m_Run)
                co_return;
            const eng::Handle<eng::Object> target = co_await FindTarget(steps[i], thing);
            if (run != m_Run)
                co_return;
            if (target && !IsRefused(*target) && !m_Pointers.empty())
                m_Pointers.back()->PointAt(*target);
            if (i + 1 == steps.size())
                co_return;
            co_await eng::until([&] {
                return run != m_Run
                    || (Service<ISceneryService>().IsTopSceneryReady()
                        && Service<ISceneryService>().GetTopScenery() != steps[i].m_Scenery);
            });
        }
        if (run == m_Run && !m_Pointers.empty())
            m_Pointers.back()->HidePointer();
    }

    /// A button that can't be pressed yet, like one whose price is too high: the way ends on its page.
    static bool IsRefused(const eng::Object& target)
    {
        const auto* button = target.get<GuiButton>();
        return button && !button->isInteractable();
    }

    eng::Task<> WaitForCommands(int run)
    {
        co_await eng::until([this, run] { // a page that is on its way may bring some
            return run != m_Run
                || !(Service<ISceneryService>().IsProcessRunning() || Service<ICommandService>().IsBusy());
        });
    }

    /// Home is where all ways begin; from other pages the player comes back to where he is now.
    eng::Task<> GoTo(ScenerySettingId scenery)
    {
        if (scenery == Settings<GameScenerySettingCollection>().MainScenery)
            co_await Service<ISceneryService>().CloseUntil(scenery, ISceneryService::Included::No);
        else
            co_await Service<ISceneryService>().Show(scenery).WaitForShow();
    }

    eng::Task<eng::Handle<eng::Object>> FindTarget(const NavigationStep& step, eng::Guid thing) const
    {
        const eng::Handle<ScreenView> screen = Service<ISceneryService>().GetTopScreen();
        if (!screen)
            co_return nullptr;
        if (!step.m_Thing.IsEmpty())
            thing = step.m_Thing.GetGuid();
        if (auto* list = thing == eng::Guid() ? nullptr : screen->object().below<IShowsThings>())
            if (const eng::Handle<eng::Object> shown = co_await list->ShowThing(thing))
                co_return shown;
        std::vector<IStandsFor*> widgets;
        if (screen && thing != eng::Guid())
            screen->object().below(widgets);
        if (const auto found = std::ranges::find(widgets, thing, &IStandsFor::GetThing);
            found != widgets.end())
            co_return &dynamic_cast<ScreenWidget&>(**found).object();
        for (const std::string& name : step.m_Targets)
            if (eng::Object* target = screen ? FindElement(screen->object(), name) : nullptr)
                co_return target;
        co_return nullptr;
    }

    std::vector<INavigationPointer*> m_Pointers;
    int m_Run = 0; // the newest
};

const RegisterService<QuestNavigationService> Registered;

} // namespace

void IQuestNavigationService::Navigate(const QuestSettings& quest)
{
    Navigate(quest.Navigation, quest.Goals.empty() ? eng::Guid() : quest.Goals.front()->Thing());
}

} // namespace Corvane
