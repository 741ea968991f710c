#include "battle/hud/ResultScreen.h"
#include "engine/text/PlayerFormat.h"
#include "events/arena/ArenaEventBehaviour.h"

namespace Corvane {

/// A won arena battle: what it brought beside the spoils is trophies.
class ArenaWinScreen final : public ResultScreen {
    DESCRIBED(ArenaWinScreen, ResultScreen)
    FIELD(eng::Handle<TextHandler>, m_Trophies);
    FIELD(eng::Handle<TextHandler>, m_Score);
    FIELD(eng::Handle<eng::Object>, m_TrophyGroup);

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        if (const auto* arena = dataDelivery.Get<ArenaGameFinishData>()) {
            m_Trophies->SetText(eng::format("+{0}", arena->TrophiesGained));
            m_Score->SetText(eng::countForPlayer(arena->Score));
        }
        m_TrophyGroup->setLocalScale(eng::Vec3(0));
        return ResultScreen::OnSetupBeforeShow(dataDelivery);
    }
    void ShowResult(const GameFinishData&, const MatchData&) override { }
    eng::Task<> Present() override
    {
        PopIn(*m_TrophyGroup, 2.2f, 0.26);
        return eng::finished();
    }
};

} // namespace Corvane
