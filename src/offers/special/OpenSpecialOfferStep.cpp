#include "framework/commands/ICommandService.h"
#include "offers/special/SpecialOfferCommand.h"
#include "offers/special/SpecialOfferService.h"
#include "tutorial/steps/TutorialStepSetting.h"

namespace Corvane {

/// Leads to a special offer, if it runs. It opens when the tutorial has ended, as no other page may lie over
/// that.
class OpenSpecialOfferStep final : public TutorialStepSetting {
    DESCRIBED(OpenSpecialOfferStep, TutorialStepSetting)
    FIELD(SpecialOfferSettingID, m_SpecialOfferId);

    eng::Task<> ProcessStep(const IContextProvider& scenes, StepIs is) const override
    {
        co_await ShowOverlay(scenes, is);
        if (!InScene<SpecialOfferService>(scenes).IsOfferRunning(m_SpecialOfferId))
            co_return;
        const CommandEventId wanted(eng::Guid::random());
        InScene<ICommandService>(scenes).ProcessCommand(
            std::make_shared<SpecialOfferCommand>(m_SpecialOfferId, wanted), wanted);
    }
};

} // namespace Corvane
