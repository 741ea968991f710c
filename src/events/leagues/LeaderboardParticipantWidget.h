#pragma once

#include "core/ui/TextHandler.h"
#include "engine/ui/Block.h"
#include "engine/ui/Image.h"
#include "events/leagues/Opponents.h"
#include "inventory/widgets/InventoryRewardsWidget.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// One who is on the board.
class LeaderboardParticipantWidget final : public ScreenWidget {
    DESCRIBED(LeaderboardParticipantWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Block>, m_Face);
    FIELD(eng::Handle<TextHandler>, m_Place);
    FIELD(eng::Handle<eng::Image>, m_Picture);
    FIELD(eng::Handle<eng::Image>, m_Frame);
    FIELD(eng::Handle<eng::Label>, m_Name); // shows what players type as it is
    FIELD(eng::Handle<TextHandler>, m_Score);
    FIELD(eng::Handle<InventoryRewardsWidget>, m_Rewards); // of that place; may be none
    FIELD(eng::Handle<eng::Object>, m_Up); // since the player last looked; may be none, as the next
    FIELD(eng::Handle<eng::Object>, m_Down);

public:
    void Show(const LeagueParticipantData& participant, int place, const ItemList& rewards = {});
};

} // namespace Corvane
