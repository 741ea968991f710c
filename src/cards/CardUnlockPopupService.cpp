#include "cards/CardUnlockPopupService.h"

#include "abilities/bonus/BonusAbilityAttributes.h"
#include "abilities/bonus/BonusDetails.h"
#include "abilities/bonus/HeroCardLookupService.h"
#include "cards/CardMessages.h"
#include "cards/CardUpgradeService.h"
#include "cards/ICardService.h"
#include "core/During.h"
#include "engine/tasks/Wait.h"
#include "framework/RegisterService.h"
#include "inventory/items/UnitInventory.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

namespace {

const RegisterService<CardUnlockPopupService> Registered;

} // namespace

void CardUnlockPopupService::OnStart(IContext&)
{
    Messages::Subscribe(CardMessages::UNIT_UPGRADE, {this, &CardUnlockPopupService::OnUnitUpgraded});
    Messages::Subscribe(CardMessages::UNIT_UNLOCK, {this, &CardUnlockPopupService::OnUnitUnlocked});
}

void CardUnlockPopupService::OnUnitUpgraded(const ItemSettingsID& unit)
{
    const int level = Service<ICardService>().GetCard(UnitSettingId(unit.GetGuid()))->GetLevel();
    for (const BonusAbilitySetting* card : Service<HeroCardLookupService>().GetCardsForHero(unit.GetGuid()))
        if (dynamic_cast<const BonusAbilityAttributes*>(card)
            && CardUpgradeService::GetGateLevel(*card) == level)
            Announce({*card});
}

void CardUnlockPopupService::OnUnitUnlocked(const ItemSettingsID& unit)
{
    if (Service<ISceneryService>().GetTopScenery().IsEmpty())
        return; // the cards that a new player starts with
    for (const BonusAbilitySetting* card : Service<HeroCardLookupService>().GetCardsForHero(unit.GetGuid()))
        if (card->GetSettingType() == BonusAbilitySettingType::SpawnUnit)
            Announce({*card, true});
}

const BonusAbilitySetting* CardUnlockPopupService::TakeNewUnit(const UnitSettingId& unit)
{
    const auto found = std::ranges::find_if(m_PendingCards,
        [&](const PendingCard& card) { return card.WaitsForHub && card.Card->GetUnit() == unit; });
    if (found == m_PendingCards.end())
        return nullptr;
    const BonusAbilitySetting* card = found->Card.GetSettings();
    m_PendingCards.erase(found);
    return card;
}

void CardUnlockPopupService::Announce(PendingCard card)
{
    m_PendingCards.push_back(std::move(card));
    if (!m_IsShowing)
        eng::detach(ShowPendingCards());
}

eng::Task<> CardUnlockPopupService::ShowPendingCards()
{
    const eng::CancelToken life = eng::life(lifeMark());
    const eng::Subscription atEnd = During(m_IsShowing, *this);
    while (!m_PendingCards.empty()) {
        co_await eng::nextFrame(life);
        const auto next
            = std::ranges::find_if(m_PendingCards, [this](const PendingCard& card) { return CanShow(card); });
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

bool CardUnlockPopupService::CanShow(const PendingCard& card) const
{
    return !Service<ISceneryService>().IsProcessRunning()
        && (!card.WaitsForHub
            || Service<ISceneryService>().IsSceneryTopAndReady(
                Settings<GameScenerySettingCollection>().MainScenery));
}

} // namespace Corvane
