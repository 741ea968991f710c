/*
 * Turns one configured age into an age range, cut at the nearest of the gates that the caller asks
 * about.
 */
#include "ads/age/AgeAssurance.h"
#include "ads/age/AgeAssuranceSettings.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"

namespace Corvane {
namespace {

/// Stands in for the platform: a desktop knows nobody's age, unless its local services tell one.
class SimulatedAgeBridge final : public IAgeBridge, public UsesContext {
    eng::Task<AgeAssuranceResult> RequestAgeRange(std::vector<int> ageGates) override
    {
        const int age = Settings<AgeAssuranceSettings>().m_SimulatedAge;
        if (age < 0)
            return eng::finished(
                AgeAssuranceResult{AgeAssuranceStatus::Unavailable, {}, "this platform knows no ages"});
        AgeRange range;
        // The gates may come in any order, since the highest one reached and the lowest one missed
        // win. At age 15, the gates 13, 16 and 18 give Min 13 and Max 15. Without a gate on one
        // side, that bound stays empty.
        for (const int gate : ageGates) {
            if (gate <= age)
                range.Min = std::max(gate, range.Min.value_or(0));
            else
                range.Max = std::min(gate - 1, range.Max.value_or(gate));
        }
        return eng::finished(AgeAssuranceResult{AgeAssuranceStatus::Success, range});
    }
};

const RegisterService<SimulatedAgeBridge> Registered("AgeBridge");

} // namespace
} // namespace Corvane
