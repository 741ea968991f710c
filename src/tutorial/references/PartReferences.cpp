/*
 * Registers a part of a screen with the tutorial service while the screen is on top. The template
 * holds the whole life cycle and its flag, and an heir adds just the part, through GetPart.
 */
#include "core/Lifecycle.h"
#include "engine/ui/Group.h"
#include "engine/ui/ScrollView.h"
#include "framework/IContext.h"
#include "tutorial/TutorialService.h"
#include "ui/screens/ScreenWidget.h"

// Let tutorials find parts of their screen while that is on top.
namespace Corvane {

// Known points to the member of TutorialService that holds the references; its type makes the
// compiler refuse a Part of another kind.
template <class Part, TutorialReferences<Part> TutorialService::* Known>
class PartReference : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED_TEMPLATE(PartReference, ScreenWidget)
    FIELD(TutorialItemGuidReference, m_GuidReference);

protected:
    // Called at registration and not before, so an heir's handle has to be set by the time its
    // screen shows on top.
    virtual Part& GetPart() const = 0;

private:
    void Initialize(IContext& context) final
    {
        // Points into the service itself, so it's valid only as long as that lives. OnShow needs
        // it to be set.
        m_Known = &(context.Services().Require<TutorialService>()->*Known);
    }
    void OnShow(bool isOnTop) final
    {
        if (isOnTop && !std::exchange(m_Registered, true))
            m_Known->Register(m_GuidReference, GetPart());
    }
    void OnBeforeHide(bool, bool) final
    {
        if (std::exchange(m_Registered, false))
            m_Known->Unregister(m_GuidReference);
    }
    void OnCleanUp(bool destroyed) final
    {
        // Unregisters if no hide came before; otherwise the flag is already down.
        if (destroyed)
            OnBeforeHide(false, false);
    }

    TutorialReferences<Part>* m_Known = nullptr;
    bool m_Registered = false;
};

using GroupReference = PartReference<eng::Group, &TutorialService::Groups>;
class CanvasGroupReference final : public GroupReference {
    DESCRIBED(CanvasGroupReference, GroupReference)
    FIELD(eng::Handle<eng::Group>, m_CanvasGroup);
    eng::Group& GetPart() const override { return *m_CanvasGroup; }
};

using ListReference = PartReference<eng::ScrollView, &TutorialService::ScrollViews>;
class ScrollRectReference final : public ListReference {
    DESCRIBED(ScrollRectReference, ListReference)
    FIELD(eng::Handle<eng::ScrollView>, m_ScrollRect);
    eng::ScrollView& GetPart() const override { return *m_ScrollRect; }
};

} // namespace Corvane
