#include "battle/agents/enemies/BaseEnemySetting.h"

#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

const NeededMembers<BaseEnemySetting> Needed{"Template", "EnemyName"};

} // namespace

} // namespace Corvane
