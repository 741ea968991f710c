#include "ui/screens/ScreenItem.h"

#include "core/Lifecycle.h"
#include "engine/tasks/Join.h"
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
    const ScreenSettingID& id, IContext& context, IScreenLoader& loader, eng::Object& parent)
    : m_ScreenId(id)
    , m_Context(context)
    , m_ScreenLoader(loader)
    , m_Parent(&parent)
{
}

eng::Task<ScreenView*> ScreenItem::WaitForShow()
{
    const auto self = shared_from_this();
    co_await eng::until([self] { return !self->m_ShowIsRunning; });
    co_return GetScreen();
}

eng::Task<ScreenView*> ScreenItem::WaitForHide()
{
    const auto self = shared_from_this();
    co_await eng::until([self] { return !self->m_ShowIsRunning && !self->m_IsScreenOnStack; });
    co_return GetScreen();
}

eng::Task<ScreenView*> ScreenItem::WaitWhileOnTop()
{
    const auto self = shared_from_this();
    co_await eng::until([self] { return !self->m_ShowIsRunning && !self->m_TopScreen; });
    co_return GetScreen();
}

eng::Task<> ScreenItem::Initialize(bool willShow)
{
    const auto self = shared_from_this();
    m_WillShow = willShow;
    if (m_Initialized)
        co_return;
    if (!m_Loading.pending())
        m_Loading = Load();
    co_await eng::Task<>(m_Loading);
}

