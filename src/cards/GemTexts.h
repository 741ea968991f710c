#pragma once

#include <string>
#include <vector>

namespace Corvane {

class CharacterInventoryService;
class GemInventoryItem;
class GemSetting;
class IContext;

std::string GetGearName(IContext& context, const GemInventoryItem& gem); // of the piece that it fits
std::string GetGemName(IContext& context, const GemInventoryItem& gem);

/// What all gems of one kind do together.
struct GemCumulativeDescription {
    const GemSetting* Kind = nullptr;
    std::string Text;
};
std::vector<GemCumulativeDescription> DescribeEquippedGems(const CharacterInventoryService& gear);

} // namespace Corvane
