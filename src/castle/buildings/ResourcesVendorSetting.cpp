#include "castle/buildings/ResourcesVendorSetting.h"

#include "engine/base/Maths.h"

namespace Corvane {

InventoryItemCreateData ResourcesVendorSetting::GetAccelerationCost(eng::TimeSpan left) const
{
    const float minutes = static_cast<float>(left.totalMinutes());
    const float share = std::clamp(minutes, 0.f, m_AccelerationMaxMinutes) / m_AccelerationMaxMinutes;
    const float price = std::pow(share, m_AccelerationExponent) * static_cast<float>(m_AccelerationMaxCost);
    return {m_AccelerationCurrency, std::max(eng::nearestInt(price), m_AccelerationMinCost)};
}

} // namespace Corvane
