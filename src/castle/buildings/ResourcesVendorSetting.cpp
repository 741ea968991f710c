#include "castle/buildings/ResourcesVendorSetting.h"

#include "engine/base/Maths.h"
#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

const CheckedClass<ResourcesVendorSetting> Checked([](const ResourcesVendorSetting& building) {
    return building.m_UpgradeData.empty() ? Mistakes{"has no m_UpgradeData: not even a first level"}
                                          : Mistakes();
});

} // namespace

InventoryItemCreateData ResourcesVendorSetting::GetAccelerationCost(eng::TimeSpan left) const
{
    const float minutes = static_cast<float>(left.totalMinutes());
    const float share = std::clamp(minutes, 0.f, m_AccelerationMaxMinutes) / m_AccelerationMaxMinutes;
    const float price = std::pow(share, m_AccelerationExponent) * static_cast<float>(m_AccelerationMaxCost);
    return {m_AccelerationCurrency, std::max(eng::nearestInt(price), m_AccelerationMinCost)};
}

} // namespace Corvane
