#include "abilities/loot/RollTableService.h"
#include "core/ui/ImageExtensions.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/ScrollView.h"
#include "events/arena/ArenaSettings.h"
#include "events/eventery/EventData.h"
#include "events/leagues/LeaguesService.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// What battles bring in one tier.
class ArenaSpoilsWidget final : public ScreenWidget {
    DESCRIBED(ArenaSpoilsWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Block>, m_Face);
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_Name);
    FIELD(eng::Handle<TextHandler>, m_Trophies);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<ItemSlotWidget>, m_Slot); // the first child of the content

public:
    void Show(const LeagueSetting::Place& tier, const ArenaRankSetting& battle, bool isOwn)
    {
        m_Face->setHue(isOwn ? "gold" : "cream");
        eng::detach(LoadSprite(m_Icon, tier.League->Icon));
        m_Name->SetText(tier.GetName());
        m_Trophies->SetText(eng::format("+{0}", battle.WinTrophies));
        const RewardPreview spoils = battle.Rewards.IsEmpty()
            ? RewardPreview()
            : Service<RollTableService>().GetRewardPreview(battle.Rewards);
        const auto slots = PopulateChildWidgets(*m_Content, *m_Slot, spoils.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < slots.size(); ++i)
            slots[i]->SetPreview(spoils[i]);
    }
};

/// The spoils of all tiers, the highest on top, in the kind of battles that the player looks at. It opens
/// where he stands.
class ArenaSpoilsScreen final : public SimpleScreen {
    DESCRIBED(ArenaSpoilsScreen, SimpleScreen)
    FIELD(eng::Handle<eng::ScrollView>, m_Scroll);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<ArenaSpoilsWidget>, m_Row); // the first child of the content

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        const auto& event = dynamic_cast<const ArenaEventSetting&>(*dataDelivery.Require<EventData>()->Event);
        const auto& leagues = Service<LeaguesService>();
        const int count = leagues.Ladder().GetTierCount();
        m_Rows
            = PopulateChildWidgets(*m_Content, *m_Row, static_cast<size_t>(count), Widgets(), Surplus::Hide);
        for (int i = 0; i < count; ++i) {
            const int rank = count - 1 - i;
            m_Rows[static_cast<size_t>(i)]->Show(
                leagues.Ladder().GetPlaceOfRank(rank), event.GetRank(rank), rank == leagues.GetPlace().Rank);
        }
        return eng::finished();
    }
    void OnShow(bool isOnTop) override
    {
        SimpleScreen::OnShow(isOnTop);
        if (!HasJustCome())
            return;
        eng::Canvases::current().layoutNow(m_Scroll->content());
        const size_t own = m_Rows.size() - 1 - static_cast<size_t>(Service<LeaguesService>().GetPlace().Rank);
        m_Scroll->setNormalisedPosition(
            m_Scroll->positionCentredOn(eng::Rectangle::require(m_Rows.at(own)->object())));
    }

    std::vector<ArenaSpoilsWidget*> m_Rows;
};

} // namespace Corvane
