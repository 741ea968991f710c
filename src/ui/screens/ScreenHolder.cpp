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
    if (m_ShowIfNoScreen)
        m_ShowIfNoScreen->setActive(true);
}

void ScreenHolder::TearDown()
{
    while (const Item top = Top()) {
        top->BeforeHide(ScreenItem::Visit::Ends, 0);
        top->Hide(ScreenItem::Visit::Ends, 0);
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

std::shared_ptr<ScreenItem> ScreenHolder::GetItem(const ScreenSettingID& id)
{
    if (!id.IsValid())
        throw eng::Error(
            eng::ErrorKind::Argument, "ScreenHolder: Invalid ScreenId request!!! " + id.ToString());
    for (const Item& item : m_Items)
        if (item->GetScreenId() == id)
            return item;
    return m_Items.emplace_back(
        std::make_shared<ScreenItem>(id, *m_Context, *m_ScreenLoader, *m_ScreenRootTransform));
}

eng::Task<bool> ScreenHolder::CanClose(const OpenScreen& screen)
{
    const int position = PositionOf(screen.Id);
    const Item item = position < 0 ? nullptr : m_ScreenStack[static_cast<size_t>(position)];
    return item && item->CurrentVisit() == screen.Visit ? item->OnCanHideScreen(item == Top())
                                                        : eng::finished(true);
}

/// From the top down, as far as one can look through.
std::vector<ScreenHolder::Item> ScreenHolder::Seen() const
{
    std::vector<Item> seen;
    for (size_t i = m_ScreenStack.size(); i-- > 0;) {
        seen.push_back(m_ScreenStack[i]);
        if (!seen.back()->IsTransparent() || !seen.back()->ShowScreensUnder())
            break;
    }
    return seen;
}

// --- opening and closing

eng::Task<> ScreenHolder::CacheScreens(std::vector<ScreenSettingID> ids)
{
    std::vector<eng::Task<>> loads;
    for (const ScreenSettingID& id : ids)
        loads.push_back(GetItem(id)->Initialize(false));
    return eng::all(std::move(loads));
}

eng::Task<> ScreenHolder::Prepare(std::vector<OpenScreen> open)
{
    const eng::CancelToken life = eng::life(*this);
    for (size_t i = open.size(); i-- > 0;) {
        const Item item = GetItem(open[i].Id);
        co_await item->Initialize(true);
        try {
            co_await item->SetupBeforeShow(open[i]);
        } catch (...) { // the way back stays open, though a page may have a gap
            if (!open[i].WasShown || eng::isCancelled(std::current_exception()))
                throw;
            eng::reportFailure(std::current_exception(), item->GetScreen());
        }
        life.throwIfCancelled();
        if (!item->IsTransparent() || !item->ShowScreensUnder())
            break;
    }
}

/// Answers the screens that go now, the top one first: their visit is over, or they are covered.
std::vector<ScreenHolder::Going> ScreenHolder::Replace(const std::vector<OpenScreen>& open)
{
    std::vector<Item> stack;
    for (const OpenScreen& screen : open)
        stack.push_back(GetItem(screen.Id));
    stack.swap(m_ScreenStack);
    if (m_ShowIfNoScreen)
        m_ShowIfNoScreen->setActive(m_ScreenStack.empty());

    const std::vector<Item> seen = Seen();
    std::vector<Going> going;
    for (size_t i = stack.size(); i-- > 0;) {
        const Item& item = stack[i];
        const bool isOver
            = item->CurrentVisit() != 0 && std::ranges::none_of(open, [&](const OpenScreen& screen) {
                  return screen.Id == item->GetScreenId() && screen.Visit == item->CurrentVisit();
              });
        if (isOver || (item->IsVisible() && std::ranges::find(seen, item) == seen.end()))
            going.push_back({item, isOver ? ScreenItem::Visit::Ends : ScreenItem::Visit::Stays,
                static_cast<int>(stack.size() - 1 - i)});
    }
    return going;
}

eng::Task<> ScreenHolder::Open(std::vector<OpenScreen> open, Fades fades)
{
    const eng::CancelToken life = eng::life(*this);
    const Item oldTop = Top();
    std::vector<Going> going = Replace(open);
    for (const Going& screen : going)
        screen.Screen->BeforeHide(screen.Visit, screen.PositionFromTop);
    std::erase_if(going, [&](const Going& screen) {
        if (screen.Screen == oldTop || screen.Visit == ScreenItem::Visit::Stays)
            return false;
        Close(screen); // it lay below, and isn't seen on its way out
        return true;
    });

    for (const Item& item : m_ScreenStack)
        if (item->IsValid())
            item->GetScreen()->object().setLast();
    const std::vector<Item> seen = Seen();
    for (size_t i = 0; i < seen.size(); ++i)
        seen[i]->Show(static_cast<int>(i));
    const bool transparent = std::ranges::all_of(seen, &ScreenItem::IsTransparent);
    if (transparent)
        TellTransparency(true); // the world comes before the fades, and goes after them
    if (fades == Fades::Yes && Top() != oldTop)
        co_await Fade(oldTop, going);
    life.throwIfCancelled();
    for (const Going& screen : going)
        Close(screen);
    TellTransparency(transparent);
}

/// An old top screen that leaves fades away over what comes; else the new one fades in over the old.
eng::Task<> ScreenHolder::Fade(Item oldTop, std::vector<Going>& going)
{
    if (!going.empty() && going.front().Screen == oldTop && going.front().Visit == ScreenItem::Visit::Ends) {
        if (oldTop->IsValid())
            oldTop->GetScreen()->object().setLast();
        return oldTop->FadeOut();
    }
    std::vector<eng::Task<>> fades;
    fades.push_back(Top()->FadeIn());
    if (Top()->IsTransparent()) // it wants to be alone over the world
        for (Going& screen : going) {
            fades.push_back(screen.Screen->FadeOut());
            screen.Visit = ScreenItem::Visit::Ends;
        }
    return eng::all(std::move(fades));
}

void ScreenHolder::Close(const Going& screen)
{
    screen.Screen->Hide(screen.Visit, screen.PositionFromTop);
    if (!IsOnStack(screen.Screen->GetScreenId()))
        UnloadOnWeakDevices(*screen.Screen);
}

void ScreenHolder::Rest(const std::vector<OpenScreen>& open)
{
    std::vector<Going> going = Replace(open);
    for (const Item& item : Seen())
        if (item->IsVisible())
            going.push_back({item, ScreenItem::Visit::Stays, item == Top() ? 0 : 1});
    for (const Going& screen : going) {
        screen.Screen->BeforeHide(screen.Visit, screen.PositionFromTop);
        Close(screen);
    }
}

void ScreenHolder::ShowAnew()
{
    const std::vector<Item> seen = Seen();
    for (size_t i = 0; i < seen.size(); ++i) {
        seen[i]->BeforeHide(ScreenItem::Visit::Stays, static_cast<int>(i));
        seen[i]->Hide(ScreenItem::Visit::Stays, static_cast<int>(i));
    }
    for (size_t i = 0; i < seen.size(); ++i)
        seen[i]->Show(static_cast<int>(i));
}

void ScreenHolder::TellTransparency(bool transparent)
{
    if (std::exchange(m_TransparentStack, transparent) == transparent)
        return;
    for (size_t i = m_TransparencyReceivers.size(); i-- > 0;)
        m_TransparencyReceivers[i]->SetTransparency(transparent);
}

void ScreenHolder::ScreenWillChange()
{
    if (const Item top = Top())
        top->ScreenWillChange();
}

void ScreenHolder::UnloadOnWeakDevices(ScreenItem& item)
{
    const ScreenSetting& setting = *item.GetScreenId().operator->();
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
