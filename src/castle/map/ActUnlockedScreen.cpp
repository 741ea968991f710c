#include "castle/campaign/CampaignList.h"
#include "core/Lifecycle.h"
#include "core/ui/ImageExtensions.h"
#include "core/ui/TextHandler.h"
#include "framework/IContext.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// Announces a new act, and lets the player go there. The answer goes into the record that it was shown with.
class ActUnlockedScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(ActUnlockedScreen, SimpleScreen)
    FIELD(eng::Handle<GuiButton>, m_CloseButton);
    FIELD(eng::Handle<GuiButton>, m_GotoButton);
    FIELD(eng::Handle<eng::Image>, m_ActImage);
    FIELD(eng::Handle<TextHandler>, m_ActNumber);
    FIELD(eng::Handle<TextHandler>, m_ActName);
    FIELD(eng::Handle<TextHandler>, m_ActDescription);
    StoryActScreenData* m_Data = nullptr; // whoever shows the screen keeps it until it is closed

    void Initialize(IContext&) override
    {
        m_CloseButton->SetListener({this, &ActUnlockedScreen::OnCloseButton});
        m_GotoButton->SetListener({this, &ActUnlockedScreen::OnGoToButton});
    }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        m_Data = dataDelivery.Require<StoryActScreenData>();
        const StoryActSettingId& act = m_Data->StoryActSettingId;
        m_ActNumber->SetText(act->GetStoryActNumber());
        m_ActName->SetText(act->GetStoryActName());
        m_ActDescription->SetText(act->GetActDescription());
        return LoadSprite(m_ActImage, act->WideImage);
    }

    void OnCloseButton() { eng::detach(Service<ISceneryService>().CloseTopScenery()); }
    void OnGoToButton()
    {
        m_Data->ShowAct = true;
        OnCloseButton();
    }
};

} // namespace Corvane
