#pragma once

#include "engine/ui/Group.h"
#include "minigames/cards/CardsBoard.h"
#include "minigames/core/MiniGameHeadWidget.h"

namespace Corvane {

/// A card on the table, which is its own button.
class TreasureCardWidget final : public ScreenWidget {
    DESCRIBED(TreasureCardWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<eng::Group>, m_Group);
    FIELD(eng::Handle<eng::Object>, m_CardBackGroup);
    FIELD(eng::Handle<eng::Object>, m_CardFrontGroup);
    FIELD(eng::Handle<ItemSlotWidget>, m_Reward);
    FIELD(eng::Handle<eng::Object>, m_Map);
    FIELD(eng::Handle<eng::Object>, m_Checkmark);
    FIELD(eng::Handle<eng::Object>, m_Shine); // round the one that the map shows

public:
    void Show(const MiniGameCardValue& card); // at its place, without any motion
    void Turn(const MiniGameCardValue& card, bool isWinning); // in 0.6 s
    void SetTaken() { m_Checkmark->setActive(true); }

    enum class Hint { None, This, Other }; // what a found map tells of it
    void SetHint(Hint hint);
    void Wiggle();

    // From and to the middle of the table.
    void Deal(double delay);
    void Gather();

    eng::Notice<TreasureCardWidget&> Clicked;

private:
    void created() override;
    void OnClicked() { Clicked.tell(*this); }
    void Rest(); // where it lies
    void ShowFront(const MiniGameCardValue& card);

    eng::Vec2 m_Place{0};
    float m_Tilt = 0; // degrees
};

} // namespace Corvane
