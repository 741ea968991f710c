#include "core/ui/TextHandler.h"
#include "quests/awards/AwardService.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// How many tiers of awards the player has been given, all families together.
class AwardStatisticsWidget final : public ScreenWidget {
    DESCRIBED(AwardStatisticsWidget, ScreenWidget)
    FIELD(eng::Handle<TextHandler>, m_Count);

    void OnShow(bool) override
    {
        int count = 0;
        for (const AwardService* family :
            std::initializer_list<AwardService*>{&Service<AchievementService>(), &Service<MedalService>()})
            for (const Award* award : family->GetAwards())
                count = AddCounts(count, award->TimesRewarded());
        m_Count->SetText(std::to_string(count));
    }
};

} // namespace Corvane
