#include "ui/screens/ScreenHolder.h"

#include "engine/tasks/Join.h"
#include "ui/screens/ScreenSetting.h"

namespace Corvane {

void ScreenHolder::SetUp(
    IContext& sceneContext, std::unique_ptr<IScreenLoader> screenLoader, IPerformanceService* performance)
{
    m_Context = &sceneContext;
    m_ScreenLoader = std::move(screenLoader);
    m_PerformanceService = performance;
    SetBlockingStatus(false);
    ShowWhatShows();
}

void ScreenHolder::TearDown()
{
    while (const Item top = Top()) {
        top->BeforeHide(false, 0);
        top->HideInstant(false, 0);
        m_ScreenStack.pop_back();
    }
    for (const Item& item : std::exchange(m_Items, {}))
        item->DeInitialize();
}

// --- asking

ScreenView* ScreenHolder::GetTopOnStack() const
{
    return m_ScreenStack.empty() ? nullptr : m_ScreenStack.back()->GetScreen();
}

ScreenSettingID ScreenHolder::GetTopOnStackId() const
{
    return m_ScreenStack.empty() ? ScreenSettingID() : m_ScreenStack.back()->GetScreenId();
}

int ScreenHolder::PositionOf(const ScreenSettingID& id) const
{
    for (size_t i = m_ScreenStack.size(); i-- > 0;)
        if (m_ScreenStack[i]->GetScreenId() == id)
            return static_cast<int>(i);
    return -1;
}

void ScreenHolder::RequireSettings(const ScreenSettingID& id, std::string_view request) const
{
    if (!id.IsValid())
        throw eng::Error(eng::ErrorKind::Argument,
            "ScreenHolder." + std::string(request) + ": Invalid ScreenId request!!! " + id.ToString());
}

ScreenHolder::Item ScreenHolder::GetScreenItem(const ScreenSettingID& id)
{
    for (const Item& item : m_Items)
        if (item->GetScreenId() == id)
            return item;
    return m_Items.emplace_back(
        std::make_shared<ScreenItem>(id, *m_Context, *m_ScreenLoader, *m_ScreenRootTransform));
}

// --- opening

eng::Task<> ScreenHolder::InitializeScreen(ScreenSettingID id)
{
    RequireSettings(id, "Initialize");
    return GetScreenItem(id)->Initialize(true);
}

eng::Task<> ScreenHolder::CacheScreens(std::vector<ScreenSettingID> ids)
{
    std::vector<eng::Task<>> loads;
    for (const ScreenSettingID& id : ids) {
        RequireSettings(id, "CacheScreen");
        loads.push_back(GetScreenItem(id)->Initialize(false));
    }
    return eng::all(std::move(loads));
}

eng::Task<> ScreenHolder::PrepareToShow(ScreenSettingID id, const DependencyLocator& dataDelivery)
{
    RequireSettings(id, "PrepareToShow");
    return GetScreenItem(id)->SetupBeforeShow(dataDelivery);
}

std::shared_ptr<ScreenItem> ScreenHolder::Show(const ScreenSettingID& id, At at)
{
    const bool isOnTop = IsOnTop(id);
    const Item item = isOnTop ? Top() : BeginShow(id, at);
    // A screen that comes under the top one counts as the top: that one is about to be closed.
    item->ShowInstant(true, isOnTop || at == At::Top ? 0 : 1,
        isOnTop ? ScreenItem::Place::Keep : ScreenItem::Place::Change);
    ShowWhatShows();
    if (!isOnTop)
        TellTransparency();
    item->EndOperation();
    return item;
}

eng::Task<std::shared_ptr<ScreenItem>> ScreenHolder::ShowAsync(ScreenSettingID id, At at)
{
    if (IsOnTop(id))
        co_return Show(id, at);
    const Item item = BeginShow(id, at);
    const eng::CancelToken life = eng::life(*this);
    try {
        co_await item->ShowAsync(at == At::Top);
    } catch (...) { // shown without its fade: better than half open
        eng::reportFailure(std::current_exception(), item->GetScreen());
    }
    item->EndOperation();
    life.throwIfCancelled();
    ShowWhatShows();
    TellTransparency();
    co_return item;
}

ScreenHolder::Item ScreenHolder::BeginShow(const ScreenSettingID& id, At at)
{
    RequireSettings(id, "ShowAsync");
    const Item item = GetScreenItem(id);
    item->BeginOperation();
    if (const Item top = Top(); top && at == At::Top)
        top->SetNotOnTop();
    std::erase(m_ScreenStack, item);
    m_ScreenStack.insert(m_ScreenStack.end() - (at == At::Top || m_ScreenStack.empty() ? 0 : 1), item);

    const Item top = Top();
    WarnCovered(top->IsTransparent() && top->ShowScreensUnder());
    FadeCovered();
    return item;
}

/// Tells those under the top that they won't be seen any more.
void ScreenHolder::WarnCovered(bool showsThrough)
{
    for (int i = static_cast<int>(m_ScreenStack.size()) - 2; i >= 0; --i) {
        ScreenItem& item = *m_ScreenStack[static_cast<size_t>(i)];
        if (!item.IsValid())
            continue;
        if (!showsThrough)
            item.BeforeHide(true, FromTop(i));
        showsThrough = showsThrough && item.IsTransparent();
    }
}

/// Under a transparent screen that wants to be alone the others fade out; opaque ones just cover them.
void ScreenHolder::FadeCovered()
{
    const Item top = Top();
    if (!top->IsTransparent() || top->ShowScreensUnder())
        return;
    for (int i = static_cast<int>(m_ScreenStack.size()) - 2; i >= 0; --i) {
        ScreenItem& item = *m_ScreenStack[static_cast<size_t>(i)];
        if (!item.IsValid())
            return;
        eng::detach(item.HideAsync(true, FromTop(i)));
    }
}

void ScreenHolder::ShowWhatShows()
{
    if (m_ShowIfNoScreen)
        m_ShowIfNoScreen->setActive(m_ScreenStack.empty());
    const Item top = Top();
    if (!top || !top->IsValid())
        return;
    bool showsThrough = top->IsTransparent() && top->ShowScreensUnder();
    for (int i = static_cast<int>(m_ScreenStack.size()) - 2; i >= 0; --i) {
        const Item item = m_ScreenStack[static_cast<size_t>(i)];
        if (!item->IsValid())
            continue;
        if (showsThrough) {
            item->ShowInstant(false, FromTop(i), ScreenItem::Place::Keep);
            showsThrough = item->IsTransparent() && item->ShowScreensUnder();
        } else if (item->IsVisible()) {
            item->HideInstant(true, FromTop(i));
        }
    }
}

void ScreenHolder::TellTransparency()
{
    const bool transparent = std::all_of(m_ScreenStack.begin(), m_ScreenStack.end(),
        [](const Item& item) { return !item->IsValid() || !item->IsVisible() || item->IsTransparent(); });
    if (std::exchange(m_TransparentStack, transparent) == transparent)
        return;
    for (size_t i = m_TransparencyReceivers.size(); i-- > 0;)
        m_TransparencyReceivers[i]->SetTransparency(transparent);
}

// --- closing

eng::Task<bool> ScreenHolder::CanClose(ScreenSettingID id)
{
    const int position = PositionOf(id);
    return position < 0
        ? eng::finished(true)
        : m_ScreenStack[static_cast<size_t>(position)]->OnCanHideScreen(FromTop(position) == 0);
}

eng::Task<> ScreenHolder::Close(ScreenSettingID id, Closing closing)
{
    RequireSettings(id, "Close");
    return Queue([this, id, closing] { return CloseNow(id, closing); });
}

eng::Task<> ScreenHolder::CloseUntil(ScreenSettingID id, Closing closing)
{
    RequireSettings(id, "CloseUntil");
    return Queue([this, id, closing] { return CloseUntilNow(id, closing); });
}

eng::Task<> ScreenHolder::Queue(std::function<eng::Task<>()> work)
{
    const eng::Promise<> done;
    m_Requests.push_back({std::move(work), done});
    if (!m_ProcessIsRunning)
        eng::detach(RunRequests());
    return done.task();
}

eng::Task<> ScreenHolder::RunRequests()
{
    const eng::CancelToken life = eng::life(*this);
    m_ProcessIsRunning = true;
    while (!m_Requests.empty()) {
        const Request request = std::move(m_Requests.front());
        m_Requests.pop_front();
        try {
            co_await request.Work();
            request.Done.succeed();
        } catch (...) {
            request.Done.fail(std::current_exception());
        }
        life.throwIfCancelled();
    }
    m_ProcessIsRunning = false;
}

eng::Task<> ScreenHolder::CloseNow(ScreenSettingID id, Closing closing)
{
    if (closing == Closing::Normal && !co_await CanClose(id))
        co_return;
    if (const int position = PositionOf(id); position >= 0)
        co_await CloseOne(position, closing, Reveal::UnderTop, AfterClose::Remove);
}

eng::Task<> ScreenHolder::CloseUntilNow(ScreenSettingID id, Closing closing)
{
    // Fast: from the lowest upwards, so that none of them is revealed on the way.
    while (!IsOnTop(id) && PositionOf(id) >= 0) {
        const int next
            = closing == Closing::Fast ? PositionOf(id) + 1 : static_cast<int>(m_ScreenStack.size()) - 1;
        co_await CloseOne(next, Closing::Normal, Reveal::UnderTop, AfterClose::Remove);
    }
}

eng::Task<> ScreenHolder::CloseOne(int position, Closing closing, Reveal reveal, AfterClose after)
{
    const Item item = m_ScreenStack[static_cast<size_t>(position)];
    const int fromTop = FromTop(position);
    const bool reveals = fromTop == 0 || reveal == Reveal::Always;
    item->SetClosing(true);
    if (after == AfterClose::Remove)
        m_ScreenStack.erase(m_ScreenStack.begin() + position);
    const Item newTop = Top();
    item->BeforeHide(false, fromTop);
    WarnCovered(newTop && newTop->IsTransparent());
    if (newTop && reveals)
        newTop->ShowInstant(true, 1, ScreenItem::Place::Keep);
    ShowWhatShows();
    TellTransparency();
    if (reveals && closing == Closing::Normal)
        co_await item->HideAsync(false, fromTop);
    else
        item->HideInstant(false, fromTop);
    item->SetClosing(false);
    if (after == AfterClose::Remove)
        UnloadOnWeakDevices(*item);
}

void ScreenHolder::MoveScreen(const ScreenSettingID& id, int positionFromTop)
{
    const int from = PositionOf(id);
    if (from < 0)
        throw eng::Error(eng::ErrorKind::Argument, "MoveScreen: " + id.ToString() + " isn't open");
    const int to = std::clamp(FromTop(positionFromTop), 0, static_cast<int>(m_ScreenStack.size()) - 1);
    if (from == to && FromTop(from) == 0)
        return; // what is revealed is the same screen
    const Item item = m_ScreenStack[static_cast<size_t>(from)];
    m_ScreenStack.erase(m_ScreenStack.begin() + from);
    m_ScreenStack.insert(m_ScreenStack.begin() + to, item);
    eng::detach(
        CloseOne(to, Closing::Fast, from == to ? Reveal::UnderTop : Reveal::Always, AfterClose::StayOnStack));
}

void ScreenHolder::ScreenWillChange()
{
    if (const Item top = Top())
        top->ScreenWillChange();
}

void ScreenHolder::UnloadOnWeakDevices(ScreenItem& item)
{
    const ScreenSetting& setting = *item.GetScreenId().GetSettings();
    if (setting.m_UnloadByPerformanceOnRemoveFromStack && m_PerformanceService
        && m_PerformanceService->Details() <= setting.m_UnloadPerformance)
        Unload(item);
}

void ScreenHolder::Unload(ScreenItem& item)
{
    item.DeInitialize();
    std::erase_if(m_Items, [&](const Item& other) { return other.get() == &item; });
}

void ScreenHolder::UnloadUnusedScreens()
{
    for (const Item& item : std::vector(m_Items))
        if (item->IsInitialized() && !IsOnStack(item->GetScreenId()) && !item->IsInUse())
            Unload(*item);
}

// --- while another scene is shown

void ScreenHolder::HideTopScreen()
{
    for (int i = static_cast<int>(m_ScreenStack.size()) - 1; i >= 0; --i) {
        const Item item = m_ScreenStack[static_cast<size_t>(i)];
        if (!item->IsValid())
            return;
        if (!item->IsVisible())
            continue;
        item->BeforeHide(true, FromTop(i));
        item->HideInstant(true, FromTop(i));
    }
}

void ScreenHolder::ShowStackInstant()
{
    if (const Item top = Top()) {
        top->ShowInstant(true, 0, ScreenItem::Place::Keep, ScreenItem::Again::Forced);
        ShowWhatShows();
    }
}

void ScreenHolder::RegisterTransparency(IScreenTransparency& receiver)
{
    if (std::find(m_TransparencyReceivers.begin(), m_TransparencyReceivers.end(), &receiver)
        == m_TransparencyReceivers.end())
        m_TransparencyReceivers.push_back(&receiver);
    receiver.SetTransparency(m_TransparentStack);
}

void ScreenHolder::SetBlockingStatus(bool blocking)
{
    if (m_InputBlocker)
        m_InputBlocker->setActive(blocking);
}

// --- by the scene

eng::Task<> ScreenHolder::SetupBeforeActivate(const DependencyLocator& dataDelivery)
{
    for (const Item& item : std::vector(m_Items))
        co_await item->SetupBeforeActivate(dataDelivery);
}

void ScreenHolder::Activate()
{
    for (const Item& item : std::vector(m_Items))
        item->Activate();
}

void ScreenHolder::DeActivate()
{
    for (const Item& item : std::vector(m_Items))
        item->DeActivate();
}

void ScreenHolder::OnUpdate(float time)
{
    for (size_t i = 0; i < m_Items.size(); ++i)
        Item(m_Items[i])->OnUpdate(time);
}

} // namespace Corvane
