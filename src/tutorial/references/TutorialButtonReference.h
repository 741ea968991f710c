#pragma once

#include "core/Lifecycle.h"
#include "engine/ui/Group.h"
#include "tutorial/IButtonReference.h"
#include "tutorial/TutorialReferences.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

class TutorialService;

/// Lets tutorials find a button of its screen while that is on top.
class TutorialButtonReference : public ScreenWidget, public IInitializeWithContext, private IButtonReference {
    DESCRIBED(TutorialButtonReference, ScreenWidget)
    FIELD(TutorialItemGuidReference, m_GuidReference);
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<eng::Object>, m_HighlightTarget); // none: the button
    FIELD(eng::Handle<eng::Group>, m_CanvasGroup); // what fades when the button comes

protected:
    virtual GuiButton* GetButton() const { return m_Button.get(); } // heirs find it when it's wanted

private:
    void Initialize(IContext& context) override;
    void OnShow(bool isOnTop) override;
    void OnBeforeHide(bool stayOnStack, bool isOnTop) override;
    void OnCleanUp(bool destroyed) override;

    GuiButton& RequireButton() const;
    void ButtonClick() override;
    void SetInteractable(bool interactable) override;
    eng::Rectangle& GetTransform() const override;
    eng::Group* GetCanvasGroup() const override { return m_CanvasGroup.get(); }

    TutorialService* m_TutorialService = nullptr;
    bool m_Registered = false;
};

} // namespace Corvane
