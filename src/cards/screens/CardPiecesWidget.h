#pragma once

#include "core/ui/TextHandler.h"
#include "engine/ui/Block.h"
#include "ui/widgets/ProgressBarWidget.h"

namespace Corvane {

/// How many pieces of a card the player has, of those that its next level takes. Green once that's enough.
class CardPiecesWidget final : public eng::Component {
    DESCRIBED(CardPiecesWidget, eng::Component)
    FIELD(eng::Handle<ProgressBarWidget>, m_Progress);
    FIELD(eng::Handle<eng::Block>, m_Fill);
    FIELD(eng::Handle<TextHandler>, m_Count);

public:
    void SetPieces(int owned, int required)
    {
        m_Progress->SetProgress(0, static_cast<float>(required), static_cast<float>(owned));
        m_Fill->setHue(owned < required ? "sky" : "leaf");
        m_Count->SetText(std::to_string(owned) + "/" + std::to_string(required));
    }
};

} // namespace Corvane
