#pragma once

#include "cards/screens/BasicCardWidget.h"
#include "cards/screens/CardPiecesWidget.h"

namespace Corvane {

/// A card of the collection: how far it is from its next level, or how the player gets it.
class UnitCardWidget final : public ScreenWidget {
    DESCRIBED(UnitCardWidget, ScreenWidget)
    FIELD(eng::Handle<BasicCardWidget>, m_BasicCardWidget);
    FIELD(eng::Handle<eng::Object>, m_LevelGroup); // these three only on unlocked cards
    FIELD(eng::Handle<CardPiecesWidget>, m_PuzzleProgress);
    FIELD(eng::Handle<eng::Object>, m_LevelUpGroup); // the player can pay for its next level
    FIELD(eng::Handle<eng::Object>, m_Equipped); // it's the weapon of the next battle
    FIELD(eng::Handle<TextHandler>, m_LockedText);

public:
    void SetCard(const UnitSettingId& unit);
    void Refresh();
    const UnitSettingId& GetCard() const { return m_BasicCardWidget->GetCard(); }
    eng::Notice<BasicCardWidget&>& Clicked() { return m_BasicCardWidget->Clicked; }
};

} // namespace Corvane
