#include "abilities/bonus/BonusAbilityAttributes.h"
#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/HeroCardLookupService.h"
#include "cards/CardMessages.h"
#include "cards/CardUpgradeService.h"
#include "cards/ICardService.h"
#include "engine/tasks/Wait.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "inventory/items/UnitInventory.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

/// Tells the player of new cards, one after the other: those that a unit's new level opens, and the unit
/// itself when it joins.
class CardUnlockPopupService final : public IStarteableWithContext, public UsesContext {
public:
    void OnStart(IContext&) override
    {
        Messages::Subscribe(CardMessages::UNIT_UPGRADE, {this, &CardUnlockPopupService::OnUnitUpgraded});
        Messages::Subscribe(CardMessages::UNIT_UNLOCK, {this, &CardUnlockPopupService::OnUnitUnlocked});
    }
    void OnFinish(IContext&) override
    {
        Messages::Unsubscribe(CardMessages::UNIT_UPGRADE, {this, &CardUnlockPopupService::OnUnitUpgraded});
        Messages::Unsubscribe(CardMessages::UNIT_UNLOCK, {this, &CardUnlockPopupService::OnUnitUnlocked});
        m_PendingCards.clear();
    }

private:
    struct PendingCard {
        BonusAbilitySettingId Card;
        bool WaitsForHub = false; // what the player level brings is told after the level itself
    };

    void OnUnitUpgraded(const ItemSettingsID& unit)
    {
        const int level = Service<ICardService>().GetCard(UnitSettingId(unit.GetGuid()))->GetLevel();
        for (const BonusAbilitySetting* card :
            Service<HeroCardLookupService>().GetCardsForHero(unit.GetGuid()))
            if (dynamic_cast<const BonusAbilityAttributes*>(card)
                && CardUpgradeService::GetGateLevel(*card) == level)
                Announce({*card});
    }

    void OnUnitUnlocked(const ItemSettingsID& unit)
    {
        if (Service<ISceneryService>().GetTopScenery().IsEmpty())
            return; // the cards that a new player starts with
        for (const BonusAbilitySetting* card :
            Service<HeroCardLookupService>().GetCardsForHero(unit.GetGuid()))
            if (card->GetSettingType() == BonusAbilitySettingType::SpawnUnit)
                Announce({*card, true});
    }

    void Announce(PendingCard card)
    {
        m_PendingCards.push_back(std::move(card));
        if (!m_IsShowing)
            eng::detach(ShowPendingCards());
    }

    eng::Task<> ShowPendingCards()
    {
        const eng::CancelToken life = eng::life(lifeMark());
        m_IsShowing = true;
        const eng::Subscription atEnd([this] { m_IsShowing = false; });
        while (!m_PendingCards.empty()) {
            co_await eng::nextFrame(life);
            const auto next = std::ranges::find_if(
                m_PendingCards, [this](const PendingCard& card) { return CanShow(card); });
            if (next == m_PendingCards.end())
                continue;
            const ShownBonusAbility card(next->Card);
            m_PendingCards.erase(next);
            co_await Service<ISceneryService>()
                .Show(Settings<GameScenerySettingCollection>().CardUnlockedScenery, {card})
                .WaitForHide();
            life.throwIfCancelled();
        }
    }

    bool CanShow(const PendingCard& card) const
    {
        return !Service<ISceneryService>().IsProcessRunning()
            && (!card.WaitsForHub
                || Service<ISceneryService>().IsSceneryTopAndReady(
                    Settings<GameScenerySettingCollection>().MainScenery));
    }

    std::vector<PendingCard> m_PendingCards;
    bool m_IsShowing = false;
};

namespace {

const RegisterService<CardUnlockPopupService> Registered;

} // namespace

} // namespace Corvane
