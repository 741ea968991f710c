#include "abilities/bonus/BonusDetails.h"
#include "abilities/bonus/CardUnlockGraph.h"
#include "abilities/bonus/HeroCardLookupService.h"
#include "cards/screens/CardTileWidget.h"
#include "cards/screens/CardUnlockArrowGraphic.h"
#include "engine/ui/ScrollView.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// Which cards open which in a battle: those that lead to one card, and those to which it leads.
class CardsChainPreviewScreen final : public SimpleScreen {
    DESCRIBED(CardsChainPreviewScreen, SimpleScreen)
    FIELD(eng::Handle<eng::ScrollView>, m_Scroll);
    FIELD(eng::Handle<eng::Rectangle>, m_Content);
    FIELD(eng::Handle<eng::Object>, m_Cards); // from its middle they are placed
    FIELD(eng::Handle<CardTileWidget>, m_CardTemplate);
    FIELD(eng::Handle<CardUnlockArrowGraphic>, m_Arrows);
    FIELD(eng::Vec2, m_CardSize) { 230, 430 };
    FIELD(eng::Vec2, m_Spacing) { 110, 130 };
    FIELD(float, m_Padding) = 65;
    FIELD(float, m_Medal) = 66; // how far the owner's medal stands above a card

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        const BonusAbilitySettingId& shown = dataDelivery.Require<ShownBonusAbility>()->Card;
        const CardUnlockGraph graph(Service<HeroCardLookupService>(), *shown);
        if (graph.HasCycle())
            eng::logWarning("cards open each other in the chain of " + shown.ToString());
        const eng::Vec2 counts(graph.WidestRow(), graph.RowCount());
        m_Content->setSize(counts * m_CardSize + (counts - 1.f) * m_Spacing + 2 * m_Padding);

        const std::vector<CardTileWidget*> tiles
            = PopulateChildWidgets(*m_Cards, *m_CardTemplate, graph.Nodes().size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < tiles.size(); ++i) {
            const CardUnlockGraph::Node& node = graph.Nodes()[i];
            tiles[i]->SetCard(*node.Card);
            tiles[i]->SetSelected(tiles[i]->GetCard() == shown);
            eng::Rectangle::require(tiles[i]->object()).setPosition(PlaceOf(graph, node));
        }
        ShowArrows(graph);
        m_Content->setPosition({0, 0}); // in the middle, where a short chain stays
        m_Scroll->setNormalisedPosition({0.5f, 1});
        return eng::finished();
    }

    eng::Vec2 PlaceOf(const CardUnlockGraph& graph, const CardUnlockGraph::Node& node) const
    {
        const float row = (static_cast<float>(graph.RowCount()) - 1) / 2 - static_cast<float>(node.Row);
        return eng::Vec2(node.Place, row) * (m_CardSize + m_Spacing);
    }

    /// Down to the middle between two rows, across, and down again; past a row through a lane on the left.
    void ShowArrows(const CardUnlockGraph& graph) const
    {
        constexpr float LaneWidth = 24;
        const eng::Vec2 half = m_CardSize / 2.f;
        float lane = LaneWidth - m_Content->size().x / 2;
        std::vector<CardUnlockArrowGraphic::Route> routes;
        for (const CardUnlockGraph::Node& node : graph.Nodes())
            for (const size_t parent : node.Parents) {
                const eng::Vec2 from = PlaceOf(graph, graph.Nodes()[parent]) - eng::Vec2(0, half.y),
                                to = PlaceOf(graph, node) + eng::Vec2(0, half.y + m_Medal);
                const float room = (m_Spacing.y - m_Medal) / 3, above = to.y + 2 * room,
                            below = from.y - room;
                std::vector<eng::Vec2> route{from, {from.x, below}};
                if (node.Row != graph.Nodes()[parent].Row + 1) {
                    route.insert(route.end(), {{lane, below}, {lane, above}});
                    lane += LaneWidth;
                }
                route.insert(route.end(), {{to.x, above}, to});
                routes.push_back({std::move(route),
                    Service<HeroCardLookupService>().IsAlternative(*node.Card, *graph.Nodes()[parent].Card)});
            }
        m_Arrows->SetRoutes(std::move(routes));
    }
};

} // namespace Corvane
