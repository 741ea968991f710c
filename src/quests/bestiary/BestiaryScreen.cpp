#include "engine/ui/Canvases.h"
#include "engine/ui/ScrollView.h"
#include "framework/IContext.h"
#include "quests/bestiary/BestiaryCardWidget.h"
#include "quests/bestiary/BestiarySetting.h"
#include "quests/bestiary/IBestiaryService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// Shows the enemies of one class.
class BestiaryTabButtonWidget final : public ScreenWidget {
    DESCRIBED(BestiaryTabButtonWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_GuiButton);
    FIELD(eng::Handle<eng::Object>, m_Open); // shown while its enemies are
    FIELD(eng::Handle<eng::Object>, m_Notification);

public:
    FIELD(EnemyBestiaryClass, m_Class) = EnemyBestiaryClass::Basic;

    void Refresh(const IBestiaryService& bestiary, EnemyBestiaryClass openClass)
    {
        m_Open->setActive(m_Class == openClass);
        m_Notification->setActive(bestiary.CanSomethingBeClaimed(m_Class));
    }
    eng::Notice<EnemyBestiaryClass> Clicked;

private:
    void created() override { m_GuiButton->SetListener({this, &BestiaryTabButtonWidget::OnClicked}); }
    void OnClicked() { Clicked.tell(m_Class); }
};

/// All that the player has defeated, and room for the others.
class BestiaryScreen final : public SimpleScreen, public IStarteableWithContext {
    DESCRIBED(BestiaryScreen, SimpleScreen)
    FIELD(std::vector<eng::Handle<BestiaryTabButtonWidget>>, m_TabButtons);
    FIELD(eng::Handle<eng::ScrollView>, m_ScrollRect);
    FIELD(eng::Handle<eng::Object>, m_EnemiesContent);
    FIELD(eng::Handle<BestiaryCardWidget>, m_CardTemplate);
    FIELD(std::vector<int>, m_ExtraCards); // for enemies to come, behind those of each class
    EnemyBestiaryClass m_SelectedClass = EnemyBestiaryClass::Basic;

    void OnStart(IContext&) override
    {
        Messages::Subscribe(BestiaryMessages::CLAIM_BESTIARY, {this, &BestiaryScreen::OnClaimed});
        for (const auto& tab : m_TabButtons)
            tab->Clicked.add({this, &BestiaryScreen::ActivateTab});
    }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        Service<IBestiaryService>().SetOpened();
        Refresh();
        return eng::finished();
    }
    void OnShow(bool) override
    {
        if (HasJustCome())
            ScrollToTop();
        Messages::Publish(BestiaryMessages::VISIT_BESTIARY);
    }
    void OnClaimed(const EnemySettingId&) { Refresh(); }

    void ActivateTab(EnemyBestiaryClass wantedClass)
    {
        m_SelectedClass = wantedClass;
        Refresh();
        ScrollToTop();
    }

    void ScrollToTop()
    {
        eng::Canvases::current().layoutNow(m_ScrollRect->content());
        m_ScrollRect->setNormalisedPosition({0, 1});
    }

    size_t CountExtraCards() const
    {
        const size_t index
            = static_cast<size_t>(m_SelectedClass) - static_cast<size_t>(EnemyBestiaryClass::Basic);
        return index < m_ExtraCards.size() ? static_cast<size_t>(std::max(m_ExtraCards[index], 0)) : 0;
    }

    /// All who earn something; those that the player knows come first.
    void Refresh()
    {
        for (const auto& tab : m_TabButtons)
            tab->Refresh(Service<IBestiaryService>(), m_SelectedClass);
        std::vector<EnemySettingId> enemies;
        for (const bool isKnown : {true, false})
            for (const EnemySettingId& enemy : Settings<EnemySettingCollection>().GetAllSettingIds())
                if (enemy->BestiaryClass == m_SelectedClass
                    && !Settings<BestiarySetting>().GetLadder(enemy).Steps.empty()
                    && isKnown == (Service<IBestiaryService>().GetProgress(enemy).TotalKills > 0))
                    enemies.push_back(enemy);
        const auto cards = PopulateChildWidgets(
            *m_EnemiesContent, *m_CardTemplate, enemies.size() + CountExtraCards(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < cards.size(); ++i)
            if (i < enemies.size())
                cards[i]->SetEnemy(enemies[i]);
            else
                cards[i]->ShowUnknown();
    }
};

} // namespace Corvane
