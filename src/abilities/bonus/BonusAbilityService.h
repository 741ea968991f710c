#pragma once

#include "abilities/bonus/BonusAbilityAttributesProvider.h"
#include "abilities/bonus/BonusRollBehaviourSetting.h"
#include "abilities/bonus/CardProgression.h"
#include "core/Lifecycle.h"
#include "engine/objects/Callback.h"
#include "framework/UsesContext.h"
#include "ui/UiIds.h"
#include "ui/sceneries/SceneryData.h"

namespace Corvane {

class BonusAbilityRollData;
class IInventoryController;
class RollBehaviour;

/// The cards of a run: when the player may choose, what was taken, and how far that has brought each unit.
///
///     cards.StartRollSession(basic, {stage rules ...});   // and StartBossRollSession, if the run has bosses
///     co_await cards.SpawnWeaponViaCard(weaponUid);
///     ... if (cards.ShouldSwitchToRollState()) co_await cards.RollBonuses();   // while the battle stands
///     cards.EndRollSession();
class BonusAbilityService final : public IInitializeWithContext, public UsesContext {
public:
    BonusAbilityService();
    ~BonusAbilityService() override;
    void Initialize(IContext& context) override;
    void DeInitialize() override { EndRollSession(); }

    // --- a run; nothing happens in it when cards are switched off
    void StartRollSession(const BonusRollBehaviourSettingId& waveBehaviour, RollSession session);
    void StartBossRollSession(const BonusRollBehaviourSettingId& bossBehaviour);
    void EndRollSession(); // ends what the cards do; what was taken can be looked at until the next one
    /// The main weapon comes as a card too. False when there is none for it.
    eng::Task<bool> SpawnWeaponViaCard(int mainUnitUid);

    void EnemyDied(int points);
    void BossDied() { m_PendingBossRoll = m_BossRollBehaviour != nullptr; }
    bool ShouldSwitchToRollState() const;
    /// The choice that is due, a boss' before the others. It never fails, and never leaves the run waiting.
    eng::Task<> RollBonuses();

    // --- what it has come to
    const BonusAbilities& GetRolledBonusAbilities() const { return m_RolledBonuses; } // as they were taken
    int GetTakenCount(const BonusAbilitySettingId& card) const;
    bool IsBonusAbilityActive(const BonusAbilitySettingId& card) const { return GetTakenCount(card) > 0; }
    int GetRolledWaves() const; // choices so far, without those after bosses
    int GetCurrencyCount() const; // points gathered for the next choice
    int GetTargetRollCurrencyCount() const; // what it costs; 0 when no more will come
    eng::Notice<> CurrencyChanged, CardsChanged;
    const CardProgression& Progression() const { return m_Progression; }
    BonusAbilityAttributesProvider& Bonuses() { return m_Bonuses; }

    // --- screens
    void OpenSelectedBonuses(); // all cards that this run has taken
    std::string GetCardDisplayName(const BonusAbilitySetting& card) const
    {
        return card.GetCardDisplayName(card.GetUpgradeTier(Context()));
    }

    // --- for conditions, while cards are drawn and offered
    const BonusAbilityRollData* GetRoll() const; // none between choices
    int ReservedHeroSlots = 0; // promised to the heroes that the new offer holds already

    // --- by the behaviours
    eng::Task<> TakeCard(BonusAbilitySettingId card); // throws when its effect fails
    /// The one whose turn it is: a boss' before the others. None without a run.
    RollBehaviour* GetRollBehaviour() const
    {
        return (m_PendingBossRoll ? m_BossRollBehaviour : m_RollBehaviour).get();
    }

private:
    eng::Task<> AddCard(BonusAbilitySettingId card); // one that the player needn't have chosen
    void TakeCardNamed(const std::string& name); // by developers

    IInventoryController* m_InventoryController = nullptr;
    std::unique_ptr<RollBehaviour> m_RollBehaviour, m_BossRollBehaviour; // none without a run
    bool m_PendingBossRoll = false;
    BonusAbilities m_RolledBonuses;
    CardProgression m_Progression;
    BonusAbilityAttributesProvider m_Bonuses;
};

/// For conditions: the context of the battle that asks, or of the scene on show. Commands and lessons ask
/// with the game's, which has none of a battle's services.
const IContext& InBattle(const IContext& context);

} // namespace Corvane
