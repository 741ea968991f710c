/*
 * Takes one screen and its widgets from loading to unloading. Initialize loads the view, starts it
 * and registers the widgets found in it; SetupBeforeShow hands over the data of a visit; Show, the
 * fades, BeforeHide and Hide then change what is visible, and DeInitialize ends it all. Flags such
 * as m_Visible, m_TopScreen and m_IsNew carry the state from one call to the next. Calls to
 * widgets may add or remove others, so most walks go through ForEachWidget, which copes with that.
 */
#include "ui/screens/ScreenItem.h"

#include "core/Lifecycle.h"
#include "core/pools/CollectionsCache.h"
#include "engine/tasks/Gather.h"
#include "engine/tasks/Wait.h"
#include "framework/Context.h"
#include "framework/IActivate.h"

namespace Corvane {

namespace {

const DependencyLocator NoData;

void Destroy(const eng::Handle<ScreenView>& screen)
{
    if (screen)
        eng::destroy(&screen->object());
}

} // namespace

ScreenItem::ScreenItem(
    const ScreenSettingID& id, int copy, IContext& context, IScreenLoader& loader, eng::Object& parent)
    : m_ScreenId(id)
    , m_Copy(copy)
    , m_Context(context)
    , m_ScreenLoader(loader)
    , m_Parent(&parent)
{
}

eng::Task<ScreenView*> ScreenItem::WaitWhileOnTop()
{
    // The coroutine holds the item, as other coroutines here do: its owner may drop it while this
    // one waits.
    const auto self = shared_from_this();
    // Hide and DeInitialize both clear the flag, so this also ends for a screen that is unloaded;
    // the answer is then null.
    co_await eng::until([self] { return !self->m_TopScreen; });
    co_return GetScreen();
}

eng::Task<> ScreenItem::Initialize(bool willShow)
{
    const auto self = shared_from_this();
    // Set before the early return, so that a screen that is already loaded is also kept by
    // UnloadUnusedScreens until Show.
    m_WillShow = willShow;
    if (m_Initialized)
        co_return;
    // Requests that come during a load share it. After a failed load nothing is pending and
    // m_Initialized is still false, so the next request starts another.
    if (!m_Loading.pending())
        m_Loading = Load();
    co_await eng::Task<>(m_Loading);
}

eng::Task<> ScreenItem::Load()
{
    const auto self = shared_from_this();
    const eng::CancelToken end = m_End.token();
    const eng::Handle<ScreenView> screen(co_await m_ScreenLoader.LoadScreen(m_ScreenId, m_Parent));
    // DeInitialize ran during the load and found no m_Screen to destroy, so the view that arrives
    // late has to be removed here.
    if (end.isCancelled()) {
        Destroy(screen);
        end.throwIfCancelled();
    }
    m_Screen = screen;
    m_Screen->m_WidgetProvider = this;
    m_Screen->SetContext(m_Context);
    m_WasShown = false;
    try {
        co_await Start(m_Screen);
        co_await RegisterAll(m_Screen->object());
        // The item may have been ended while its parts started; it must not count as initialized
        // then.
        end.throwIfCancelled();
        m_Initialized = true;
    } catch (...) { // half a screen is none: the next request loads it anew
        Destroy(screen);
        m_Screen = {};
        m_Widgets.clear();
        throw;
    }
}

eng::Task<> ScreenItem::Start(eng::Handle<eng::Component> part)
{
    const auto self = shared_from_this();
    // The order is fixed: initialize, then start, each first in its plain and then in its async
    // form. The handle is asked again at each step, because the part may be destroyed during a
    // wait.
    if (auto* one = eng::as<IInitializeWithContext>(part.get()))
        one->Initialize(m_Context);
    if (auto* one = eng::as<IInitializeWithContextAsync>(part.get()))
        co_await one->InitializeAsync(m_Context);
    if (auto* one = eng::as<IStarteableWithContext>(part.get()))
        one->OnStart(m_Context);
    if (auto* one = eng::as<IStarteableWithContextAsync>(part.get()))
        co_await one->OnStartAsync(m_Context);
}

void ScreenItem::End(eng::Component& part)
{
    // The reverse of Start: what was started is finished before it is deinitialized. All four
    // steps share one guard, so a step that throws skips those after it.
    eng::guard(&part, [&] {
        if (auto* one = eng::as<IStarteableWithContext>(&part))
            one->OnFinish(m_Context);
        if (auto* one = eng::as<IStarteableWithContextAsync>(&part))
            one->OnFinishAsync(m_Context);
        if (auto* one = eng::as<IInitializeWithContext>(&part))
            one->DeInitialize();
        if (auto* one = eng::as<IInitializeWithContextAsync>(&part))
            one->DeInitializeAsync();
    });
}

eng::Task<> ScreenItem::RegisterAll(eng::Object& tree)
{
    std::vector<ScreenWidget*> widgets;
    // Inactive widgets need the context too, since they may be switched on later without being
    // registered again.
    tree.below(widgets, eng::Inactive::Include);
    ScratchList<eng::Task<>> registrations(widgets.size());
    for (ScreenWidget* widget : widgets)
        registrations->push_back(Register(widget));
    co_await eng::allIn(*registrations);
}

eng::Task<> ScreenItem::Register(eng::Handle<ScreenWidget> widget)
{
    const auto self = shared_from_this();
    m_Widgets.push_back(widget);
    widget->m_WidgetProvider = this;
    widget->SetContext(m_Context);
    co_await Start(widget);
    // SetupBeforeShow has already passed by for a widget that joins a screen once shown, so it is
    // set up here, without data.
    if (m_WasShown && widget)
        co_await widget->OnSetupBeforeShow(NoData);
    // Comes last, because ShowWidget passes over a widget until it is Hidden. From then on the
    // next Show or OnUpdate of a visible screen can show it.
    if (widget)
        widget->m_Stage = ScreenWidget::Stage::Hidden;
}

void ScreenItem::DestroyWidget(eng::Object& tree)
{
    std::vector<ScreenWidget*> widgets;
    tree.below(widgets, eng::Inactive::Include);
    for (size_t i = widgets.size(); i-- > 0;) {
        Forget(*widgets[i]);
        widgets[i]->m_WidgetProvider = nullptr;
        End(*widgets[i]);
    }
    eng::destroy(&tree);
}

void ScreenItem::Forget(const ScreenWidget& widget)
{
    const auto found
        = std::find(m_Widgets.begin(), m_Widgets.end(), eng::Handle<const ScreenWidget>(&widget));
    if (found == m_Widgets.end())
        return;
    // Erasing during a walk would move the later ones. With a, b, c, d and the walk at index 2,
    // erasing b puts d at index 2, so the walk would miss it and then read past the end at index
    // 3.
    if (m_WalksThroughWidgets > 0)
        *found = {};
    else
        m_Widgets.erase(found);
}

template <class Call> void ScreenItem::ForEachWidget(Call&& call)
{
    ++m_WalksThroughWidgets;
    // The count is taken once: widgets that are added by a call wait for the next walk.
    const size_t count = m_Widgets.size();
    for (size_t i = 0; i < count; ++i)
        if (ScreenWidget* widget = m_Widgets[i].get())
            eng::guard(widget, [&] { call(*widget); });
    // Walks can be nested, and only the outermost one may close the gaps.
    if (--m_WalksThroughWidgets == 0)
        std::erase_if(m_Widgets, [](const auto& widget) { return !widget.exists(); });
}

void ScreenItem::DeInitialize()
{
    // Cancelled first, so that a load still under way gives up its view instead of keeping it.
    m_End.cancel();
    if (m_Screen) {
        ForEachWidget([this](ScreenWidget& widget) {
            widget.m_WidgetProvider = nullptr;
            End(widget);
        });
        End(*m_Screen);
        Destroy(m_Screen);
        m_ScreenLoader.UnloadScreen(m_ScreenId);
    }
    m_Widgets.clear();
    m_Screen = {};
    m_Visible = m_TopScreen = m_WillShow = m_Initialized = m_HasFadedIn = false;
    m_Visit = nullptr;
}

eng::Task<> ScreenItem::SetupBeforeShow(OpenScreen visit)
{
    const auto self = shared_from_this();
    // The same visit with the same data needs no second setup. Other data for the same visit
    // passes this test and sets the screen up again.
    if (!m_Screen || (m_Visit == visit.Visit && m_Data == visit.Data))
        co_return;
    RuntimeDataDelivery data;
    for (const auto& record : visit.Data.Records())
        data.Register(*record);
    m_Visit = visit.Visit;
    m_Data = visit.Data;
    // Tells Show to hide and show the screen again if it is still visible from before.
    m_IsNew = true;
    m_HasFadedIn = m_TopScreen; // what the player looks at only changes
    m_Screen->m_ScreenOnStack = m_Screen->m_HasJustCome = true;
    co_await m_Screen->OnSetupBeforeShow(data);
    ScratchList<eng::Task<>> setups(m_Widgets.size());
    // ForEachWidget would catch a failure for each widget, but here it has to reach Prepare, which
    // decides whether the opening goes on. The size is read anew each time, as a setup may add
    // widgets.
    for (size_t i = 0; i < m_Widgets.size(); ++i)
        if (m_Widgets[i])
            setups->push_back(m_Widgets[i]->OnSetupBeforeShow(data));
    co_await eng::allIn(*setups);
}

eng::Task<> ScreenItem::SetupBeforeActivate(const DependencyLocator& dataDelivery)
{
    const auto self = shared_from_this();
    ScratchList<eng::Task<>> setups(m_Widgets.size());
    if (auto* screen = eng::as<IActivate>(m_Screen.get()))
        co_await screen->SetupBeforeActivate(dataDelivery);
    ForEachWidget([&](ScreenWidget& widget) {
        if (auto* one = eng::as<IActivate>(&widget))
            setups->push_back(one->SetupBeforeActivate(dataDelivery));
    });
    co_await eng::allIn(*setups);
}

void ScreenItem::Activate()
{
    if (auto* screen = eng::as<IActivate>(m_Screen.get()))
        screen->Activate();
    ForEachWidget([](ScreenWidget& widget) {
        if (auto* one = eng::as<IActivate>(&widget))
            one->Activate();
    });
}

void ScreenItem::DeActivate()
{
    if (auto* screen = eng::as<IActivate>(m_Screen.get()))
        screen->DeActivate();
    ForEachWidget([](ScreenWidget& widget) {
        if (auto* one = eng::as<IActivate>(&widget))
            one->DeActivate();
    });
}

void ScreenItem::OnUpdate(float time)
{
    if (!m_Visible || !m_Screen)
        return;
    eng::guard(m_Screen.get(), [&] { m_Screen->OnUpdate(time, m_TopScreen); });
    ForEachWidget([&](ScreenWidget& widget) {
        ShowWidget(widget); // it may be new, and has by now what its maker wanted it to show
        widget.OnUpdate(time, m_TopScreen);
    });
}

void ScreenItem::ShowWidget(ScreenWidget& widget) const
{
    // Passes over widgets that still start and those already shown, so OnUpdate can call this
    // every time and OnShow still comes once per showing.
    if (widget.m_Stage != ScreenWidget::Stage::Hidden)
        return;
    widget.m_Stage = ScreenWidget::Stage::Shown;
    widget.OnShow(m_TopScreen);
}

void ScreenItem::Show(int positionFromTop)
{
    m_WillShow = false;
    if (!m_Screen)
        return;
    const bool isOnTop = positionFromTop == 0;
    eng::Object& object = m_Screen->object();
    m_WasShown = true;
    // The flag is cleared in any case, but only a visible screen is hidden first; otherwise the
    // block below would be skipped and OnShow would not come for the new visit.
    if (std::exchange(m_IsNew, false) && m_Visible) { // it begins anew, before the player's eyes
        BeforeHide(Visit::Stays, positionFromTop);
        Hide(Visit::Stays, positionFromTop);
    }
    if (!m_Visible) {
        object.setActive(true);
        m_Screen->ShowWorld(true);
        m_Visible = true;
        // Set before the calls below, because ShowWidget passes it on to the widgets.
        m_TopScreen = isOnTop;
        eng::guard(&object, [&] { m_Screen->OnShow(isOnTop); });
        // OnShow may have closed the screen for good, so the handle is tested again.
        if (m_Screen)
            m_Screen->m_HasJustCome = false;
        ForEachWidget([this](ScreenWidget& widget) { ShowWidget(widget); });
    }
    // Reached also by a screen that was visible all along and has only changed its place in the
    // stack.
    m_TopScreen = isOnTop;
    if (m_Screen)
        eng::guard(&object, [&] { m_Screen->OnStackChange(true, positionFromTop); });
}

eng::Task<> ScreenItem::FadeIn()
{
    // Marked when the fade begins, not when it ends, so that another Open in the meantime doesn't
    // start it a second time.
    m_HasFadedIn = true;
    return Fade(&ScreenView::OnFadeIn, &ScreenWidget::OnFadeIn);
}

eng::Task<> ScreenItem::FadeOut()
{
    m_HasFadedIn = false;
    return Fade(&ScreenView::OnFadeOut, &ScreenWidget::OnFadeOut);
}

/// A broken fade keeps no screen from being shown or closed.
eng::Task<> ScreenItem::Fade(ScreenFade screen, WidgetFade widgets)
{
    const auto self = shared_from_this();
    if (!m_Screen)
        co_return;
    ScratchList<eng::Task<>> fades(m_Widgets.size() + 1);
    ForEachWidget([&](ScreenWidget& widget) { fades->push_back((widget.*widgets)()); });
    eng::guard(m_Screen.get(), [&] { fades->push_back(((*m_Screen).*screen)()); });
    try {
        co_await eng::allIn(*fades);
    } catch (...) {
        eng::reportFailure(std::current_exception(), m_Screen.get());
    }
}

void ScreenItem::ScreenWillChange()
{
    if (m_Screen)
        eng::guard(m_Screen.get(), [&] { m_Screen->OnScreenWillChange(); });
}

void ScreenItem::BeforeHide(Visit visit, int positionFromTop)
{
    if (!m_Visible || !m_Screen)
        return;
    const bool stays = visit == Visit::Stays, isOnTop = positionFromTop == 0;
    // Widgets hear of it before their screen, while everything is still visible. A covered screen
    // that is already hidden gets no call.
    ForEachWidget([&](ScreenWidget& widget) { widget.OnBeforeHide(stays, isOnTop); });
    eng::guard(m_Screen.get(), [&] { m_Screen->OnBeforeHide(stays, isOnTop); });
}

void ScreenItem::Hide(Visit visit, int positionFromTop)
{
    m_TopScreen = false;
    if (!m_Screen)
        return;
    const bool stays = visit == Visit::Stays, isOnTop = positionFromTop == 0;
    eng::Object& object = m_Screen->object();
    // Told even if the screen was covered and invisible, unlike the calls below.
    eng::guard(&object, [&] { m_Screen->OnStackChange(false, positionFromTop); });
    if (m_Visible) {
        ForEachWidget([&](ScreenWidget& widget) {
            // Back to Hidden, so that the next Show calls OnShow on the widget again.
            if (widget.m_Stage == ScreenWidget::Stage::Shown) // others still start
                widget.m_Stage = ScreenWidget::Stage::Hidden;
            widget.StopFollowing();
            widget.OnHide(stays, isOnTop);
        });
        m_Screen->StopFollowing();
        eng::guard(&object, [&] { m_Screen->OnHide(stays, isOnTop); });
        m_Visible = false;
        object.setActive(false);
        m_Screen->ShowWorld(false);
        if (m_Screen->m_CanvasGroup)
            m_Screen->m_CanvasGroup->setAlpha(1); // a fade may have been cut short, or led away
    }
    // Stands outside the block above, because a visit can also end while its screen is covered.
    if (!stays)
        CleanUp();
}

void ScreenItem::CleanUp()
{
    // Without this, SetupBeforeShow could take a later request with equal visit and data for one
    // already done, and leave a cleaned screen empty.
    m_Visit = nullptr;
    m_Data = {};
    ForEachWidget([](ScreenWidget& widget) { widget.OnCleanUp(false); });
    if (m_Screen)
        eng::guard(m_Screen.get(), [&] { m_Screen->CleanUp(); });
}

eng::Task<bool> ScreenItem::OnCanHideScreen(bool isTopScreen)
{
    return m_Screen ? m_Screen->OnCanHideScreen(isTopScreen) : eng::finished(true);
}

} // namespace Corvane
