#pragma once

#include "core/IFeatureFlagProvider.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Corvane {

/// Decides every flag: those it doesn't know are off. It ends any chain it stands in.
class DefaultFeatureFlags : public IFeatureFlagProvider {
public:
    std::optional<bool> TryGet(std::string_view flag) const override;

protected:
    virtual const std::map<std::string, bool, std::less<>>& Flags() const;
};

/// Whether a feature is on: the first provider with an opinion decides, and without one it is off.
class FeatureFlag {
public:
    static void Use(std::vector<const IFeatureFlagProvider*> providers);
    static bool IsOn(std::string_view flag);
    static const IFeatureFlagProvider* Decide(std::string_view flag, bool& isOn);
};

/// Which of the makers' installations this build belongs to.
struct Environment {
    static constexpr std::string_view AssetSuffix = "Prod"; // of the settings files that are only for it
};

} // namespace Corvane
