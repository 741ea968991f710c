#pragma once

#include "abilities/AbilityIds.h"

namespace Corvane {

class OpenField;

/// Takes whatever a card asks for, until the run could offer it. False when no choice would hold it then.
/// Whoever chooses cards for the run takes none meanwhile.
bool TakeCardsBefore(OpenField& field, const BonusAbilitySettingId& card);

} // namespace Corvane
