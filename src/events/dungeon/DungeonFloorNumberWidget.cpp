/*
 * Shows the floors of a dungeon run during its battles. At the start of play Refresh looks up the
 * battle's host, makes one child widget for each floor of the run and gives it its number and
 * state. Afterwards OnUpdate only decides whether the row is visible. The two are linked by the
 * best group, which Refresh activates only in a dungeon's battle.
 */
#include "battle/run/GameplayService.h"
#include "battle/run/MatchData.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Block.h"
#include "events/IEventeryService.h"
#include "events/dungeon/DungeonEventBehaviour.h"
#include "framework/GameMessageChannels.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// One floor of the run: won, the present one, or still to come.
class DungeonFloorWidget final : public ScreenWidget {
    DESCRIBED(DungeonFloorWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_WonGroup);
    FIELD(eng::Handle<eng::Object>, m_PresentGroup);
    FIELD(eng::Handle<eng::Object>, m_BossGroup);
    FIELD(eng::Handle<eng::Object>, m_NextGroup);
    FIELD(eng::Handle<eng::Object>, m_CardsGroup); // stands before it
    FIELD(eng::Handle<TextHandler>, m_PresentNumber);
    FIELD(eng::Handle<TextHandler>, m_NextNumber);

public:
    // Floor and present are numbers from 1, and just one of the four state groups is active: with
    // 5 present in a run from floor 4, 4 is won, 5 is present, and 6 is the boss or the next.
    void Show(int floor, int present, bool isFirst, bool hasBoss)
    {
        m_CardsGroup->setActive(!isFirst);
        m_WonGroup->setActive(floor < present);
        m_PresentGroup->setActive(floor == present);
        m_BossGroup->setActive(floor > present && hasBoss);
        m_NextGroup->setActive(floor > present && !hasBoss);
        m_PresentNumber->SetText(std::to_string(floor));
        m_NextNumber->SetText(std::to_string(floor));
    }
};

/// In a dungeon's battles: the floors of the run, and the best that the player has won.
class DungeonFloorNumberWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(DungeonFloorNumberWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<DungeonFloorWidget>, m_Floor); // the first child of the content
    FIELD(eng::Handle<eng::Object>, m_BossBar); // takes their place
    FIELD(eng::Handle<eng::Object>, m_BestGroup);
    FIELD(eng::Handle<TextHandler>, m_Best);

    void Initialize(IContext&) override
    {
        Messages::Subscribe(GameMessageChannels::GAMEPLAY_START, {this, &DungeonFloorNumberWidget::Refresh});
    }

    void OnUpdate(float, bool) override
    {
        // The row gives way to the boss bar and returns when the bar goes. This is checked at each
        // update, as Refresh runs only at the start of play.
        m_Content->setActive(m_BestGroup->isActive() && !m_BossBar->isActive());
    }

    void Refresh()
    {
        const MatchData* match = Service<GameplayService>().GetMatchData();
        // Another kind of host, or no match at all, ends as null, which switches the display off.
        const auto* dungeon = match ? dynamic_cast<const DungeonEventBehaviour*>(match->Host) : nullptr;
        m_BestGroup->setActive(dungeon != nullptr);
        if (!dungeon)
            return;
        const int first = dungeon->GetFirstFloorNumber();
        const auto floors = PopulateChildWidgets(*m_Content, *m_Floor,
            static_cast<size_t>(dungeon->Setting().m_SessionFloors), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < floors.size(); ++i) {
            const int floor = first + static_cast<int>(i);
            floors[i]->Show(floor, dungeon->GetFloorNumber(), i == 0, dungeon->HasBoss(floor));
        }
        m_Best->SetText(
            LocalizedTermId("DUNGEON_BEST").GetTranslationFormatted(dungeon->GetBestFloorNumber()));
    }
};

} // namespace Corvane
