/*
 * Turns the player's experiment assignments into the overlay changelists to load. ReadAssignments
 * takes them from the remote configuration; ResolveOverlays looks them up in the registry, drops
 * what doesn't apply and sorts the rest. One bad assignment costs that experiment alone.
 */
#include "cloud/live/OverlayResolver.h"

#include "cloud/config/IRemoteConfigService.h"
#include "engine/base/Log.h"
#include "engine/data/Text.h"

#include <algorithm>

namespace Corvane {

namespace {

constexpr std::string_view ParameterPrefix = "vd_exp_", EnabledKey = "vd_exp_enabled";

void Tell(const std::string& key, const std::string& what)
{
    eng::logInfo("[VD] '" + key + "' " + what);
}

} // namespace

std::vector<Assignment> ReadAssignments(const IRemoteConfigService& config)
{
    std::vector<Assignment> assignments;
    // A switch that is absent counts as on, so experiments run until somebody turns them off.
    if (!config.TryGetBool(EnabledKey).value_or(true)) {
        eng::logInfo("[VD] vd_exp_enabled is false, no experiment assignments.");
        return assignments;
    }
    for (const std::string& key : config.KeysWithPrefix(ParameterPrefix)) {
        const std::string value(eng::trimmed(config.TryGetString(key).value_or("")));
        // The switch has the same prefix as the experiments and would otherwise pass for one named
        // "enabled". A blank value means no part in the experiment.
        if (key != EnabledKey && !value.empty())
            assignments.emplace_back(key.substr(ParameterPrefix.size()), value);
    }
    if (assignments.empty())
        eng::logInfo("[VD] No experiment assignments.");
    return assignments;
}

std::vector<LayerId> ResolveOverlays(const std::vector<Assignment>& assignments,
    const std::vector<ExperimentInfo>& experiments, std::string_view appVersion, const WarnMakers& warn)
{
    std::vector<std::pair<const ExperimentInfo*, LayerId>> picks;
    // The order of the checks decides which reason is logged. Control stays in the list with
    // changelist 0, so that it can be reported though it changes nothing; other variants need a
    // number above 0.
    for (const auto& [key, variant] : assignments) {
        const auto info = std::ranges::find(experiments, key, &ExperimentInfo::Key);
        if (info == experiments.end())
            warn("'" + key + "' is assigned but not in the registry, skipped.");
        else if (info->Disabled)
            Tell(key, "is disabled in the registry, skipped.");
        else if (!IsAppVersionInRange(appVersion, info->MinAppVersion, info->MaxAppVersion))
            Tell(key, "does not target app version " + std::string(appVersion) + ", skipped.");
        else if (variant == LayerId::Control)
            picks.emplace_back(&*info, LayerId{key, variant, 0});
        else if (const int changelist = info->ChangelistOf(variant); changelist > 0)
            picks.emplace_back(&*info, LayerId{key, variant, changelist});
        else
            warn("'" + key + "' variant '" + variant + "' has no overlay changelist, skipped.");
    }
    // Equal priorities fall back to the key, so the result doesn't hang on the order of the
    // assignments: with priorities 5, 1 and 5, "winter", "autumn" and "summer" come out as
    // "summer", "winter", "autumn".
    std::ranges::sort(picks, [](const auto& a, const auto& b) {
        return a.first->Priority != b.first->Priority ? a.first->Priority > b.first->Priority
                                                      : a.first->Key < b.first->Key;
    });
    std::vector<LayerId> overlays;
    for (const auto& [info, overlay] : picks)
        overlays.push_back(overlay);
    return overlays;
}

} // namespace Corvane
