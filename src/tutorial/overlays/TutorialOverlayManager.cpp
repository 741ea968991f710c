/*
 * Shows one overlay at a time, each in a ScreenItem of its own that is given this object as its
 * loader. Show and Hide both swap m_Shown, and Show compares it after its waits, so a newer call
 * cancels an older one.
 */
#include "tutorial/overlays/TutorialOverlayManager.h"

#include "ui/screens/ScreenItem.h"

namespace Corvane {

namespace {

// Shares ownership of the item, which has to outlive the fade although m_Shown has already let go
// of it.
eng::Task<> FadeAway(std::shared_ptr<ScreenItem> overlay)
{
    overlay->BeforeHide(ScreenItem::Visit::Ends, 0);
    co_await overlay->FadeOut();
    overlay->Hide(ScreenItem::Visit::Ends, 0);
    overlay->DeInitialize();
}

} // namespace

void TutorialOverlayManager::DeInitialize()
{
    if (const auto overlay = std::exchange(m_Shown, nullptr))
        overlay->DeInitialize();
}

eng::Task<eng::Handle<BaseTutorialOverlay>> TutorialOverlayManager::Show(
    eng::AssetAddress overlay, TutorialOverlayData data)
{
    Hide();
    const eng::CancelToken life = eng::life(*this);
    IScreenLoader& loader = *this;
    const auto shown = std::make_shared<ScreenItem>(ScreenSettingID(), 0, Context(), loader, object());
    // Set before the first wait, so that a Hide during loading finds this item.
    m_Shown = shown;
    const auto requireCurrent = [&] {
        life.throwIfCancelled();
        if (m_Shown != shown)
            eng::throwCancelled();
    };
    try {
        // LoadScreen reads the address from here and ignores its id, so this must come before
        // Initialize.
        m_Wanted = std::move(overlay);
        co_await shown->Initialize(true);
        requireCurrent();
        co_await shown->SetupBeforeShow({.Visit = std::make_shared<char>(), .Data = {std::move(data)}});
        requireCurrent();
        shown->Show(0);
        eng::detach(shown->FadeIn());
        co_return eng::Handle(eng::as<BaseTutorialOverlay>(shown->GetScreen()));
    } catch (...) {
        // A call that has been replaced must not hide its successor. The life is checked first, as
        // m_Shown goes with this object.
        if (!life.isCancelled() && m_Shown == shown)
            Hide();
        throw;
    }
}

void TutorialOverlayManager::Hide()
{
    if (const auto overlay = std::exchange(m_Shown, nullptr))
        eng::detach(FadeAway(overlay));
}

eng::Task<ScreenView*> TutorialOverlayManager::LoadScreen(ScreenSettingID, eng::Handle<eng::Object> parent)
{
    const auto loaded = co_await eng::load<BaseTutorialOverlay>(m_Wanted, eng::life(*parent));
    co_return &eng::copy(*loaded, parent.get(), eng::KeepPlace::Local, eng::CopyStart::SwitchedOff);
}

} // namespace Corvane
