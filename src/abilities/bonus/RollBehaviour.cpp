/*
 * Runs one choice of cards from the draw to their effects. RollBonuses makes the roll, OfferCards
 * shows it through AskPlayer, and TakeCards applies what was chosen; GoOn loops back to a new draw
 * while more offers follow. The roll is shared by the screen, a chooser and this class, and m_Roll
 * points to it until the choice is over. After each wait the life token is tested before members
 * are touched, because the object may have ended meanwhile. Other errors are reported and the run
 * goes on.
 */
#include "abilities/bonus/RollBehaviour.h"

#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/BonusRollBehaviourSetting.h"
#include "abilities/bonus/ICardChooser.h"
#include "abilities/bonus/ICardEffects.h"
#include "abilities/bonus/ICardForecast.h"
#include "abilities/loot/RollTableService.h"
#include "core/ICrashService.h"
#include "device/IPerformanceService.h"
#include "engine/tasks/Wait.h"
#include "shop/IPurchaseService.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

using RollData = std::shared_ptr<BonusAbilityRollData>;

RollBehaviour::RollBehaviour(const BonusRollBehaviourSetting& setting, IContext& context)
    : m_Setting(setting)
    , m_Context(context)
    , m_Service(context.Service<BonusAbilityService>())
    , m_RollTableService(context.Service<RollTableService>())
    , m_SceneryService(context.Services().Get<ISceneryService>())
    , m_InputBlockingService(context.Services().Get<IInputBlockingService>())
{
}

void RollBehaviour::Report(const char* step) const
{
    // Works only inside a catch block, where there is a current exception to pass on.
    if (auto* crashes = m_Context.Services().Get<ICrashService>())
        crashes->LogException(std::current_exception(), step);
    else
        eng::logException(std::current_exception());
}

// --- the draw

BonusAbilities RollBehaviour::AllCards() const
{
    BonusAbilities cards = m_Context.Settings().Require<BonusAbilitySettingCollection>()->GetAllSettingIds();
    std::erase_if(
        cards, [this](const BonusAbilitySettingId& card) { return !card->ItemEnabled || !IsOfUse(*card); });
    return cards;
}

/// Whatever the conditions of a card say: nobody pays for what does nothing.
bool RollBehaviour::IsOfUse(const BonusAbilitySetting& card) const
{
    const UnitSettingId unit = card.GetUnit();
    const bool isOfUnit = unit.IsValid(Report::Silent);
    // Must come before the test for the field: a hero whom the card would bring needn't stand
    // there yet.
    if (isOfUnit && card.GetSettingType() == BonusAbilitySettingType::SpawnUnit)
        return unit->m_CardType != UnitCardType::Weapon; // a run has one, from its start
    if (isOfUnit && !m_Context.Service<ICardEffects>().IsOnField(unit))
        return false;
    const auto* forecast = m_Context.Services().Get<ICardForecast>();
    // Without a forecast the card gets the benefit of the doubt.
    return !forecast || forecast->CanAdd(card);
}

bool RollBehaviour::CanOffer(const BonusAbilitySettingId& card, const BonusAbilities& besideThese) const
{
    // Asks the cheap limits first and the condition last; besideThese matters to the progression,
    // which counts upgrades of the same unit in it.
    return m_Service.GetTakenCount(card) < card->AvailableCount
        && m_Service.Progression().IsEligible(*card, besideThese)
        && IsTrue(card->ActivationCondition.get(), m_Context);
}

BonusAbilities RollBehaviour::Offerable(
    const BonusAbilities& available, const BonusAbilities& offer, Filter filter) const
{
    const auto isRefused = [this](const BonusAbilitySettingId& card) {
        // Outside a choice there is no roll, and so nothing that was refused.
        return m_Roll && std::ranges::find(m_Roll->Refused, card) != m_Roll->Refused.end();
    };
    BonusAbilities ready;
    for (const BonusAbilitySettingId& card : available)
        if (filter(*card) && !isRefused(card) && CanOffer(card, offer))
            ready.push_back(card);
    // Must come last: only elite cards that passed the tests above may push out the plain upgrades
    // of their unit.
    CardProgression::RemoveNormalUpgradesForUnitsWithEligibleElites(ready);
    return ready;
}

