#pragma once

#include "abilities/attributes/DesignMath.h"

namespace Corvane {

enum class BodyMathEquationType { PlayerAttack = 0, PlayerArmor = 1 };
enum class PropertyLevelEquationType { PlayerLevel = 0 };

/// The other formulas, from which designers fill the tables of settings: `tools/settings formulas` prints
/// them level by level. Battles take their numbers from the settings alone.
struct DesignTables : DesignMath {
    static constexpr int BaseXP = 100;
    static constexpr double XPExponent = 1.4;

    static int GetItemXP(int itemLevel, float rarityXpPower, float rankXpPower); // that it takes
    static int GetItemXPToLevel(int64_t xp, float rarityXpPower, float rankXpPower); // the other way round
    static int GetEnemyItemLevel(int enemyLevel) { return enemyLevel; }
    static int GetLevelFromPower(double power);
    static double GetUserLevelPower(int level);
    static int64_t GetManaAndHealth(int level);
    static int64_t GetEnemyHealth(int level);
    static int GetEnemyLevelFromHealth(double health);
    struct Levels {
        int First, End; // without the last one
    };
    static Levels GetRequiredAttributeLevels(int userLevel);
    static int GetRequiredAttributeLevel(int userLevel); // one of them
    static double GetDmgReduction(int level, double armor); // 0 to 0.85
    static int GetEnemyLevel(int userLevel);
    static double BetBodyValue(int level, BodyMathEquationType mathEquation);
    static int64_t GetPropertyLevelXPs(int level, PropertyLevelEquationType propertyLevelEquationType);
};

} // namespace Corvane
