#pragma once

#include "abilities/AbilityIds.h"
#include "abilities/bonus/RollRules.h"
#include "framework/Condition.h"
#include "settings/SettingsCollection.h"
#include "shop/ShopIds.h"
#include "ui/UiIds.h"

#include <functional>
#include <memory>

namespace Corvane {

class RollBehaviour;

/// What a run tells its choices of cards.
struct RollSession {
    std::vector<RollRules> Rules; // of the stage, in their order; none: those of the behaviour's settings
    bool AutoSelect = false; // chance decides for players who take too long
    float ExclusiveChanceMultiplier = 1; // of the stage
    std::function<float()> WallHealth; // 0 to 1; may be none
    std::function<bool()> IsAlmostWon; // too late for cards to help; may be none
    // --- for runs whose choices come with their steps: waves, or stages
    bool HasLineUp = false; // the first choice brings two heroes and the main weapon
    std::vector<int> Steps; // that bring one
    std::function<int()> GetStep; // the present one
    std::function<std::string()> GetPlace; // "The Deep", and below it "Floor 3"
    std::vector<ElementSettingId> Elements; // of the heroes and weapons that may come; none: all
};

/// How a run offers cards: when, how many, and on what screen.
class BonusRollBehaviourSetting : public SettingObject {
    DESCRIBED(BonusRollBehaviourSetting, SettingObject)
public:
    FIELD(bool, ExclusiveCardsEnabled) = false;
    FIELD(bool, EliteCardsEnabled) = false;
    FIELD(int, EliteUpgradeInterval) = 4; // every so many upgrades of a unit an elite card comes
    FIELD(RollTableSettingId, DefaultRollTable); // lists the cards
    FIELD(ScenerySettingId, RollSceneryId);

    virtual std::unique_ptr<RollBehaviour> CreateBonusRollBehaviour(
        IContext& context, RollSession session) const
        = 0;
    int GetEliteInterval() const { return EliteCardsEnabled ? EliteUpgradeInterval : 0; }
};
using BonusRollBehaviourSettingId = SettingsID<BonusRollBehaviourSetting>;

class BonusRollBehaviourSettingCollection final : public SettingsCollection<BonusRollBehaviourSetting> {
    DESCRIBED(BonusRollBehaviourSettingCollection, SettingsCollection<BonusRollBehaviourSetting>)
};

/// Three cards whenever enough enemies have fallen.
class BasicBonusRollBehaviourSetting final : public BonusRollBehaviourSetting {
    DESCRIBED(BasicBonusRollBehaviourSetting, BonusRollBehaviourSetting)
public:
    FIELD(std::vector<RollRules>, Rules); // for runs that bring none, taken by their counts
    FIELD(float, AutoSelectTime) = 10; // real seconds
    FIELD(bool, FirstBringsHero) = false; // the first choice always holds one who joins
    FIELD(float, MendsBelow) = 0; // share of the wall's health: below it, a choice holds a card that mends it
    // Each run begins with their first prices. None: it can't be bought.
    FIELD(std::vector<ShopProductSettingsId>, ReRollProducts); // the first that can be paid now, or the last
    FIELD(ShopProductSettingsId, TakeAllProduct);
    FIELD(std::shared_ptr<Condition>, TakeAllCondition);

    // Each run begins with its first price, too.
    FIELD(ShopProductSettingsId, ExclusiveCardProduct); // pays for taking one; none: it's free
    FIELD(std::shared_ptr<Condition>, ExclusiveUnlockCondition);
    FIELD(int, MaxExclusiveCards) = 1; // that one run may take
    FIELD(float, ExclusiveCardChance) = 0.1f; // of each choice
    FIELD(float, ExclusiveCardChanceHealthThreshold) = 0.5f; // of the wall: below it, the chance is better
    FIELD(float, ExclusiveCardChanceHealthMultiplier) = 1.5f;
    FIELD(int, ExclusiveCardLockedRolls) = 5; // choices before the first one can come
    FIELD(eng::Vec2, ExclusiveCardChanceMinMax) { 0.02f, 0.1f };
    FIELD(float, ExclusiveCardShownProbabilityMultiplier) = 0.5f; // each one that is shown makes them rarer
    FIELD(float, ExclusiveCardProbabilityRegenPerHour) = 0.01f; // until the chance is whole again

    std::unique_ptr<RollBehaviour> CreateBonusRollBehaviour(
        IContext& context, RollSession session) const override;
};

/// More cards at once, face down, after each boss.
class BossRollBehaviourSetting final : public BonusRollBehaviourSetting {
    DESCRIBED(BossRollBehaviourSetting, BonusRollBehaviourSetting)
public:
    FIELD(int, CardCount) = 5;
    FIELD(ShopProductSettingsId, SecondCardProduct); // the first is free; none: there is no second

    std::unique_ptr<RollBehaviour> CreateBonusRollBehaviour(
        IContext& context, RollSession session) const override;
};

/// The common switch of the cards.
class BonusAbilityCommonSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(BonusAbilityCommonSetting, SettingObject)
public:
    FIELD(bool, ServiceEnabled) = true; // otherwise runs have no cards
    FIELD(ScenerySettingId, AllBonusesSceneryId); // shows what this run has taken
    FIELD(ScenerySettingId, BonusDetailsSceneryId); // shows one card
};

} // namespace Corvane
