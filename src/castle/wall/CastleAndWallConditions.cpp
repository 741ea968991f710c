#include "castle/wall/CastleSkinOffers.h"
#include "castle/wall/CastleSkinService.h"
#include "castle/wall/WallSkinService.h"
#include "framework/Condition.h"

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

/// The player can raise the wall, or hasn't seen a new look of it.
class ConditionWallNews final : public Condition {
    DESCRIBED(ConditionWallNews, Condition)
    bool Holds(const IContext& context) const override
    {
        const auto& wall = context.Service<WallSkinService>();
        return wall.CanUpgradeWall()
            || std::ranges::any_of(
                wall.GetWallSkins(), [&wall](const WallSkinSettingsId& skin) { return wall.IsNew(skin); });
    }
};

} // namespace Corvane
