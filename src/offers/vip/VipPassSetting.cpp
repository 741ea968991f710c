#include "offers/vip/VipPassSetting.h"

#include "framework/ITimeCondition.h"

namespace Corvane {

eng::DateTime VipPassSetting::GetEndTime(eng::DateTime utcNow, const IContext& context) const
{
    return dynamic_cast<const ITimeCondition&>(*ResetTimeCondition).GetWindow(utcNow, context).End;
}

std::vector<std::string> VipPassSetting::GetMistakes() const
{
    if (dynamic_cast<const ITimeCondition*>(ResetTimeCondition.get()))
        return {};
    return {"ends, but its ResetTimeCondition names no time"};
}

} // namespace Corvane
