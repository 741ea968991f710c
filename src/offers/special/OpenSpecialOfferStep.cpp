#include "offers/special/SpecialOfferService.h"
#include "tutorial/steps/TutorialStepSetting.h"

namespace Corvane {

/// Leads to a special offer, if it runs. The tutorial goes on while the player looks at it.
class OpenSpecialOfferStep final : public TutorialStepSetting {
    DESCRIBED(OpenSpecialOfferStep, TutorialStepSetting)
    FIELD(SpecialOfferSettingID, m_SpecialOfferId);

    eng::Task<> ProcessStep(const IContextProvider& scenes, StepIs is) const override
    {
        co_await ShowOverlay(scenes, is);
        auto& offers = InScene<SpecialOfferService>(scenes);
        if (offers.IsOfferRunning(m_SpecialOfferId))
            eng::detach(offers.ShowOffer(m_SpecialOfferId));
    }
};

} // namespace Corvane
