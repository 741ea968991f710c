#include "castle/wall/CastleSkinOffers.h"
#include "castle/wall/CastleSkinService.h"
#include "castle/wall/WallCommonSetting.h"
#include "castle/wall/WallSkinService.h"
#include "framework/Condition.h"
#include "framework/ConditionCompare.h"
#include "settings/CheckedClass.h"
#include "settings/SettingsManager.h"

namespace Corvane {

/// There is a look of the castle that the player hasn't seen.
class ConditionNewCastleSkin final : public Condition {
    DESCRIBED(ConditionNewCastleSkin, Condition)
    bool Holds(const IContext& context) const override
    {
        return context.Service<CastleSkinOffers>().HasNews();
    }
};

/// The player can raise the castle.
class ConditionCastleUpgradeAvailable final : public Condition {
    DESCRIBED(ConditionCastleUpgradeAvailable, Condition)
    bool Holds(const IContext& context) const override
    {
        return context.Service<CastleSkinService>().CanUpgradeCastle();
    }
};

/// The castle has made all that its stores hold.
class ConditionCastleRewardFull final : public Condition {
    DESCRIBED(ConditionCastleRewardFull, Condition)
    bool Holds(const IContext& context) const override
    {
        return context.Service<CastleSkinService>().Income().GetTotalRewardProgress() > 0.99f;
    }
};

/// There is a wall that the player hasn't seen.
class ConditionNewWallSkin final : public Condition {
    DESCRIBED(ConditionNewWallSkin, Condition)
    bool Holds(const IContext& context) const override
    {
        const auto& wall = context.Service<WallSkinService>();
        return std::ranges::any_of(
            wall.GetWallSkins(), [&wall](const WallSkinSettingsId& skin) { return wall.IsNew(skin); });
    }
};

/// How high is the wall?
class ConditionWallLevel final : public Condition {
    DESCRIBED(ConditionWallLevel, Condition)
    FIELD(ConditionCompare, m_Compare, eng::storedAs("C")) = ConditionCompare::Equal;
    FIELD(int, m_Level, eng::storedAs("L")) = 1;

    bool Holds(const IContext& context) const override
    {
        return Compare(m_Compare, context.Service<WallSkinService>().GetWallLevel(), m_Level);
    }

public:
    static Mistakes Check(const ConditionWallLevel& condition)
    {
        const auto* wall = SettingsManager::Get<WallCommonSetting>();
        for (int level = 1; wall && level <= wall->GetMaxLevel(); ++level)
            if (Compare(condition.m_Compare, level, condition.m_Level))
                return {};
        return wall ? Mistakes{"never holds: the wall rises to level " + std::to_string(wall->GetMaxLevel())}
                    : Mistakes();
    }
};

namespace {

const CheckedClass<ConditionWallLevel> CheckedLevel(&ConditionWallLevel::Check);

} // namespace

/// The player can raise the wall.
class ConditionWallUpgradeAvailable final : public Condition {
    DESCRIBED(ConditionWallUpgradeAvailable, Condition)
    bool Holds(const IContext& context) const override
    {
        return context.Service<WallSkinService>().CanUpgradeWall();
    }
};

} // namespace Corvane
