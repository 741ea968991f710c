/*
 * Keeps the open screens of a scene in a stack and brings what is visible in line with the list it
 * is given. Prepare loads and sets up what will be seen and may fail; Open then swaps the stack,
 * shows what comes, waits for the fades and closes what leaves. Both take their items from
 * GetItem, so they work on the same objects, and m_Items can keep a closed screen loaded for its
 * next visit. SetUp has to run before an item is asked for, because new items take their context
 * and loader from it.
 */
#include "ui/screens/ScreenHolder.h"

#include "engine/tasks/Join.h"
#include "ui/screens/ScreenSetting.h"

namespace Corvane {

namespace {

/// A screen that can't be loaded now may be when it is opened: nobody is kept waiting for it.
eng::Task<> Cache(std::shared_ptr<ScreenItem> screen)
{
    try {
        co_await screen->Initialize(false);
    } catch (...) {
        // Being cancelled is no failure to load: it has to reach the caller that waits.
        if (eng::isCancelled(std::current_exception()))
            throw;
        eng::reportFailure(std::current_exception());
    }
}

} // namespace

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
    // The list is emptied before the loop, so a call back into the holder can't change what is
    // being walked through.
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

bool ScreenHolder::IsOnStack(const ScreenSettingID& id) const
{
    return std::ranges::any_of(m_ScreenStack, [&](const Item& item) { return item->GetScreenId() == id; });
}

bool ScreenHolder::IsOnStack(const ScreenItem& item) const
{
    return std::ranges::any_of(m_ScreenStack, [&](const Item& open) { return open.get() == &item; });
}

std::shared_ptr<ScreenItem> ScreenHolder::GetItem(const ScreenSettingID& id, int copy)
{
    if (!id.IsValid())
        throw eng::Error(
            eng::ErrorKind::Argument, "ScreenHolder: Invalid ScreenId request!!! " + id.ToString());
    for (const Item& item : m_Items)
        if (item->GetScreenId() == id && item->Copy() == copy)
            return item;
    return m_Items.emplace_back(
        std::make_shared<ScreenItem>(id, copy, *m_Context, *m_ScreenLoader, *m_ScreenRootTransform));
}

eng::Task<bool> ScreenHolder::CanClose(const SceneryVisit& visit)
{
    const auto item = std::ranges::find(m_ScreenStack, visit, &ScreenItem::CurrentVisit);
    // A visit without an open screen has nothing that could refuse, so it may close.
    return item == m_ScreenStack.end() ? eng::finished(true) : (*item)->OnCanHideScreen(*item == Top());
}

/// From the top down, as far as one can look through.
std::vector<ScreenHolder::Item> ScreenHolder::Seen() const
{
    std::vector<Item> seen;
    // With A, B and C open, C on top: if C lets one look through and B doesn't, the answer is C,
    // B. The index in it is the position from the top that Show expects.
    for (size_t i = m_ScreenStack.size(); i-- > 0;) {
        seen.push_back(m_ScreenStack[i]);
        if (!seen.back()->ShowScreensUnder())
            break;
    }
    return seen;
}

// --- opening and closing

eng::Task<> ScreenHolder::CacheScreens(std::vector<ScreenSettingID> ids)
{
    std::vector<eng::Task<>> loads;
    for (const ScreenSettingID& id : ids)
        eng::guard(nullptr, [&] { loads.push_back(Cache(GetItem(id))); });
    return eng::all(std::move(loads));
}

eng::Task<> ScreenHolder::Prepare(std::vector<OpenScreen> open)
{
    const eng::CancelToken life = eng::life(*this);
    // From the top down, as in Seen. Whether a screen shows those under it is known only once it
    // is loaded, so Initialize has to come before that question. Screens below an opaque one
    // aren't loaded here.
    for (size_t i = open.size(); i-- > 0;) {
        const Item item = GetItem(open[i].Id, open[i].Copy);
        co_await item->Initialize(true);
        try {
            co_await item->SetupBeforeShow(open[i]);
        } catch (...) { // the way back stays open, though a page may have a gap
            if (!open[i].WasShown || eng::isCancelled(std::current_exception()))
                throw;
            eng::reportFailure(std::current_exception(), item->GetScreen());
        }
        life.throwIfCancelled();
        if (!item->ShowScreensUnder())
            break;
    }
}

/// Answers the screens that go now, the top one first: their visit is over, or they are covered.
std::vector<ScreenHolder::Going> ScreenHolder::Replace(const std::vector<OpenScreen>& open)
{
    std::vector<Item> stack;
    for (const OpenScreen& screen : open)
        stack.push_back(GetItem(screen.Id, screen.Copy));
    // From here on `stack` holds the old screens and m_ScreenStack the new ones, which Seen looks
    // at below.
    stack.swap(m_ScreenStack);
    if (m_ShowIfNoScreen)
        m_ShowIfNoScreen->setActive(m_ScreenStack.empty());

    const std::vector<Item> seen = Seen();
    std::vector<Going> going;
    for (size_t i = stack.size(); i-- > 0;) {
        const Item& item = stack[i];
        // Compared by visit and not by item: the same item may be open again for another visit,
        // and its old visit is over all the same.
        const bool isOver = item->CurrentVisit()
            && std::ranges::find(open, item->CurrentVisit(), &OpenScreen::Visit) == open.end();
        // Positions count in the old stack. If A is open and an opaque B comes on top, A goes with
        // Stays at position 0, where it was until now. If B closes again, B goes with Ends at 0,
        // and A isn't in the answer.
        if (isOver || (item->IsVisible() && std::ranges::find(seen, item) == seen.end()))
            going.push_back({item, isOver ? ScreenItem::Visit::Ends : ScreenItem::Visit::Stays,
                static_cast<int>(stack.size() - 1 - i)});
    }
    return going;
}

eng::Task<> ScreenHolder::Open(std::vector<OpenScreen> open)
{
    const eng::CancelToken life = eng::life(*this);
    // Taken before Replace swaps the stack. The shared pointer also keeps the item alive through
    // the fades, even if it is unloaded meanwhile.
    const Item oldTop = Top();
    std::vector<Going> going = Replace(open);
    for (const Going& screen : going)
        screen.Screen->BeforeHide(screen.Visit, screen.PositionFromTop);
    // What remains in `going` is the old top and whatever is only covered; these stay visible
    // until the fades are over.
    std::erase_if(going, [&](const Going& screen) {
        if (screen.Screen == oldTop || screen.Visit == ScreenItem::Visit::Stays)
            return false;
        Close(screen); // it lay below, and isn't seen on its way out
        return true;
    });

    // Going from the bottom up and putting each one last leaves the objects in the order of the
    // stack, the top one at the end.
    for (const Item& item : m_ScreenStack)
        if (item->IsValid())
            item->GetScreen()->object().setLast();
    const std::vector<Item> seen = Seen();
    for (size_t i = 0; i < seen.size(); ++i)
        seen[i]->Show(static_cast<int>(i));
    // Without any open screen this is true as well, which agrees with the initial value of
    // m_TransparentStack.
    const bool transparent = std::ranges::all_of(seen, &ScreenItem::IsTransparent);
    if (transparent)
        TellTransparency(true); // the world comes before the fades, and goes after them
    co_await Fade(oldTop, going);
    life.throwIfCancelled();
    for (const Going& screen : going)
        Close(screen);
    // Receivers hear of an opaque stack only now, when the fades are done. If it is transparent
    // they were told above, and this call changes nothing.
    TellTransparency(transparent);
}

/// Whatever is seen fades in, once: also what was only covered until now, or had to fade away.
eng::Task<> ScreenHolder::Fade(Item oldTop, std::vector<Going> going)
{
    std::vector<eng::Task<>> fades;
    for (const Item& item : Seen())
        if (!item->HasFadedIn())
            fades.push_back(item->FadeIn());
    // Replace lists the going screens from the top down, so an old top that leaves is the first
    // one.
    const bool leaves
        = !going.empty() && going.front().Screen == oldTop && going.front().Visit == ScreenItem::Visit::Ends;
    if (leaves) {
        // The stack was put in order without it, so it must be moved in front again to fade out
        // above the new screens.
        if (oldTop->IsValid())
            oldTop->GetScreen()->object().setLast();
        // An opaque old top waits until the others have faded in behind it. The exchange empties
        // `fades`, so they aren't awaited again at the end. A transparent one fades out together
        // with them.
        if (!oldTop->IsTransparent()) // behind it nobody sees the others come
            co_await eng::all(std::exchange(fades, {}));
        fades.push_back(oldTop->FadeOut());
    } else if (Top()->IsTransparent()) { // it wants to be alone over the world
        // FadeOut also takes back HasFadedIn, so a covered screen fades in again when it is
        // uncovered.
        for (const Going& screen : going)
            fades.push_back(screen.Screen->FadeOut());
    }
    co_await eng::all(std::move(fades));
}

void ScreenHolder::Close(const Going& screen)
{
    screen.Screen->Hide(screen.Visit, screen.PositionFromTop);
    // An item whose visit has ended may already be in the new stack for another visit, and must
    // stay loaded then.
    if (!IsOnStack(*screen.Screen))
        UnloadIfNotKept(*screen.Screen);
}

void ScreenHolder::Rest(const std::vector<OpenScreen>& open)
{
    std::vector<Going> going = Replace(open);
    // Replace has already listed what is covered or over. What would be seen in the new stack is
    // added here, so that nothing stays visible, while the stack itself is kept for the return.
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
    // Show calls OnShow only on a screen that isn't visible, so all are hidden first. Stays keeps
    // their visit and data.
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
    // The new state is stored before the walk. A receiver that registers during it is added behind
    // the index, isn't reached here, and gets the new state from RegisterTransparency.
    for (size_t i = m_TransparencyReceivers.size(); i-- > 0;)
        m_TransparencyReceivers[i]->SetTransparency(transparent);
}

void ScreenHolder::ScreenWillChange()
{
    if (const Item top = Top())
        top->ScreenWillChange();
}

/// One copy of each screen waits for its next visit, but not on weak devices.
void ScreenHolder::UnloadIfNotKept(ScreenItem& item)
{
    const ScreenSetting& setting = *item.GetScreenId();
    // Without a performance service no device counts as weak. A level equal to the setting's limit
    // already does.
    const bool isWeak = setting.m_UnloadByPerformanceOnRemoveFromStack && m_PerformanceService
        && m_PerformanceService->Details() <= setting.m_UnloadPerformance;
    if (item.Copy() > 0 || isWeak)
        Unload(item);
}

void ScreenHolder::Unload(ScreenItem& item)
{
    // The list may hold the last pointer to the item, so callers need one of their own if they use
    // it after this call.
    item.DeInitialize();
    std::erase_if(m_Items, [&](const Item& other) { return other.get() == &item; });
}

void ScreenHolder::UnloadUnusedScreens()
{
    // Unload erases from m_Items, so the loop runs over a copy. Items that still load, or are
    // prepared and not yet shown, are left alone.
    for (const Item& item : std::vector(m_Items))
        if (item->IsInitialized() && !IsOnStack(*item) && !item->IsInUse())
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
    // Other code can run at each co_await and change m_Items; the copy keeps the loop and its
    // items valid.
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
    // An update may open or unload screens. The index survives a list that grows, and the pointer
    // made here keeps the item alive during its own update.
    for (size_t i = 0; i < m_Items.size(); ++i)
        Item(m_Items[i])->OnUpdate(time);
}

} // namespace Corvane
