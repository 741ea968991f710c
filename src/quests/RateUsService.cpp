#include "quests/RateUsService.h"

#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "platform/IPlatformUtilities.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/CommonData.h"

namespace Corvane {

namespace {

const RegisterService<RateUsService> Registered;

} // namespace

bool RateUsService::RateUsDone() const
{
    return UserData<CommonData>().GetRateUsCount() > 1;
}

eng::Task<> RateUsService::ShowRateUs()
{
    if (!Service<IPlatformUtilities>().CanAskForReview())
        co_return;
    SceneryData answers;
    answers.Add(std::shared_ptr<IRateUs>(std::shared_ptr<void>(), this)); // the service outlives the screen
    co_await Service<ISceneryService>()
        .Show(Settings<RateUsSetting>().RateUsScenerySettingId, std::move(answers))
        .WaitForHide();
}

void RateUsService::OpenNativeReview()
{
    Service<IPlatformUtilities>().AskForReviewNow();
    Answer(true);
}

void RateUsService::NotLikeGame()
{
    Answer(false);
}

void RateUsService::Answer(bool like)
{
    UserData<CommonData>().RateUsCalled(like);
    UserData<CommonData>().Save();
}

} // namespace Corvane
