#pragma once

#include "designer/CardTrial.h"

#include <string>

namespace Corvane {

/// A line for each card: how much it changes what its text promises, how sure that is, and how often it was
/// the best of its offers. Those that keep too little of their promise come first.
std::string DescribeCards(const std::vector<CardTrial>& trials, const std::vector<OfferTrial>& offers);

} // namespace Corvane
