#include "castle/IStageGateCondition.h"
#include "castle/campaign/CastleService.h"
#include "core/ui/TextHandler.h"
#include "framework/Condition.h"
#include "framework/IContext.h"
#include "offers/special/SpecialOfferSetting.h"
#include "shop/screens/ShopProductWidget.h"

namespace Corvane {
namespace {

/// The stage that has to open before the condition can hold; empty without one.
StageSettingId RequiredStage(const Condition* condition)
{
    if (const auto* gate = dynamic_cast<const IStageGateCondition*>(condition))
        return gate->GetRequiredStage();
    if (const auto* all = dynamic_cast<const ANDCondition*>(condition))
        for (const auto& operand : all->m_Operands)
            if (const StageSettingId stage = RequiredStage(operand.get()); !stage.IsEmpty())
                return stage;
    return {};
}

} // namespace

/// The next offer that a stage will open, and what it will hold. It hides once all of them are open.
class LockedOfferWidget final : public ScreenWidget {
    DESCRIBED(LockedOfferWidget, ScreenWidget)
    FIELD(eng::Handle<TextHandler>, m_OfferName);
    FIELD(eng::Handle<TextHandler>, m_StageNumber);
    FIELD(LocalizedTermId, m_StageNumberText); // {0}: the stage that opens it
    FIELD(eng::Handle<ShopProductWidget>, m_Product); // the first that it will sell

    void OnShow(bool) override
    {
        const SpecialOfferSetting* next = nullptr;
        int stage = 0;
        const auto& castle = Service<CastleService>();
        for (const SpecialOfferSettingID& offer :
            Settings<SpecialOfferSettingCollection>().GetAllSettingIds()) {
            const StageSettingId opens = RequiredStage(offer->m_StartUpCmdSetup.Condition.get());
            const int number = opens.IsEmpty() ? 0 : castle.GetStageNumber(opens);
            if (!offer->OfferEnabled || !offer->ShowLocked || number == 0
                || castle.IsStageUnlocked(opens, StageDifficulty::Common) || (next && number >= stage))
                continue;
            next = offer.GetSettings();
            stage = number;
        }
        object().setActive(next);
        if (!next)
            return;
        m_OfferName->SetText(next->OfferName.GetTranslation());
        m_StageNumber->SetText(m_StageNumberText.GetTranslationFormatted(stage));
        m_Product->SetProduct(next->GetProducts(next->GetSegmentIndex(Context())).front());
    }
};

} // namespace Corvane
