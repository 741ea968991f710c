#pragma once

#include "abilities/bonus/BonusAbilityRollData.h"
#include "engine/tasks/Cancel.h"
#include "inventory/InventoryIds.h"
#include "shop/ShopIds.h"
#include "ui/UiIds.h"

namespace Corvane {

class BonusAbilityService;
class BonusRollBehaviourSetting;
class IInputBlockingService;
class ISceneryService;
class RollTableService;

/// One way of offering cards during a run: from the draw to their effects. The bonus-ability service owns it.
class RollBehaviour {
public:
    RollBehaviour(const BonusRollBehaviourSetting& setting, IContext& context);
    RollBehaviour(const RollBehaviour&) = delete;
    RollBehaviour& operator=(const RollBehaviour&) = delete;
    virtual ~RollBehaviour() = default;

    virtual void EnemyDied(int points) { static_cast<void>(points); }
    virtual int GetCurrencyCount() const { return 0; } // points gathered for the next choice
    virtual int GetTargetRollCurrencyCount() const { return 0; } // what it costs; 0: no more will come
    virtual bool ShouldSwitchToRollState() const = 0; // a choice is due
    int GetRolledWaves() const { return m_RolledWaves; } // choices that are over

    /// Draws the cards of the next choice; `RollBonuses` shows them.
    std::shared_ptr<BonusAbilityRollData> MakeRoll();
    const BonusAbilityRollData* Roll() const { return m_Roll.get(); } // none between choices
    BonusAbilities OfferableCards() const; // that a choice could hold now
    bool CanOffer(const BonusAbilitySettingId& card, const BonusAbilities& besideThese) const;
    /// One choice, with its screen. Whatever fails is reported, and the choice counts as made: only the end
    /// of the scene ends it early.
    eng::Task<> RollBonuses();

protected:
    virtual BonusAbilities RollItems() = 0; // the first cards of a choice
    virtual BonusAbilities RollAgain() { return {}; } // the player has paid for others
    virtual bool HasNextOffer() const { return false; } // the same screen goes on with more first cards
    virtual const RollTableSettingId& GetTable() const; // lists the cards that may be drawn now
    virtual ScenerySettingId GetScenery() const;
    virtual void SetOffers(BonusAbilityRollData& roll) const = 0; // what can be had beside one of these cards
    virtual void RollIsOver(const BonusAbilityRollData* roll) { static_cast<void>(roll); } // none: it failed

    IContext& Context() const { return m_Context; }
    BonusAbilityService& Service() const { return m_Service; }
    BonusAbilities AllCards() const; // that are enabled, and do something in this run
    ShopProductSettingsId OnSale(const ShopProductSettingsId& product) const; // empty once it's sold out
    void StartWithFirstPrices(const std::vector<ShopProductSettingsId>& products);
    using Filter = bool (*)(const BonusAbilitySetting& card);
    /// Those cards that can be offered now and meet the filter.
    BonusAbilities Offerable(
        const BonusAbilities& available, const BonusAbilities& offer, Filter filter) const;
    /// Draws one of them; it moves to the offer. False when there is none.
    bool RollOne(BonusAbilities& available, BonusAbilities& offer, Filter filter);
    bool BringBackRefused() const; // to those that can be offered. False: there are none

private:
    bool IsOfUse(const BonusAbilitySetting& card) const;
    eng::Task<> OfferCards(std::shared_ptr<BonusAbilityRollData> roll);
    eng::Task<> AskPlayer(std::shared_ptr<BonusAbilityRollData> roll);
    eng::Task<bool> GoOn(std::shared_ptr<BonusAbilityRollData> roll);
    eng::Task<> TakeCards(BonusAbilities cards);
    BonusAbilities Draw(bool again);
    void Report(const char* step) const; // the exception being handled

    const BonusRollBehaviourSetting& m_Setting;
    IContext& m_Context;
    BonusAbilityService& m_Service;
    RollTableService& m_RollTableService;
    ISceneryService* m_SceneryService;
    IInputBlockingService* m_InputBlockingService;
    std::shared_ptr<BonusAbilityRollData> m_Roll;
    int m_RolledWaves = 0;
    const eng::LifeMark m_Life;
};

} // namespace Corvane
