#include "castle/wall/WallCommonSetting.h"

#include "engine/base/Log.h"

namespace Corvane {

const WallLevelCost& WallCommonSetting::GetLevelCost(int level) const
{
    if (level >= 1 && level < GetMaxLevel())
        return m_WallLevelData[static_cast<size_t>(level - 1)];
    eng::logError("Trying to get higher level then set in settings");
    return m_WallLevelData.at(0);
}

} // namespace Corvane
