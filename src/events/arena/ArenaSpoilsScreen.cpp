#include "abilities/loot/RollTableService.h"
#include "core/ui/ImageExtensions.h"
#include "events/arena/ArenaSettings.h"
#include "events/eventery/EventData.h"
#include "events/leagues/LeaguesService.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// What battles bring in one league.
class ArenaSpoilsWidget final : public ScreenWidget {
    DESCRIBED(ArenaSpoilsWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Block>, m_Face);
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_Name);
    FIELD(eng::Handle<TextHandler>, m_Trophies);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<ItemSlotWidget>, m_Slot); // the first child of the content

public:
    void Show(const LeaderboardLeague& league, const ArenaRankSetting& battle, bool isOwn)
    {
        m_Face->setHue(isOwn ? "gold" : "cream");
        eng::detach(LoadSprite(m_Icon, league.Icon));
        m_Name->SetText(league.LeagueName.GetTranslation());
        m_Trophies->SetText(eng::format("+{0}", battle.WinTrophies));
        const RewardPreview spoils = battle.Rewards.IsEmpty()
            ? RewardPreview()
            : Service<RollTableService>().GetRewardPreview(battle.Rewards);
        const auto slots = PopulateChildWidgets(*m_Content, *m_Slot, spoils.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < slots.size(); ++i)
            slots[i]->SetPreview(spoils[i]);
    }
};

/// The spoils of all leagues, in the kind of battles that the player looks at.
class ArenaSpoilsScreen final : public SimpleScreen {
    DESCRIBED(ArenaSpoilsScreen, SimpleScreen)
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<ArenaSpoilsWidget>, m_Row); // the first child of the content

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        const auto& event = dynamic_cast<const ArenaEventSetting&>(*dataDelivery.Require<EventData>()->Event);
        const auto& leagues = Service<LeaguesService>();
        const std::vector<LeaderboardLeague>& all = leagues.Ladder().m_Leagues;
        const auto rows = PopulateChildWidgets(*m_Content, *m_Row, all.size(), Widgets(), Surplus::Hide);
        const LeagueSetting::Place own = leagues.GetPlace();
        int rank = 0; // of the league's lowest tier: where players enter it
        for (size_t i = 0; i < all.size(); ++i) {
            const bool isOwn = &all[i] == own.League;
            rows[i]->Show(all[i], event.GetRank(isOwn ? own.Rank : rank), isOwn);
            rank += static_cast<int>(all[i].Tiers.size());
        }
        return eng::finished();
    }
};

} // namespace Corvane
