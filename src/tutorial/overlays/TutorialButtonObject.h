#pragma once

#include "engine/ui/Button.h"

namespace Corvane {

/// What the player taps in place of an element of the screen below. It lies over that wherever it moves.
class TutorialButtonObject final : public eng::Button {
    DESCRIBED(TutorialButtonObject, eng::Button)
    FIELD(float, m_Margin) = 14; // round the element

public:
    eng::Notice<int> Tapped; // with its index

    void Setup(int index, eng::Rectangle* target); // none: it stays where it is
    bool Follow(); // false when the element can't be seen any more

private:
    void pointerClicked(eng::PointerData& pointer) override;
    void click() override { Tapped.tell(m_Index); }

    int m_Index = 0;
    bool m_HasTarget = false;
    eng::Handle<eng::Rectangle> m_Target;
};

} // namespace Corvane
