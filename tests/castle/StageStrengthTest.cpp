/*
 * Checks that two answers about a trap agree: the number of the last stage its damage suffices
 * for, and the text its card shows in battle. The text must say that it is enough in that very
 * stage and must change one stage later.
 */
#include "castle/campaign/StageStrength.h"

#include "abilities/bonus/BonusAbilitySetting.h"
#include "abilities/bonus/CardOffer.h"
#include "abilities/bonus/ICardForecast.h"
#include "battle/run/StagePlayer.h"
#include "cards/CardService.h"
#include "cards/estimates/ShownFigures.h"
#include "castle/campaign/CastleService.h"
#include "engine/text/Texts.h"

namespace Corvane {
namespace {

TEST(StageStrength, TellsOfATrapWhatItsCardTellsInThoseStages)
{
    for (const size_t stagesLater : {0u, 1u}) {
        SCOPED_TRACE(stagesLater);
        StagePlayer player;
        const UnitInventoryItem& spikes
            = *player.Service<CardService>().GetCard(Named<UnitSettingId>("Items/Units/Spikes"));
        const int last = GetLastStageFelledBy(player.Context(), GetTrapDamage(player.Context(), spikes));
        // Stage numbers start at 1 and the list at 0. With 0 the index below would wrap around, so
        // the test stops here.
        ASSERT_GT(last, 0);
        // The stage must be chosen before the battle begins, because the forecast is read from
        // within it.
        player.Stage = player.Service<CastleService>().GetMainCastleId()->Stages.at(
            static_cast<size_t>(last) - 1 + stagesLater);
        player.Begin();
        const std::string enough = eng::format(eng::translate("CARDS_TRAP_ENOUGH"), "Spikes"),
                          told = player.InBattle<ICardForecast>().Describe(*CardNamed("Spikes"));
        EXPECT_EQ(told == enough, stagesLater == 0) << told;
    }
}

} // namespace
} // namespace Corvane
