#include "castle/wall/CastleCommonSetting.h"

#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

const CheckedClass<CastleCommonSetting> Checked([](const CastleCommonSetting& castle) {
    return castle.m_CastleLevelData.empty() ? Mistakes{"has no m_CastleLevelData: not even a first level"}
                                            : Mistakes();
});

} // namespace

const CastleLevelCost& CastleCommonSetting::GetLevel(int level) const
{
    if (m_CastleLevelData.empty())
        throw eng::Error(eng::ErrorKind::InvalidState, GetPath() + " has no m_CastleLevelData");
    return m_CastleLevelData[static_cast<size_t>(std::clamp(level, 1, GetMaxLevel()) - 1)];
}

} // namespace Corvane
