#include "battle/agents/enemies/BaseEnemySetting.h"
#include "battle/hud/Mistake.h"
#include "battle/hud/ResultScreen.h"
#include "battle/run/MatchData.h"
#include "cards/estimates/IUpgradeAdvisor.h"
#include "engine/motion/Tweens.h"
#include "engine/tasks/Wait.h"
#include "ui/tooltips/TooltipButtonWidget.h"

namespace Corvane {

/// A won stage, with its stars.
class WinScreen final : public ResultScreen {
    DESCRIBED(WinScreen, ResultScreen)
    FIELD(std::vector<eng::Handle<eng::Object>>, m_Stars);
    FIELD(std::vector<eng::Handle<eng::Object>>, m_SideStars); // with their frames: hard stages have but one
    FIELD(eng::Handle<eng::Object>, m_StarsGroup); // shakes with each of them
    FIELD(eng::Handle<eng::Object>, m_MissingGroup); // tells what brings the others
    FIELD(eng::Handle<TextHandler>, m_Missing);
    FIELD(LocalizedTermId, m_WholeWallText);
    FIELD(LocalizedTermId, m_HalfWallText); // with one star
    FIELD(LocalizedTermId, m_AimText); // for who hardly aimed
    FIELD(LocalizedTermId, m_HeroesText); // for whose heroes did little, or who had none
    FIELD(LocalizedTermId, m_SavingsText); // for who has coins for many upgrades
    FIELD(LocalizedTermId, m_WorstText); // {0}: who did most damage to the wall
    std::vector<eng::Handle<eng::Object>> m_Won;

    void ShowResult(const GameFinishData& result, const MatchData& match) override
    {
        const bool isHard = result.StageDifficulty == StageDifficulty::Epic;
        const auto count = static_cast<size_t>(std::clamp(result.NumberOfStars, 0, 3));
        m_Won = isHard ? std::vector{m_Stars[1]}
                       : std::vector(m_Stars.begin(), m_Stars.begin() + static_cast<ptrdiff_t>(count));
        const bool lacksStars = m_Won.size() < m_Stars.size() && !isHard;
        m_MissingGroup->setActive(lacksStars);
        if (lacksStars)
            m_Missing->SetText(GetAdvice(match, count));
        // The one in the middle is the second of three, or the only one.
        m_Stars[1]->above<TooltipButtonWidget>()->SetTitle(LocalizedTermId(isHard ? "STAR_1" : "STAR_2"));
        for (const eng::Handle<eng::Object>& star : m_Stars)
            star->setActive(false);
        for (const eng::Handle<eng::Object>& side : m_SideStars)
            side->setActive(!isHard);
    }

    std::string GetAdvice(const MatchData& match, size_t stars) const
    {
        const std::string advice = FindAdvice(match, stars).GetTranslation();
        return match.WorstEnemy.IsValid(Report::Silent) ? advice + "\n"
                + m_WorstText.GetTranslationFormatted(match.WorstEnemy->EnemyName.GetTranslation())
                                                        : advice;
    }
    const LocalizedTermId& FindAdvice(const MatchData& match, size_t stars) const
    {
        if (const std::vector<Mistake> mistakes = FindMistakes(Context(), match); !mistakes.empty())
            return mistakes.front() == Mistake::Heroes ? m_HeroesText : m_AimText;
        if (const auto upgrade = FindUpgrade(Context(), match); upgrade && upgrade->HasSavings())
            return m_SavingsText;
        return stars > 1 ? m_WholeWallText : m_HalfWallText;
    }

    eng::Task<> Present() override
    {
        constexpr float SlamFrom = 2.2f;
        constexpr double SlamSeconds = 0.26;
        for (size_t i = 0; i < m_Won.size(); ++i) {
            co_await eng::delay(static_cast<double>(m_AnimationDelay), eng::Clock::Real, eng::life(*this));
            eng::Object& star = *m_Won[i];
            star.setActive(true);
            star.setLocalScale(eng::Vec3(SlamFrom));
            eng::tween::scale(star, 1, SlamSeconds)
                .ease(eng::Ease::InQuad)
                .on(eng::Clock::Real)
                .onCompleted({this, &WinScreen::Shake});
        }
    }

    void Shake()
    {
        eng::tween::complete(*m_StarsGroup);
        eng::tween::shakePosition(*m_StarsGroup, eng::Vec3(6, 6, 0), 0.2).on(eng::Clock::Real);
    }
};

} // namespace Corvane