BonusAbilities RollBehaviour::OfferableCards() const
{
    return Offerable(AllCards(), {}, [](const BonusAbilitySetting&) { return true; });
}

bool RollBehaviour::RollOne(BonusAbilities& available, BonusAbilities& offer, Filter filter)
{
    const BonusAbilities ready = Offerable(available, offer, filter);
    const RollTableSettingId table = GetTable();
    // The table still draws, but each weight comes from the ready list; a card that isn't in it
    // weighs 0.
    m_RollTableService.RegisterRollOverride(table, [&ready](const ItemSettingsID& card, double) {
        const auto found = std::ranges::find(ready, BonusAbilitySettingId(card.GetGuid()));
        return found == ready.end() ? 0 : static_cast<double>((*found)->RollWeight);
    });
    // The override refers to the local list, so it must end with this call. Declared after ready,
    // this is destroyed before it, also when the draw throws.
    const eng::Subscription onlyHere([&] { m_RollTableService.UnRegisterRollOverride(table); });
    const ItemList drawn = m_RollTableService.GetItems(table, {.Count = 1, .MergeResults = false});
    if (drawn.empty())
        return false;
    const BonusAbilitySettingId card(drawn.front().Sid.GetGuid());
    offer.push_back(card);
    // Out of the available cards, so that the same one can't come twice in an offer.
    std::erase(available, card);
    return true;
}

bool RollBehaviour::BringBackRefused() const
{
    // Empties the list and tells in one step whether it held any. It needs a roll in progress.
    return !std::exchange(m_Roll->Refused, {}).empty();
}

/// Of what a run sells beside its cards.
ShopProductSettingsId RollBehaviour::OnSale(const ShopProductSettingsId& product) const
{
    if (product.IsEmpty())
        return {};
    const bool isSoldOut = m_Context.Service<IPurchaseService>().GetNumberOfPriceTiers(product).IsSoldOut();
    return isSoldOut ? ShopProductSettingsId() : product;
}

void RollBehaviour::StartWithFirstPrices(const std::vector<ShopProductSettingsId>& products)
{
    for (const ShopProductSettingsId& product : products)
        if (!product.IsEmpty())
            m_Context.Service<IPurchaseService>().RemoveProductTierResetTime(product);
}

// --- the choice

const RollTableSettingId& RollBehaviour::GetTable() const
{
    return m_Setting.DefaultRollTable;
}

ScenerySettingId RollBehaviour::GetScenery() const
{
    return m_Setting.RollSceneryId;
}

std::shared_ptr<BonusAbilityRollData> RollBehaviour::MakeRoll()
{
    // Set before the draw, because Offerable reads the refused cards from m_Roll.
    m_Roll = std::make_shared<BonusAbilityRollData>();
    m_Roll->RolledItems = Draw(false);
    SetOffers(*m_Roll);
    return m_Roll;
}

BonusAbilities RollBehaviour::Draw(bool again)
{
    m_Service.ReservedHeroSlots = 0;
    // Resets the reserved slots after the draw too, also when it throws, so that none are left
    // over for checks outside of it.
    const eng::Subscription end([this] { m_Service.ReservedHeroSlots = 0; });
    return again ? RollAgain() : RollItems();
}

eng::Task<> RollBehaviour::RollBonuses()
{
    const eng::CancelToken life = eng::life(m_Life);
    try {
        const RollData roll = MakeRoll();
        if (roll->RolledItems.empty())
            eng::logWarning("no card is left to offer");
        else
            co_await OfferCards(roll);
    } catch (...) {
        // Once the life is over the members may be gone, so the exception goes on before Report or
        // the counter is reached.
        if (life.isCancelled())
            throw;
        Report("the choice of cards");
    }
    // Counts the wave also when there was nothing to offer or the choice failed.
    ++m_RolledWaves;
    RollIsOver(m_Roll.get());
    m_Roll.reset();
}

