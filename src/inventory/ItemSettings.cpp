/*
 * Names ItemName to the settings checks, as own and as needed.
 */
#include "inventory/ItemSettings.h"

#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

const OwnMembers<ItemSettings> Own{"ItemName"};
const NeededMembers<ItemSettings> Needed{"ItemName"};

} // namespace

} // namespace Corvane
