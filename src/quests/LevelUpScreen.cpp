#include "abilities/bonus/screens/CardPreviewItemWidget.h"
#include "quests/LevelUpInfo.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/PopIn.h"

namespace Corvane {

/// Names the level that the player has reached, and presents who joins with it. Its template shows what else
/// that brings.
class LevelUpScreen final : public SimpleScreen {
    DESCRIBED(LevelUpScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_Title);
    FIELD(LocalizedTermId, m_TitleText); // {0}: the level
    FIELD(eng::Handle<eng::Rectangle>, m_Panel);
    FIELD(float, m_CardsHeight) = 0; // on top of the panel's own height
    FIELD(eng::Handle<eng::Object>, m_CardContent);
    FIELD(eng::Handle<CardPreviewItemWidget>, m_Card); // what each of them is a copy of
    float m_PanelHeight = 0; // as its template has it
    bool m_IsNew = false;

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        const auto& info = *dataDelivery.Require<LevelUpInfo>();
        m_Title->SetText(m_TitleText.GetTranslationFormatted(info.LevelToAnnounce));
        const auto cards
            = PopulateChildWidgets(*m_CardContent, *m_Card, info.NewUnits.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < cards.size(); ++i)
            cards[i]->SetCard(*info.NewUnits[i]);
        m_CardContent->setActive(!cards.empty());
        if (m_PanelHeight == 0)
            m_PanelHeight = m_Panel->size().y;
        m_Panel->setSize(eng::Axis::Vertical, m_PanelHeight + (cards.empty() ? 0 : m_CardsHeight));
        m_IsNew = true;
        return eng::finished();
    }

    void OnShow(bool) override
    {
        if (!std::exchange(m_IsNew, false))
            return;
        size_t number = 0;
        for (eng::Object* card : m_CardContent->children())
            PopIn(*card, number++);
    }
};

} // namespace Corvane
