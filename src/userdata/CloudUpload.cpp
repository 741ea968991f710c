#include "userdata/CloudUpload.h"

#include "cloud/connectivity/IConnectivity.h"
#include "core/ICrashService.h"
#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "engine/tasks/Wait.h"
#include "userdata/ICloud.h"

namespace Corvane {

namespace {

constexpr std::string_view BlockedByKey = "CloudUpload.BlockedBy";
constexpr std::string_view CastleKey = "CloudUpload.Castle"; // the one that was last seen there
constexpr std::string_view CloudKey = "CloudUpload.Cloud";

void Remember(const std::string& castle)
{
    if (eng::Preferences::current().text(CastleKey) == castle)
        return;
    eng::Preferences::current().set(CastleKey, castle);
    eng::Preferences::current().save();
}

} // namespace

void CloudUpload::Setup(const Services& services, Listeners listeners)
{
    m_Services = services;
    m_Listeners = std::move(listeners);
}

void CloudUpload::Reset()
{
    ++m_Load;
    m_Pending.reset();
    m_Running = false;
    m_MustLook = false;
    m_IsGone = false;
    m_IsNobody = false;
}

void CloudUpload::MeetCloud()
{
    const std::string cloud = m_Services.Database->GetAddress();
    auto& preferences = eng::Preferences::current();
    const std::string known = preferences.text(CloudKey);
    if (cloud.empty() || cloud == known)
        return;
    if (!known.empty()) {
        preferences.remove(CastleKey);
        preferences.remove(BlockedByKey);
    }
    preferences.set(CloudKey, cloud);
    preferences.save();
}

bool CloudUpload::IsBlocked() const
{
    return eng::Preferences::current().has(BlockedByKey);
}

int CloudUpload::BlockedBy() const
{
    return static_cast<int>(eng::Preferences::current().integer(BlockedByKey));
}

void CloudUpload::Unblock()
{
    eng::Preferences::current().remove(BlockedByKey);
    eng::Preferences::current().save();
}

void CloudUpload::Found(const std::string& there, const std::string& here)
{
    m_IsGone = there.empty() && IsInCloud(here);
    if (!there.empty())
        Remember(there);
}

bool CloudUpload::IsInCloud(const std::string& castle) const
{
    return !m_IsGone && !castle.empty() && eng::Preferences::current().text(CastleKey) == castle;
}

void CloudUpload::SendAgain()
{
    m_IsGone = m_IsNobody = false;
    Remember("");
}

void CloudUpload::NetIsBack()
{
    if (std::exchange(m_WasOffline, false))
        m_IsNobody = false;
}

void CloudUpload::Send(UserSaveRequest request)
{
    m_Pending = std::move(request);
    if (m_Running)
        return;
    m_Running = true;
    eng::detach(Run(m_Load), [this, load = m_Load](const std::exception_ptr& failure) {
        if (load == m_Load)
            m_Running = false;
        Report(failure, "BaseUser.UploadData()");
    });
}

void CloudUpload::Report(const std::exception_ptr& failure, std::string_view step) const
{
    try {
        std::rethrow_exception(failure);
    } catch (const eng::Error& error) {
        if (error.kind() == eng::ErrorKind::Network)
            return eng::logWarning(std::string(step) + ": " + error.what());
    } catch (...) { // reported below
    }
    m_Services.Crashes->LogException(failure, step);
}

eng::Task<bool> CloudUpload::SignInAgain(int load, UserSaveRequest request)
{
    const auto& [database, authentication, cloud, crashes, net] = m_Services;
    const auto isOffline = [&net] { return net && !net->IsOnline(); };
    const bool wasOffline = isOffline();
    co_await authentication->Authenticate(true);
    const bool isAuthenticated = authentication->IsAuthenticated();
    if (load == m_Load && isAuthenticated)
        co_await cloud->SignIn(authentication->GetAuthCode(), "", true);
    if (load != m_Load)
        co_return false;
    m_IsNobody = !isAuthenticated && !database->IsSigned(); // who refuses isn't asked again
    m_WasOffline = wasOffline || isOffline();
    if (!isOffline())
        NetIsBack(); // perhaps while the platform was asked
    if (!database->IsSigned())
        co_return false;
    co_return co_await LookAtCopy(load, std::move(request));
}

eng::Task<bool> CloudUpload::LookAtCopy(int load, UserSaveRequest request)
{
    const std::string copy = co_await m_Services.Database->LoadUserData();
    if (load != m_Load)
        co_return false;
    m_MustLook = false;
    if (copy.empty()) {
        Found("", request.Castle);
        co_return !m_IsGone;
    }
    const eng::Json theirs = eng::Json::parse(copy, "the cloud copy");
    const eng::Json ours = eng::Json::parse(request.Data, "the saved game");
    const int64_t cloudVersion = theirs["m_Ver"].asInteger();
    if (cloudVersion <= request.Version && theirs["ANUID"] == ours["ANUID"]) {
        m_MustLook = true; // a full disk may not take it: then it must stay where it is
        m_Listeners.Replacing(copy);
        m_MustLook = false;
        co_return true;
    }
    eng::Preferences::current().set(BlockedByKey, cloudVersion);
    eng::Preferences::current().save();
    m_Services.Crashes->LogException(FailureOf("UploadData: CloudVersion " + std::to_string(cloudVersion)
        + " is bigger than local version " + std::to_string(request.Version) + ", or of another castle"));
    co_return false;
}

eng::Task<> CloudUpload::Run(int load)
{
    while (m_Pending) {
        const UserSaveRequest request = *std::exchange(m_Pending, std::nullopt);
        co_await eng::nextFrame();
        if (load != m_Load)
            co_return; // the new load has begun anew
        if (IsBlocked() || m_IsGone || m_IsNobody)
            break;
        const bool isSignedIn
            = m_Services.Authentication->IsAuthenticated() && m_Services.Database->IsSigned();
        if (!isSignedIn && !co_await SignInAgain(load, request))
            break;
        if (m_MustLook && !co_await LookAtCopy(load, request))
            break;
        CloudSave result = co_await m_Services.Database->SaveUserData(request.Data);
        if (load == m_Load && result == CloudSave::ChangedMeanwhile && co_await LookAtCopy(load, request))
            result = co_await m_Services.Database->SaveUserData(request.Data);
        if (load != m_Load)
            co_return;
        if (result != CloudSave::Done)
            break;
        Remember(request.Castle);
        m_Listeners.Uploaded(request.SaveRevision);
    }
    if (load == m_Load)
        m_Running = false;
}

} // namespace Corvane
