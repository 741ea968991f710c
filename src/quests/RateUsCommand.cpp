#include "framework/IContext.h"
#include "framework/commands/CommandSetting.h"
#include "platform/IPlatformUtilities.h"
#include "quests/RateUsService.h"

namespace Corvane {

class ConditionRateUsDone final : public Condition {
    DESCRIBED(ConditionRateUsDone, Condition)
    FIELD(bool, m_Valid) = true; // false: the player may still be asked

    bool Holds(const IContext& context) const override
    {
        return context.Service<RateUsService>().RateUsDone() == m_Valid;
    }
};

namespace {

class RateUsCommand final : public Command {
public:
    using Command::Command;

private:
    bool IsNeeded() const override { return Service<IPlatformUtilities>().CanAskForReview(); }
    eng::Task<> OnExecuteAsync() override { return Service<RateUsService>().ShowRateUs(); }
};

class RateUsCmdSetting final : public CommandSettingOf<RateUsCommand> {
    DESCRIBED(RateUsCmdSetting, CommandSetting)
};

} // namespace
} // namespace Corvane
