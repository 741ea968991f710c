/*
 * Keeps the cards of one run: when a choice is due, which cards were taken, and what is told to
 * listeners. A run is on while m_RollBehaviour exists, and the other methods check it before they
 * act or count. StartRollSession must come before StartBossRollSession; then EnemyDied gathers
 * points, and RollBonuses hands the due choice to its behaviour. Chosen cards and the main
 * weapon's card both end in AddCard, which books the card first and then lets it work.
 */
#include "abilities/bonus/BonusAbilityService.h"

#include "abilities/bonus/ICardLedger.h"
#include "abilities/bonus/RollBehaviour.h"
#include "abilities/bonus/RollMessages.h"
#include "device/IDebugService.h"
#include "framework/RegisterService.h"
#include "inventory/IInventoryController.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/sceneries/ScenerySetting.h"

namespace Corvane {

namespace {

const RegisterService<BonusAbilityService> Registered;

// Gives the first spawn card whose unit has this GUID, or null. The pointer leads into the
// settings collection, so nobody has to delete it.
const BonusAbilitySetting* FindSpawnCard(const BonusAbilitySettingCollection& cards, const eng::Guid& unit)
{
    for (size_t i = 0; i < cards.GetChildCount(); ++i)
        if (cards[i].GetSettingType() == BonusAbilitySettingType::SpawnUnit
            && cards[i].GetUnit().GetGuid() == unit)
            return &cards[i];
    return nullptr;
}

} // namespace

BonusAbilityService::BonusAbilityService() = default;
BonusAbilityService::~BonusAbilityService() = default;

void BonusAbilityService::Initialize(IContext& context)
{
    m_InventoryController = context.Services().Require<IInventoryController>();
    m_Bonuses.SetContext(context);
    if (auto* debug = context.Services().Get<IDebugService>())
        debug->AddCommand({"card", "takes a card in this battle: card Split Bolt",
            [this, battle = eng::life(lifeMark())](const std::string& name) {
                // The command can be called after this service has ended; the token is held by
                // value, so it can be asked without touching the service.
                if (!battle.isCancelled())
                    TakeCardNamed(name);
            }});
}

// --- a run

void BonusAbilityService::EndRollSession()
{
    // Null until Initialize has run, and DeInitialize comes here too. Consuming one removes a
    // whole card, as these items don't stack.
    if (m_InventoryController)
        for (const ItemPointer& card : m_InventoryController->GetItems(ItemCategory::BonusAbility))
            m_InventoryController->Consume(card->ItemUID(), 1);
    m_RollBehaviour.reset();
    m_BossRollBehaviour.reset();
    m_PendingBossRoll = false;
    m_Bonuses.Clear();
    // Told after the behaviours are gone, so listeners who ask for points now get 0.
    // m_RolledBonuses is left as it was, for screens that look back at the run.
    CurrencyChanged.tell();
    CardsChanged.tell();
}

void BonusAbilityService::StartRollSession(
    const BonusRollBehaviourSettingId& waveBehaviour, RollSession session)
{
    // Cleared before EndRollSession, whose CardsChanged then finds an empty list instead of the
    // last run's cards.
    m_RolledBonuses.clear();
    if (auto* ledger = Services().Get<ICardLedger>())
        ledger->Clear();
    m_Progression = CardProgression();
    EndRollSession();
    // Without a behaviour the rest of the service stays idle: points are ignored and no choice
    // comes due.
    if (!Settings<BonusAbilityCommonSetting>().ServiceEnabled)
        return;
    m_Progression = CardProgression(waveBehaviour->GetEliteInterval());
    m_RollBehaviour = waveBehaviour->CreateBonusRollBehaviour(Context(), std::move(session));
    CurrencyChanged.tell();
}

void BonusAbilityService::StartBossRollSession(const BonusRollBehaviourSettingId& bossBehaviour)
{
    // Ignored without a run. A boss behaviour made before StartRollSession would be lost anyway,
    // since that call resets it.
    if (m_RollBehaviour)
        m_BossRollBehaviour = bossBehaviour->CreateBonusRollBehaviour(Context(), {});
}

eng::Task<bool> BonusAbilityService::SpawnWeaponViaCard(int mainUnitUid)
{
    if (!m_RollBehaviour)
        co_return false;
    const ItemPointer weapon = m_InventoryController->GetItem(mainUnitUid);
    const BonusAbilitySetting* card = weapon
        ? FindSpawnCard(Settings<BonusAbilitySettingCollection>(), weapon->GetSettingsID().GetGuid())
        : nullptr;
    if (!card) {
        eng::logError("No spawn card found for weapon UID " + std::to_string(mainUnitUid)
            + ", falling back to direct spawn");
        co_return false;
    }
    // AddCard rather than TakeCard: the weapon counts as taken, but BONUS_ABILITY_USED isn't
    // published for it.
    co_await AddCard(*card);
    co_return true;
}

eng::Task<> BonusAbilityService::TakeCard(BonusAbilitySettingId card)
{
    // The message waits for the effect. If the effect throws, the message isn't sent, and the
    // exception goes on to the caller.
    co_await AddCard(card);
    Messages::Publish(RollMessages::BONUS_ABILITY_USED, card);
}

eng::Task<> BonusAbilityService::AddCard(BonusAbilitySettingId card)
{
    // All the booking comes before the effect, so whatever the effect or a listener asks already
    // includes this card: for a first copy GetTakenCount gives 1 while UseAbility runs.
    m_InventoryController->ClaimReward({ItemSettingsID(card.GetGuid())});
    m_RolledBonuses.push_back(card);
    m_Progression.CardTaken(*card);
    if (auto* ledger = Services().Get<ICardLedger>())
        ledger->CardTaken(*card);
    CardsChanged.tell();
    co_await card->UseAbility(Context());
}

void BonusAbilityService::TakeCardNamed(const std::string& name)
{
    const auto& cards = Settings<BonusAbilitySettingCollection>();
    for (size_t i = 0; i < cards.GetChildCount(); ++i)
        if (m_RollBehaviour && cards[i].GetName() == name)
            return eng::detach(TakeCard(cards[i]));
    eng::logWarning("no run can take this card: " + name);
}

void BonusAbilityService::EnemyDied(int points)
{
    if (!m_RollBehaviour)
        return;
    m_RollBehaviour->EnemyDied(points);
    CurrencyChanged.tell();
}

bool BonusAbilityService::ShouldSwitchToRollState() const
{
    return m_PendingBossRoll || (m_RollBehaviour && m_RollBehaviour->ShouldSwitchToRollState());
}

eng::Task<> BonusAbilityService::RollBonuses()
{
    if (!ShouldSwitchToRollState())
        co_return;
    // Taken before the wait, because afterwards this object may no longer be there to ask.
    const eng::CancelToken life = eng::life(lifeMark());
    // Must be fetched while the flag still stands: GetRollBehaviour reads it, and once it's
    // cleared a boss' choice would go to the wave behaviour. Clearing it before the wait lets a
    // boss who falls meanwhile bring a further choice.
    RollBehaviour& behaviour = *GetRollBehaviour();
    m_PendingBossRoll = false;
    co_await behaviour.RollBonuses();
    life.throwIfCancelled();
    CurrencyChanged.tell();
}

// --- what it has come to

int BonusAbilityService::GetTakenCount(const BonusAbilitySettingId& card) const
{
    // A card taken twice stands in the list twice, so this gives 2.
    return static_cast<int>(std::ranges::count(m_RolledBonuses, card));
}

int BonusAbilityService::GetRolledWaves() const
{
    return m_RollBehaviour ? m_RollBehaviour->GetRolledWaves() : 0;
}

int BonusAbilityService::GetCurrencyCount() const
{
    return m_RollBehaviour ? m_RollBehaviour->GetCurrencyCount() : 0;
}

int BonusAbilityService::GetTargetRollCurrencyCount() const
{
    return m_RollBehaviour ? m_RollBehaviour->GetTargetRollCurrencyCount() : 0;
}

const BonusAbilityRollData* BonusAbilityService::GetRoll() const
{
    // Asks for an open roll and not for the pending flag, which RollBonuses has cleared before the
    // boss' cards are drawn.
    for (const auto* behaviour : {m_BossRollBehaviour.get(), m_RollBehaviour.get()})
        if (behaviour && behaviour->Roll())
            return behaviour->Roll();
    return nullptr;
}

// --- screens

void BonusAbilityService::OpenSelectedBonuses()
{
    const auto& common = Settings<BonusAbilityCommonSetting>();
    if (common.ServiceEnabled && common.AllBonusesSceneryId.IsValid(Report::Silent))
        Service<ISceneryService>().Show(common.AllBonusesSceneryId);
}

const IContext& InBattle(const IContext& context)
{
    // A context that has this service belongs to a battle and is used as it is. Any other is
    // replaced by the current scene's, which must exist.
    return context.Services().Get<BonusAbilityService>()
        ? context
        : *context.Service<IContextProvider>().GetCurrentSceneContext();
}

} // namespace Corvane
