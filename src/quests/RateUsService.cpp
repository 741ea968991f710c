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

void RateUsService::Initialize(IContext& context)
{
    m_SceneryService = context.Services().Require<ISceneryService>();
    m_PlatformUtilities = context.Services().Require<IPlatformUtilities>();
}

void RateUsService::OnStart(IContext& context)
{
    m_RateUsSetting = context.Settings().Require<RateUsSetting>();
    m_CommonData = context.UserData().Require<CommonData>();
}

bool RateUsService::RateUsDone() const
{
    return m_CommonData->GetRateUsCount() > 1;
}

eng::Task<> RateUsService::ShowRateUs()
{
    if (!m_PlatformUtilities->CanAskForReview())
        co_return;
    SceneryData answers;
    answers.Add(std::shared_ptr<IRateUs>(std::shared_ptr<void>(), this)); // the service outlives the screen
    co_await m_SceneryService->Show(m_RateUsSetting->RateUsScenerySettingId, std::move(answers))
        .WaitForHide();
}

void RateUsService::OpenNativeReview()
{
    m_PlatformUtilities->AskForReviewNow();
    Answer(true);
}

void RateUsService::NotLikeGame()
{
    Answer(false);
}

void RateUsService::Answer(bool like)
{
    m_CommonData->RateUsCalled(like);
    m_CommonData->Save();
}

} // namespace Corvane
