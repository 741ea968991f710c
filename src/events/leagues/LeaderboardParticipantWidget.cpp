#include "events/leagues/LeaderboardParticipantWidget.h"

#include "core/ui/ImageExtensions.h"
#include "engine/text/PlayerFormat.h"

namespace Corvane {

void LeaderboardParticipantWidget::Show(
    const LeagueParticipantData& participant, int place, const ItemList& rewards)
{
    m_Face->setHue(participant.IsPlayer() ? "gold" : "cream");
    m_Place->SetText(std::to_string(place));
    if (participant.Icon.IsValid())
        eng::detach(LoadSprite(m_Picture, participant.Icon->ItemIcon()));
    if (participant.Frame.IsValid())
        eng::detach(LoadSprite(m_Frame, participant.Frame->ItemIcon()));
    m_Name->setText(participant.Name);
    m_Score->SetText(eng::countForPlayer(participant.Score));
    if (m_Rewards)
        m_Rewards->LoadRewards(rewards);
    if (m_Up)
        m_Up->setActive(place < participant.SeenPlace);
    if (m_Down)
        m_Down->setActive(participant.SeenPlace > 0 && place > participant.SeenPlace);
}

} // namespace Corvane
