#include "abilities/bonus/BonusDetails.h"
#include "abilities/bonus/screens/CardPreviewItemWidget.h"
#include "core/Lifecycle.h"
#include "engine/motion/Tweens.h"
#include "engine/tasks/Time.h"
#include "framework/IContext.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// Presents one new card before turning rays.
class CardUnlockedScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(CardUnlockedScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_Title);
    FIELD(LocalizedTermId, m_CardText);
    FIELD(LocalizedTermId, m_UnitText); // for the card of somebody who joins
    FIELD(eng::Handle<CardPreviewItemWidget>, m_Card);
    FIELD(eng::Handle<eng::Object>, m_Presentation); // grows while the screen appears
    FIELD(eng::Handle<GuiButton>, m_ContinueButton); // rests until all is seen

    void Initialize(IContext&) override
    {
        m_ContinueButton->SetListener({this, &CardUnlockedScreen::Continue});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        const BonusAbilitySettingId& card = dataDelivery.Require<ShownBonusAbility>()->Card;
        const bool joins = card->GetSettingType() == BonusAbilitySettingType::SpawnUnit;
        m_Title->SetText((joins ? m_UnitText : m_CardText).GetTranslation());
        m_Card->SetCard(*card);
        m_ContinueButton->setInteractable(false);
        eng::tween::kill(*m_Presentation);
        return eng::finished();
    }

    eng::Task<> OnFadeIn() override
    {
        m_Presentation->setLocalScale(eng::Vec3(0.8f));
        const eng::Tween reveal = eng::tween::scale(*m_Presentation, 1, 0.4);
        reveal.ease(eng::Ease::OutBack).on(eng::Clock::Real);
        const eng::CancelToken life = eng::life(*this);
        co_await SimpleScreen::OnFadeIn();
        co_await reveal.ended();
        life.throwIfCancelled();
        m_ContinueButton->setInteractable(true);
    }

    void Continue()
    {
        m_ContinueButton->setInteractable(false);
        eng::detach(Service<ISceneryService>().CloseTopScenery());
    }
};

} // namespace Corvane
