/*
 * Registers itself, not its button, with the tutorial service, so the button is looked up anew at
 * each use and may change while the screen shows. Whatever needs the button goes through
 * RequireButton, which throws if there is none.
 */
#include "tutorial/references/TutorialButtonReference.h"

#include "framework/IContext.h"
#include "tutorial/TutorialService.h"

namespace Corvane {

void TutorialButtonReference::Initialize(IContext& context)
{
    m_TutorialService = context.Services().Require<TutorialService>();
}

void TutorialButtonReference::OnShow(bool isOnTop)
{
    if (!isOnTop || std::exchange(m_Registered, true))
        return;
    m_TutorialService->Buttons.Register(m_GuidReference, *this);
}

void TutorialButtonReference::OnBeforeHide(bool, bool)
{
    if (std::exchange(m_Registered, false))
        m_TutorialService->Buttons.Unregister(m_GuidReference);
}

void TutorialButtonReference::OnCleanUp(bool destroyed)
{
    if (destroyed)
        OnBeforeHide(false, false);
}

GuiButton& TutorialButtonReference::RequireButton() const
{
    if (GuiButton* button = GetButton())
        return *button;
    throw eng::Error(eng::ErrorKind::InvalidState, "there is no button for " + eng::path(this));
}

void TutorialButtonReference::ButtonClick()
{
    // Looked up once, before anything is sent: a missing button throws here, and all three events
    // reach the same object in the order of a real tap.
    eng::Object& object = RequireButton().object();
    eng::PointerData tap;
    tap.isClickPossible = true;
    tap.under = &object;
    eng::send(object, &eng::PointerEnterHandler::pointerEntered, tap);
    eng::send(object, &eng::PointerDownHandler::pointerDown, tap);
    eng::send(object, &eng::PointerUpHandler::pointerUp, tap);
}

void TutorialButtonReference::SetInteractable(bool interactable)
{
    RequireButton().setInteractable(interactable);
}

eng::Rectangle& TutorialButtonReference::GetTransform() const
{
    // With a highlight target the button isn't looked up, so this works even while there is none.
    return eng::Rectangle::require(m_HighlightTarget ? *m_HighlightTarget : RequireButton().object());
}

} // namespace Corvane
