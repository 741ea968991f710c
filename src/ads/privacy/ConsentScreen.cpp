#include "ads/age/AgeAssurance.h"
#include "ads/privacy/ConsentForm.h"
#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "ui/LocalizedTermId.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// Asks one thing after the other, each with a yes and a no of the same size. Children aren't asked: for them
/// it's no.
class ConsentScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(ConsentScreen, SimpleScreen)
    FIELD(eng::Handle<eng::Object>, m_AgeGroup);
    FIELD(eng::Handle<GuiButton>, m_Child);
    FIELD(eng::Handle<GuiButton>, m_Grown);
    FIELD(eng::Handle<GuiButton>, m_Secret); // rather not say: as for a child
    FIELD(eng::Handle<eng::Object>, m_QuestionGroup);
    FIELD(eng::Handle<TextHandler>, m_Question);
    FIELD(eng::Handle<GuiButton>, m_Yes);
    FIELD(eng::Handle<GuiButton>, m_No);
    FIELD(LocalizedTermId, m_AnalyticsText);
    FIELD(LocalizedTermId, m_AdsText);
    ConsentForm::Answer m_Answer;
    bool m_AsksForAds = false;

    void Initialize(IContext&) override
    {
        m_Child->SetListener({this, &ConsentScreen::OnChild});
        m_Grown->SetListener({this, &ConsentScreen::OnGrown});
        m_Secret->SetListener({this, &ConsentScreen::Finish});
        m_Yes->SetListener({this, &ConsentScreen::OnYes});
        m_No->SetListener({this, &ConsentScreen::OnNo});
    }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        if (const auto& age = Service<IAgeAssuranceService>().LastResult().Range;
            age && age->IsFrom(ConsentForm::LeastAge))
            ConsentForm::KeepGrown(); // nobody is asked twice
        m_Answer = {};
        m_AsksForAds = false;
        m_AgeGroup->setActive(!ConsentForm::IsGrown());
        m_QuestionGroup->setActive(ConsentForm::IsGrown());
        m_Question->SetText(m_AnalyticsText.GetTranslation());
        return eng::finished();
    }

    /// Who goes after the first question isn't asked again at each start: to the other, silence is a no.
    void OnHide(bool, bool) override
    {
        if (m_AsksForAds && !ConsentForm::HasAnswer())
            ConsentForm::Keep(m_Answer);
    }

    void OnGrown()
    {
        ConsentForm::KeepGrown();
        m_AgeGroup->setActive(false);
        m_QuestionGroup->setActive(true);
    }

    void OnChild()
    {
        ConsentForm::KeepChild();
        Finish();
    }

    void OnYes() { Take(true); }
    void OnNo() { Take(false); }
    void Take(bool allows)
    {
        (m_AsksForAds ? m_Answer.AllowsPersonalAds : m_Answer.AllowsAnalytics) = allows;
        if (m_AsksForAds)
            return Finish();
        if (ConsentForm::HasAnswer()) // a change holds, whatever becomes of the other question
            ConsentForm::Keep(
                {.AllowsAnalytics = allows, .AllowsPersonalAds = !ConsentForm::GetAnswer().DeniesPurpose(0)});
        m_AsksForAds = true;
        GuiButton::Rest(); // a second tap would answer what nobody has read
        m_Question->SetText(m_AdsText.GetTranslation());
    }
    void Finish()
    {
        ConsentForm::Keep(m_Answer);
        eng::detach(Service<ISceneryService>().CloseTopScenery());
    }
};

} // namespace Corvane
