#include "castle/wall/CastleCommonSetting.h"

namespace Corvane {

const CastleLevelCost& CastleCommonSetting::GetLevel(int level) const
{
    if (m_CastleLevelData.empty())
        throw eng::Error(eng::ErrorKind::InvalidState, GetPath() + " has no m_CastleLevelData");
    return m_CastleLevelData[static_cast<size_t>(std::clamp(level, 1, GetMaxLevel()) - 1)];
}

} // namespace Corvane
