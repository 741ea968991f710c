#include "ads/offerwall/OfferWall.h"

#include "ads/AdvertisementSettings.h"
#include "ads/AdvertisementUserData.h"
#include "ads/offerwall/OfferWallSettings.h"
#include "core/During.h"
#include "core/ICrashService.h"
#include "engine/base/Caught.h"
#include "engine/tasks/Join.h"
#include "engine/tasks/Time.h"
#include "platform/IPrivacyService.h"
#include "userdata/ICloud.h"
#include "userdata/IUser.h"

namespace Corvane {

namespace {

// Real seconds that the provider gets.
constexpr double AnswerPatience = 60;
constexpr double LongestVisit = 300; // nobody can play meanwhile
constexpr double RequestRest = 60; // between two questions for the same offers

} // namespace

bool OfferWall::IsAllowed() const
{
    return Settings<AdvertisementCommonSetting>().m_OfferWallEnabled
        && Service<IPrivacyService>().Allows().CanRequestOfferWall();
}

void OfferWall::Reconnect()
{
    m_Places.clear();
    for (const OfferWallActionSetting* offers : Context().Settings().GetAll<OfferWallActionSetting>())
        m_Places.push_back({offers});
    m_IsConnected = false;
    m_NextTry = 0;
    Connect();
}

void OfferWall::Connect()
{
    if (!IsAllowed() || m_IsConnected || m_IsConnecting || eng::sinceStart() < m_NextTry)
        return;
    m_NextTry = eng::sinceStart() + AnswerPatience;
    eng::detach(RunConnect(), [](const std::exception_ptr& failure) { // it tries again after a rest
        const auto kind = eng::kindOf(failure);
        if (kind == eng::ErrorKind::TimeOut || kind == eng::ErrorKind::Network)
            eng::logWarning("connecting the offer wall: " + eng::describe(failure));
        else
            eng::reportFailure(FailureOf("connecting the offer wall", failure));
    });
}

eng::Task<> OfferWall::RunConnect()
{
    const eng::CancelToken life = eng::life(lifeMark());
    const eng::Subscription connecting = During(m_IsConnecting, *this);
    const bool isConnected
        = co_await eng::within(AnswerPatience, Provider().Connect(Service<IUserIds>().GetAnalyticsUserId()));
    life.throwIfCancelled();
    if (!isConnected)
        throw eng::Error(eng::ErrorKind::Network, "it refuses");
    if (!IsAllowed())
        co_return;
    m_IsConnected = true;
    RefreshUserTags();
    CheckRewards();
}

void OfferWall::Update()
{
    Connect();
    if (!m_IsConnected || !IsAllowed())
        return;
    for (Place& place : m_Places) {
        if (eng::sinceStart() < place.NextRequest || Provider().IsReady(place.Offers->PlacementId))
            continue;
        place.NextRequest = eng::sinceStart() + RequestRest;
        Provider().Prepare(place.Offers->PlacementId);
    }
}

bool OfferWall::IsReady(const std::string& placement) const
{
    return m_IsConnected && IsAllowed() && Provider().IsReady(placement);
}

eng::Task<bool> OfferWall::Show(std::string placement)
{
    const eng::CancelToken life = eng::life(lifeMark());
    bool hasDone = false;
    try {
        hasDone = co_await eng::within(LongestVisit, Provider().Show(placement));
    } catch (...) {
        if (eng::isCancelled(std::current_exception()) || life.isCancelled())
            throw;
        Service<ICrashService>().LogException(std::current_exception(), "showing the offers of " + placement);
    }
    life.throwIfCancelled();
    for (Place& place : m_Places)
        if (place.Offers->PlacementId == placement)
            place.NextRequest = 0; // its offers are gone: the player may want others at once
    CheckRewards();
    co_return hasDone;
}

void OfferWall::RefreshUserTags()
{
    if (!m_IsConnected || !IsAllowed())
        return;
    std::vector<std::string> tags;
    for (const auto& tag : Settings<OfferWallTagSettingCollection>().GetAllSettingIds())
        if (tag->Condition && IsTrue(tag->Condition.get(), Context()))
            tags.push_back(tag->Tag);
    Provider().SetUserTags(tags);
}

// --- what players have earned

void OfferWall::CheckRewards()
{
    const bool givesWay = Service<IUserCloudSync>().IsUploadBlocked(); // the next start plays another castle
    if (m_IsConnected && IsAllowed() && !m_IsCheckingRewards && !givesWay)
        eng::detach(TakeRewards());
}

/// The amount is written down before it's spent there: if the answer never comes, the next balance tells
/// whether it was taken.
eng::Task<> OfferWall::TakeRewards()
{
    const eng::CancelToken life = eng::life(lifeMark());
    const eng::Subscription checking = During(m_IsCheckingRewards, *this);
    auto& data = UserData<AdvertisementUserData>();
    const int balance = co_await eng::within(AnswerPatience, Provider().GetBalance());
    life.throwIfCancelled();
    if (data.GetOfferWallRequested() > 0) {
        data.SettleOfferWallRequest(balance < data.GetOfferWallRequested());
        data.Save();
    }
    if (balance < 1)
        co_return;
    data.RequestOfferWallReward(balance);
    data.Save();
    const bool isSaved = co_await Service<IUserSave>().Saved();
    life.throwIfCancelled();
    if (!isSaved)
        co_return; // the next look settles it
    const bool isSpent = co_await eng::within(AnswerPatience, Provider().Spend(balance));
    life.throwIfCancelled();
    data.SettleOfferWallRequest(isSpent);
    data.Save();
}

} // namespace Corvane
