#include "castle/wall/CastleSkinService.h"
#include "castle/wall/WallSkinService.h"
#include "framework/Condition.h"
#include "ui/badges/INewNotificationService.h"

namespace Corvane {

/// There is a look of the castle that the player hasn't seen.
class ConditionNewCastleSkin final : public Condition {
    DESCRIBED(ConditionNewCastleSkin, Condition)
    bool Holds(const IContext& context) const override
    {
        return context.Service<CastleSkinService>().HasNotification();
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
        auto& wall = context.Service<WallSkinService>();
        const auto& badges = context.Service<INewNotificationService>();
        return wall.CanUpgradeWall()
            || std::ranges::any_of(wall.GetWallSkins(), [&badges](const WallSkinSettingsId& skin) {
                   return badges.HasNotification(skin->m_NewNotificationSettingID);
               });
    }
};

} // namespace Corvane