eng::Task<> ScreenItem::Load()
{
    const auto self = shared_from_this();
    const eng::CancelToken end = m_End.token();
    const eng::Handle<ScreenView> screen(co_await m_ScreenLoader.LoadScreen(m_ScreenId, m_Parent));
    if (end.isCancelled()) {
        Destroy(screen);
        end.throwIfCancelled();
    }
    m_Screen = screen;
    m_Screen->m_WidgetProvider = this;
    m_WasShown = false;
    try {
        co_await Start(m_Screen);
        co_await RegisterAll(m_Screen->object());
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
    tree.below(widgets, eng::Inactive::Include);
    std::vector<eng::Task<>> registrations;
    for (ScreenWidget* widget : widgets)
        registrations.push_back(Register(widget));
    return eng::all(std::move(registrations));
}

eng::Task<> ScreenItem::Register(eng::Handle<ScreenWidget> widget)
{
    const auto self = shared_from_this();
    m_Widgets.push_back(widget);
    widget->m_WidgetProvider = this;
    co_await Start(widget);
    if (m_WasShown && widget)
        co_await widget->OnSetupBeforeShow(NoData);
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
    if (m_WalksThroughWidgets > 0)
        *found = {};
    else
        m_Widgets.erase(found);
}

template <class Call> void ScreenItem::ForEachWidget(Call&& call)
{
    ++m_WalksThroughWidgets;
    const size_t count = m_Widgets.size();
    for (size_t i = 0; i < count; ++i)
        if (ScreenWidget* widget = m_Widgets[i].get())
            eng::guard(widget, [&] { call(*widget); });
    if (--m_WalksThroughWidgets == 0)
        std::erase_if(m_Widgets, [](const auto& widget) { return !widget.exists(); });
}

void ScreenItem::DeInitialize()
{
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
    m_Visible = m_TopScreen = m_IsScreenOnStack = m_Initialized = false;
}

eng::Task<> ScreenItem::SetupBeforeShow(const DependencyLocator& dataDelivery)
{
    const auto self = shared_from_this();
    if (!m_Screen)
        co_return;
    m_Screen->m_ScreenOnStack = true;
    co_await m_Screen->OnSetupBeforeShow(dataDelivery);
    std::vector<eng::Task<>> setups;
    for (size_t i = 0; i < m_Widgets.size(); ++i)
        if (m_Widgets[i])
            setups.push_back(m_Widgets[i]->OnSetupBeforeShow(dataDelivery));
    co_await eng::all(std::move(setups));
}

eng::Task<> ScreenItem::SetupBeforeActivate(const DependencyLocator& dataDelivery)
{
    const auto self = shared_from_this();
    std::vector<eng::Task<>> setups;
    if (auto* screen = eng::as<IActivate>(m_Screen.get()))
        co_await screen->SetupBeforeActivate(dataDelivery);
    ForEachWidget([&](ScreenWidget& widget) {
        if (auto* one = eng::as<IActivate>(&widget))
            setups.push_back(one->SetupBeforeActivate(dataDelivery));
    });
    co_await eng::all(std::move(setups));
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
    if (!m_IsScreenOnStack || !m_Visible || !m_Screen)
        return;
    eng::guard(m_Screen.get(), [&] { m_Screen->OnUpdate(time, m_TopScreen); });
    ForEachWidget([&](ScreenWidget& widget) { widget.OnUpdate(time, m_TopScreen); });
}

void ScreenItem::ShowInstant(bool willBeOnTop, int positionFromTop, Place place, Again again)
{
    m_IsScreenOnStack = true;
    Show(willBeOnTop, positionFromTop, place, again);
}

eng::Task<> ScreenItem::ShowAsync(bool onTop)
{
    const auto self = shared_from_this();
    if (!m_Screen)
        co_return;
    m_IsScreenOnStack = true;
    m_WasShown = true;
    Show(onTop, onTop ? 0 : 1, Place::Change, Again::OnlyFlags);
    if (!onTop || !m_Screen)
        co_return;
    std::vector<eng::Task<>> fades;
    fades.push_back(m_Screen->OnFadeIn());
    fades.push_back(FadeWidgets(&ScreenWidget::OnFadeIn));
    co_await eng::all(std::move(fades));
}

eng::Task<> ScreenItem::FadeWidgets(Fade fade)
{
    std::vector<eng::Task<>> fades;
    ForEachWidget([&](ScreenWidget& widget) { fades.push_back((widget.*fade)()); });
    return eng::all(std::move(fades));
}

void ScreenItem::Show(bool willBeOnTop, int positionFromTop, Place place, Again again)
{
    if (!m_Screen)
        return;
    eng::Object& object = m_Screen->object();
    if (place == Place::Change)
        object.setIndex(std::max(object.parent()->childCount() - 1 - positionFromTop, 0));
    if (!m_Visible || again == Again::Forced) {
        object.setActive(true);
        m_Visible = true;
        m_Screen->StopFollowing(); // it may be shown again without having been hidden
        eng::guard(&object, [&] { m_Screen->OnShow(willBeOnTop); });
        ForEachWidget([&](ScreenWidget& widget) {
            widget.StopFollowing();
            widget.OnShow(willBeOnTop);
        });
    }
    m_TopScreen = willBeOnTop;
    if (m_Screen)
        eng::guard(&object, [&] { m_Screen->OnStackChange(true, willBeOnTop ? 0 : positionFromTop); });
}

void ScreenItem::ScreenWillChange()
{
    if (m_Screen)
        eng::guard(m_Screen.get(), [&] { m_Screen->OnScreenWillChange(); });
}

void ScreenItem::BeforeHide(bool stayOnStack, int positionFromTop)
{
    if (!m_Visible || !m_Screen)
        return;
    const bool isOnTop = positionFromTop == 0;
    ForEachWidget([&](ScreenWidget& widget) { widget.OnBeforeHide(stayOnStack, isOnTop); });
    eng::guard(m_Screen.get(), [&] { m_Screen->OnBeforeHide(stayOnStack, isOnTop); });
}

void ScreenItem::Hide(bool stayOnStack, int positionFromTop)
{
    if (!m_Screen)
        return;
    eng::Object& object = m_Screen->object();
    const bool isOnTop = positionFromTop == 0;
    if (!stayOnStack)
        object.setFirst();
    m_TopScreen = false;
    eng::guard(&object, [&] { m_Screen->OnStackChange(false, positionFromTop); });
    if (!m_Visible)
        return;
    ForEachWidget([&](ScreenWidget& widget) {
        widget.StopFollowing();
        widget.OnHide(stayOnStack, isOnTop);
    });
    m_Screen->StopFollowing();
    eng::guard(&object, [&] { m_Screen->OnHide(stayOnStack, isOnTop); });
    m_Visible = false;
    object.setActive(false);
}

void ScreenItem::CleanUp()
{
    ForEachWidget([](ScreenWidget& widget) { widget.OnCleanUp(false); });
    if (m_Screen)
        eng::guard(m_Screen.get(), [&] { m_Screen->CleanUp(); });
}

void ScreenItem::HideInstant(bool stayOnStack, int positionFromTop)
{
    if (m_Initialized && m_Screen) {
        Hide(stayOnStack, positionFromTop);
        if (!stayOnStack)
            CleanUp();
    }
    m_IsScreenOnStack = stayOnStack;
}

eng::Task<> ScreenItem::HideAsync(bool stayOnStack, int positionFromTop)
{
    const auto self = shared_from_this();
    if (!m_Visible)
        co_return;
    if (m_Screen) {
        std::vector<eng::Task<>> fades;
        fades.push_back(FadeWidgets(&ScreenWidget::OnFadeOut));
        fades.push_back(m_Screen->OnFadeOut());
        try {
            co_await eng::all(std::move(fades));
        } catch (...) { // a broken fade doesn't keep the screen open
            eng::reportFailure(std::current_exception(), m_Screen.get());
        }
        Hide(stayOnStack, positionFromTop);
        CleanUp();
    }
    m_IsScreenOnStack = false;
}

eng::Task<bool> ScreenItem::OnCanHideScreen(bool isTopScreen)
{
    return m_Screen ? m_Screen->OnCanHideScreen(isTopScreen) : eng::finished(true);
}

} // namespace Corvane