eng::Task<> RollBehaviour::OfferCards(RollData roll)
{
    const eng::CancelToken life = eng::life(m_Life);
    try {
        co_await AskPlayer(roll);
    } catch (...) {
        if (life.isCancelled())
            throw;
        Report("the screen of the cards");
    }
    // After a failed screen, or one closed without a choice, the roll is still open. An empty
    // choice ends it, and no card is taken.
    if (!roll->IsDecided())
        roll->SelectItems({}); // lets the screen go

    const std::vector<ScenerySettingId> open = m_SceneryService->GetSceneryStack();
    // The screen may have closed by itself, so it is closed only if it is still in the stack.
    if (std::ranges::find(open, GetScenery()) != open.end())
        co_await m_SceneryService->Close(GetScenery());
    life.throwIfCancelled();
    // Only now do the last cards take effect, when the screen is gone.
    co_await TakeCards(roll->Selected());
}

eng::Task<> RollBehaviour::TakeCards(BonusAbilities cards)
{
    const eng::CancelToken life = eng::life(m_Life);
    for (const BonusAbilitySettingId& card : cards) {
        // Each card has its own try, so that one failed effect doesn't cost the player the others.
        try {
            co_await m_Service.TakeCard(card);
        } catch (...) {
            if (life.isCancelled())
                throw;
            Report("the effect of a card");
        }
    }
}

/// Takes what was chosen, and offers the next cards. False when those were the last.
eng::Task<bool> RollBehaviour::GoOn(RollData roll)
{
    // Returns before taking anything: the last choice stays in the roll, and OfferCards takes it
    // after closing the screen.
    if (!HasNextOffer())
        co_return false;
    const eng::CancelToken life = eng::life(m_Life);
    co_await TakeCards(roll->Selected());
    life.throwIfCancelled();
    // Refusals hold for one offer only, and must go before the draw, which leaves refused cards
    // out.
    roll->Refused.clear();
    roll->SetRolledItems(Draw(false));
    SetOffers(*roll);
    // The earlier choice was taken above. An empty one in its place keeps OfferCards from taking
    // it a second time.
    if (roll->RolledItems.empty())
        roll->SelectItems({});
    co_return !roll->RolledItems.empty();
}

eng::Task<> RollBehaviour::AskPlayer(RollData roll)
{
    // A chooser decides at once, so the scenery is never shown and the loop ends with the last
    // offer.
    if (auto* chooser = m_Context.Services().Get<ICardChooser>()) {
        do
            chooser->Choose(*roll);
        while (co_await GoOn(roll));
        co_return;
    }
    const eng::CancelToken life = eng::life(m_Life);
    SceneryData data;
    data.Add(roll);
    const ShowSceneryOperation operation = m_SceneryService->Show(GetScenery(), data);
    co_await operation.WaitForShow();
    life.throwIfCancelled();
    eng::Task<> cleanUp; // while the player thinks nobody sees it
    if (auto* performance = m_Context.Services().Get<IPerformanceService>())
        cleanUp = performance->CleanUpMemory(PerformanceDetails::High);

    const eng::Task<ScreenView*> closed = operation.WaitForHide();
    // Looks at the roll once a frame until the screen is hidden. A decision brings the next offer
    // on the same screen, and the loop ends early when none is left.
    while (closed.pending()) {
        if (roll->IsDecided()) {
            const eng::Subscription blocked = m_InputBlockingService->Block(); // the cards on show are old
            if (!co_await GoOn(roll))
                break;
        }
        // Tested after the decision, so a new offer is in place first; the draw is told that it is
        // a repeat.
        if (roll->WantsNewCards()) {
            roll->SetRolledItems(Draw(true));
            SetOffers(*roll);
        }
        co_await eng::nextFrame(life);
    }
    // Holds off input while the memory is still being cleaned up, so nothing more is pressed
    // before the choice returns.
    const eng::Subscription blocked = m_InputBlockingService->Block();
    co_await cleanUp;
}

} // namespace Corvane
