/*
 * Shows how far the won battle has brought the player up the ladder. The setup fills everything
 * from the empire's finish data and shrinks the medal to nothing; Present then makes it pop in.
 * The setup has to come first, or the medal would already stand there at full size.
 */
#include "battle/hud/ResultScreen.h"
#include "core/ui/ImageExtensions.h"
#include "events/empire/EmpireGameFinishData.h"
#include "events/empire/EmpireSettings.h"
#include "ui/widgets/ProgressBarWidget.h"

namespace Corvane {

/// A won battle for a place of the empire: how much of its ladder is done.
class EmpireWinScreen final : public ResultScreen {
    DESCRIBED(EmpireWinScreen, ResultScreen)
    FIELD(std::vector<eng::Handle<eng::Object>>, m_EventFinishedGroups); // all stages are won
    FIELD(std::vector<eng::Handle<eng::Object>>, m_NormalGroups); // there are more
    FIELD(eng::Handle<eng::Object>, m_Medal); // slams in
    FIELD(eng::Handle<eng::Block>, m_MedalFace);
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<ProgressBarWidget>, m_Progress);
    FIELD(eng::Handle<TextHandler>, m_ProgressText);
    FIELD(LocalizedTermId, m_ProgressTerm); // {0} of {1}

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        const auto* empire = dataDelivery.Require<EmpireGameFinishData>();
        // The cast is to a reference, so an event of another class throws here instead of giving
        // null.
        const auto& event = dynamic_cast<const EmpireEventSetting&>(*empire->Event);
        // With 3 wins of 5 stages the normal groups show and the bar stands at 0.6; from 5 wins on
        // the finished groups take their place.
        const bool isFinished = empire->Wins >= event.GetStageCount();
        for (const eng::Handle<eng::Object>& group : m_EventFinishedGroups)
            group->setActive(isFinished);
        for (const eng::Handle<eng::Object>& group : m_NormalGroups)
            group->setActive(!isFinished);
        m_MedalFace->setHue(event.m_RaritySettingId->Hue);
        // Detached: the setup doesn't wait for the icon, which may arrive after the rest.
        eng::detach(LoadSprite(m_Icon, event.m_EventCalendarIcon));
        m_Progress->SetProgress(static_cast<float>(empire->Wins) / static_cast<float>(event.GetStageCount()));
        m_ProgressText->SetText(m_ProgressTerm.GetTranslationFormatted(empire->Wins, event.GetStageCount()));
        m_Medal->setLocalScale(eng::Vec3(0));
        return ResultScreen::OnSetupBeforeShow(dataDelivery);
    }
    // Nothing is left to do here, as the setup has already filled the screen.
    void ShowResult(const GameFinishData&, const MatchData&) override { }
    eng::Task<> Present() override
    {
        PopIn(*m_Medal, 2.2f, 0.26);
        return eng::finished();
    }
};

} // namespace Corvane
