#include "battle/run/IRunHost.h"
#include "battle/run/MatchData.h"
#include "core/ui/TextHandler.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// What only some runs have: trophies to win. They are told as the run begins: once it is won, the host
/// answers for the next one.
class RunStakesWidget final : public ScreenWidget {
    DESCRIBED(RunStakesWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_TrophyGroup);
    FIELD(eng::Handle<TextHandler>, m_Trophies);

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        const auto* match = dataDelivery.Get<MatchData>();
        const int trophies = match ? match->Host->GetTrophies(*match) : 0;
        m_TrophyGroup->setActive(trophies > 0);
        m_Trophies->SetText("+" + std::to_string(trophies));
        return eng::finished();
    }
};

} // namespace Corvane
