#pragma once

#include <string>
#include <vector>

namespace Corvane {

class CharacterInventoryService;
class GemInventoryItem;
class IContext;

/// A gem is named after the gear that it fits, and its rarity.
std::string GetGemName(IContext& context, const GemInventoryItem& gem);

/// What all gems of the selected set do together, one line for each kind of gem.
std::vector<std::string> DescribeEquippedGems(const CharacterInventoryService& gear);

} // namespace Corvane
