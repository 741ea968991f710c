#pragma once

#include "abilities/bonus/BonusAbilityRollData.h"
#include "abilities/bonus/screens/BonusAbilityRollItemWidget.h"
#include "abilities/bonus/screens/SpawnedCardsWidget.h"
#include "engine/tasks/Cancel.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// Shows one choice of cards, and tells it what the player decides. The run closes it; until then it stays.
class CardOfferScreen : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(CardOfferScreen, SimpleScreen)
protected:
    FIELD(eng::Handle<eng::Object>, m_ContentRoot); // of the cards
    FIELD(eng::Handle<BonusAbilityRollItemWidget>, m_CardTemplate);
    FIELD(eng::Handle<SpawnedCardsWidget>, m_SpawnedCardsWidget);
    FIELD(float, m_FlyDuration) = 0.35f; // real seconds, as all times here
    FIELD(float, m_FlyStagger) = 0.12f;
    FIELD(float, m_CloseDelay) = 0.25f;

    void Initialize(IContext& context) override;
    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override;
    eng::Task<bool> OnCanHideScreen(bool) override { return eng::finished(!m_Roll || m_Roll->IsDecided()); }

    virtual void OnCardClicked(BonusAbilityRollItemWidget& card) = 0;
    virtual void HideButtons() { } // the last card is taken
    eng::Task<> Wait(double seconds) const;

    /// As long as the answer lives the player can do nothing, and no time runs.
    eng::Subscription Block() const { return m_InputBlockingService->Block(); }
    bool IsBlocked() const { return m_InputBlockingService->IsInputBlocked(); }
    void ShowCards(); // of the present offer, face down
    bool IsTaken(const BonusAbilityRollItemWidget& card) const;
    ShopProductSettingsId GetReRollProduct() const; // as it can be paid now; empty once it's sold out
    /// They fly to those that the run has taken. With the last one that the player may take, the choice is
    /// made.
    eng::Task<> TakeCards(std::vector<eng::Handle<BonusAbilityRollItemWidget>> cards);

    std::shared_ptr<BonusAbilityRollData> m_Roll; // none before the first one
    std::vector<eng::Handle<BonusAbilityRollItemWidget>> m_Widgets; // in the order of the offer

    BonusAbilities m_Taken; // of this offer

private:
    size_t Picks() const; // that the player has
    void OnDetailsWanted(BonusAbilityRollItemWidget& card);

    IInputBlockingService* m_InputBlockingService = nullptr;
};

} // namespace Corvane
