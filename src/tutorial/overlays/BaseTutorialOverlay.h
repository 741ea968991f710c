#pragma once

#include "core/ui/TextHandler.h"
#include "engine/tasks/Promise.h"
#include "tutorial/overlays/TutorialOverlayData.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// What a tutorial lays over the screens. It lives for one step.
class BaseTutorialOverlay : public SimpleScreen {
    DESCRIBED(BaseTutorialOverlay, SimpleScreen)
public:
    /// The index of the tapped target, or why there can be none. Cancelled when the overlay goes.
    eng::Task<int> Choice() const { return m_Choice.task(); }
    virtual void OnProgressChange(float progress) { static_cast<void>(progress); } // 0..1 of the time-out

protected:
    void Choose(int target) { m_Choice.succeed(target); }
    void Fail(const std::exception_ptr& failure) { m_Choice.fail(failure); }
    /// What fails in it ends the overlay.
    void Run(const eng::Task<>& task)
    {
        eng::detach(task, [overlay = eng::Handle(this)](const std::exception_ptr& failure) {
            if (overlay)
                overlay->Fail(failure);
        });
    }
    const TutorialOverlayData& Data() const { return m_Data; }
    /// Labels that the step has no text for keep their own.
    void ShowTexts(const std::vector<eng::Handle<TextHandler>>& labels) const
    {
        for (size_t i = 0; i < std::min(labels.size(), m_Data.Texts.size()); ++i)
            if (m_Data.Texts[i].HasValidTermId())
                labels[i]->SetText(m_Data.Texts[i].GetTranslation());
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        m_Data = *dataDelivery.Require<TutorialOverlayData>();
        return eng::finished();
    }

private:
    eng::Promise<int> m_Choice;
    TutorialOverlayData m_Data;
};

} // namespace Corvane
