/*
 * Walks the layers in order and notes which values the kept overlays set. An overlay that touches
 * one of these values, or a part or a parent of it, is dropped whole and a message tells why. The
 * first comer wins, so the caller must pass the layers by precedence. The base makes no claims,
 * since overlays are there to cover it.
 */
#include "cloud/live/OverlayConflicts.h"

#include "engine/data/Format.h"

#include <map>
#include <optional>

namespace Corvane {

namespace {

struct Claim {
    std::string Path;
    const LayerId* By;
};
using Claims = std::multimap<std::string, Claim>; // by the object's id

/// Equal, or one is a part of the other.
bool Overlap(std::string_view a, std::string_view b)
{
    if (a.size() > b.size())
        std::swap(a, b);
    // The slash keeps neighbours apart: "Items/1" overlaps "Items/1/Price" but not "Items/10".
    return a.empty() || (b.starts_with(a) && (a.size() == b.size() || b[a.size()] == '/'));
}

std::string Describe(const std::string& path)
{
    return path.empty() ? "whole object" : path;
}

std::optional<std::string> FindConflict(
    const LayerId& layer, const DataNode& node, const std::vector<std::string>& paths, const Claims& claims)
{
    const auto [first, last] = claims.equal_range(node.FullId);
    for (const std::string& path : paths)
        for (auto claim = first; claim != last; ++claim)
            if (Overlap(path, claim->second.Path))
                return eng::format("Overlay {0}@{1} skipped: {2} '{3}' overlaps '{4}' set by {5}@{6}.",
                    layer.Key(), layer.Changelist, node.FullId, Describe(path), Describe(claim->second.Path),
                    claim->second.By->Key(), claim->second.By->Changelist);
    return {};
}

} // namespace

DataLayers WithoutConflicts(
    const DataLayers& layers, const PathsOfNode& pathsOf, std::vector<std::string>& skipped)
{
    DataLayers kept;
    Claims claims;
    for (const DataLayer& layer : layers) {
        // Claims of this layer wait here until it has passed: a skipped overlay must not block
        // later ones, and a layer can't conflict with itself.
        Claims own;
        std::optional<std::string> conflict;
        for (size_t i = 0; i < layer.Nodes.size() && !layer.Id.IsBase() && !conflict; ++i) {
            const DataNode& node = layer.Nodes[i];
            const std::vector<std::string> paths = pathsOf(node);
            conflict = FindConflict(layer.Id, node, paths, claims);
            for (const std::string& path : paths)
                own.emplace(node.FullId, Claim{path, &layer.Id});
        }
        if (conflict) {
            skipped.push_back(*conflict);
            continue;
        }
        kept.push_back(layer);
        claims.merge(own);
    }
    return kept;
}

} // namespace Corvane
