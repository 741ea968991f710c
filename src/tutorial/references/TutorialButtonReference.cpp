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

void TutorialButtonReference::ButtonClick()
{
    GuiButton* button = GetButton();
    if (!button)
        throw eng::Error(eng::ErrorKind::InvalidState, "there is no button for " + eng::path(this));
    eng::Object& object = button->object();
    eng::PointerData tap;
    tap.isClickPossible = true;
    tap.under = &object;
    eng::send(object, &eng::PointerEnterHandler::pointerEntered, tap);
    eng::send(object, &eng::PointerDownHandler::pointerDown, tap);
    eng::send(object, &eng::PointerUpHandler::pointerUp, tap);
}

void TutorialButtonReference::SetInteractable(bool interactable)
{
    if (GuiButton* button = GetButton())
        button->setInteractable(interactable);
}

eng::Rectangle* TutorialButtonReference::GetTransform() const
{
    const GuiButton* button = GetButton();
    const eng::Object* shown = m_HighlightTarget ? m_HighlightTarget.get()
        : button                                 ? &button->object()
                                                 : nullptr;
    return shown ? eng::Rectangle::of(*shown) : nullptr;
}

} // namespace Corvane
