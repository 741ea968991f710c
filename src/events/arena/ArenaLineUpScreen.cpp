#include "abilities/bonus/BonusAbilityRollData.h"
#include "abilities/bonus/screens/CardOfferScreen.h"
#include "battle/run/GameplayService.h"
#include "battle/run/MatchData.h"
#include "engine/tasks/Wait.h"
#include "inventory/widgets/PayButtonWidget.h"

namespace Corvane {

/// Keeps one card of the line-up while others are drawn.
class LineUpLockWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(LineUpLockWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<eng::Object>, m_LockedGroup);
    FIELD(eng::Handle<eng::Object>, m_OpenGroup);
    bool m_IsLocked = false;

    void Initialize(IContext&) override { m_Button->SetListener({this, &LineUpLockWidget::OnClicked}); }
    void OnClicked()
    {
        SetLocked(!m_IsLocked);
        Changed.tell();
    }

public:
    eng::Notice<> Changed;
    bool IsLocked() const { return m_IsLocked; }
    void SetLocked(bool isLocked)
    {
        m_IsLocked = isLocked;
        m_LockedGroup->setActive(isLocked);
        m_OpenGroup->setActive(!isLocked);
    }
};

/// Who starts a battle of the arena: two heroes and a weapon. The player may draw others for those that he
/// doesn't keep.
class ArenaLineUpScreen final : public CardOfferScreen {
    DESCRIBED(ArenaLineUpScreen, CardOfferScreen)
    FIELD(std::vector<eng::Handle<LineUpLockWidget>>, m_Locks); // in the order of the cards
    FIELD(eng::Handle<PayButtonWidget>, m_ReRollButton);
    FIELD(eng::Handle<GuiButton>, m_FightButton);
    bool m_NeedsReveal = false;

    void Initialize(IContext& context) override
    {
        CardOfferScreen::Initialize(context);
        m_FightButton->SetListener({this, &ArenaLineUpScreen::OnFight});
        m_ReRollButton->SetUse({.Give = {this, &ArenaLineUpScreen::GiveOthers}});
        m_ReRollButton->Bought.add({this, &ArenaLineUpScreen::OnReRollBought});
        for (const auto& lock : m_Locks)
            lock->Changed.add({this, &ArenaLineUpScreen::ShowPrice});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        co_await CardOfferScreen::OnSetupBeforeShow(dataDelivery);
        for (size_t i = 0; i < m_Locks.size(); ++i) {
            m_Locks[i]->SetLocked(false);
            m_Locks[i]->object().setActive(i < m_Widgets.size());
        }
        m_NeedsReveal = true;
    }

    void OnShow(bool) override
    {
        ShowPrice();
        if (std::exchange(m_NeedsReveal, false))
            for (size_t i = 0; i < m_Widgets.size(); ++i)
                m_Widgets[i]->PlayRevealFlip(0.1 * static_cast<double>(i));
    }

    /// With all of them kept there is nothing to draw.
    void ShowPrice()
    {
        const bool isAnyOpen = Kept().size() < m_Widgets.size();
        m_ReRollButton->SetProduct(isAnyOpen ? GetReRollProduct() : ShopProductSettingsId());
    }

    void GiveOthers() { m_Roll->SetRollAgain(Kept()); }

    BonusAbilities Kept() const
    {
        BonusAbilities kept;
        for (size_t i = 0; i < std::min(m_Locks.size(), m_Widgets.size()); ++i)
            if (m_Locks[i]->IsLocked())
                kept.push_back(m_Widgets[i]->GetCard());
        return kept;
    }

    void OnCardClicked(BonusAbilityRollItemWidget& card) override { card.DetailsWanted.tell(card); }

    void OnFight()
    {
        if (!m_Roll->IsDecided())
            m_Roll->SelectItems(m_Roll->RolledItems);
    }

    void OnReRollBought()
    {
        ++Service<GameplayService>().GetMatchData()->DicesUsed;
        eng::detach(ReRoll());
    }
    eng::Task<> ReRoll()
    {
        constexpr double Turned = 0.55;
        const eng::Subscription blocked = Block();
        const std::shared_ptr<BonusAbilityRollData> roll = m_Roll;
        co_await eng::until([roll] { return !roll->WantsNewCards(); }, eng::life(*this));
        for (size_t i = 0; i < std::min(m_Widgets.size(), roll->RolledItems.size()); ++i)
            if (m_Widgets[i]->GetCard() != roll->RolledItems[i])
                m_Widgets[i]->PlayRerollFlip(roll->RolledItems[i]);
        co_await Wait(Turned);
        ShowPrice();
    }
};

} // namespace Corvane
