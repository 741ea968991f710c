/*
 * Asks the providers in the order in which Use got them and takes the first answer. Use replaces
 * the whole list and keeps bare pointers, so the providers must live as long as flags are asked
 * for.
 */
#include "core/FeatureFlag.h"

namespace Corvane {

namespace {

std::vector<const IFeatureFlagProvider*> s_Providers;

} // namespace

std::optional<bool> DefaultFeatureFlags::TryGet(std::string_view flag) const
{
    // Flags() is called again for the comparison with end(), so an override must return the same
    // map each time.
    const auto found = Flags().find(flag);
    return found != Flags().end() && found->second;
}

const std::map<std::string, bool, std::less<>>& DefaultFeatureFlags::Flags() const
{
    static const std::map<std::string, bool, std::less<>> none;
    return none;
}

void FeatureFlag::Use(std::vector<const IFeatureFlagProvider*> providers)
{
    s_Providers = std::move(providers);
}

bool FeatureFlag::IsOn(std::string_view flag)
{
    bool isOn = false;
    return Decide(flag, isOn) && isOn;
}

const IFeatureFlagProvider* FeatureFlag::Decide(std::string_view flag, bool& isOn)
{
    isOn = false;
    for (const IFeatureFlagProvider* provider : s_Providers) {
        if (const auto answer = provider->TryGet(flag)) {
            isOn = *answer;
            return provider;
        }
    }
    return nullptr;
}

} // namespace Corvane
