#include "cloud/account/CloudCopy.h"

#include "cloud/account/ICloudAccount.h"
#include "engine/data/Json.h"
#include "engine/objects/Callback.h"
#include "engine/tasks/Wait.h"
#include "framework/RegisterService.h"

namespace Corvane {

namespace {

const RegisterService<CloudCopy> Registered;

std::string PathOf(const std::string& userId)
{
    return "users/" + userId;
}

/// What tells one save from another; the server may have changed the order of all else.
std::string StampOf(const std::string& json)
{
    const eng::Json document = eng::Json::parse(json, "the cloud copy");
    if (!document.isObject())
        return "";
    const eng::Json& time = document["LAT"]; // the server may round its last digits off
    return document["m_Ver"].toText() + " " + (time.isNumber() ? eng::Json(time.asFloat()) : time).toText()
        + " " + document["ANUID"].toText();
}

} // namespace

ICloudAccount& CloudCopy::Account() const
{
    return Service<ICloudAccount>();
}

eng::Task<CloudSave> CloudCopy::SaveUserData(std::string json)
{
    ++m_Saves;
    const eng::Subscription atEnd([this] { --m_Saves; });
    ICloudAccount& account = Account();
    if (account.IsReadOnly() || !account.MayUpload())
        co_return CloudSave::Refused;
    if (!account.IsSigned() && co_await account.SignInAgain() != CloudSignIn::Done)
        co_return CloudSave::Refused;
    const std::string path = PathOf(account.GetUserId());
    const FirebaseRestClient database = co_await account.OpenDatabase();
    const CloudValue there = co_await database.GetStringWithETagAsync(path);
    if (!CanSave())
        co_return CloudSave::Refused;
    if (StampOf(there.Json) != m_Stamp)
        co_return CloudSave::ChangedMeanwhile;
    std::string stamp = StampOf(json);
    if (co_await database.PutStringIfMatchAsync(path, std::move(json), there.ETag))
        co_return CloudSave::ChangedMeanwhile;
    m_Stamp = std::move(stamp);
    co_return CloudSave::Done;
}

eng::Task<std::string> CloudCopy::LoadUserData()
{
    if (!IsSigned())
        co_return "";
    const FirebaseRestClient database = co_await Account().OpenDatabase();
    const std::string json = co_await database.GetStringAsync(PathOf(GetUserId()));
    m_Stamp = StampOf(json);
    co_return json == "null" ? "" : json;
}

eng::Task<> CloudCopy::Delete()
{
    co_await eng::until([this] { return m_Saves == 0; }); // one that came later would bring all back
    const FirebaseRestClient database = co_await Account().OpenDatabase();
    co_await database.DeleteAsync(PathOf(GetUserId()));
}

std::string CloudCopy::GetUserId() const
{
    if (!HasContext()) // reports of failures ask before the first services have started
        return std::string(ICloudAccount::NoUserId);
    return Account().GetUserId();
}

bool CloudCopy::IsSigned() const
{
    return Account().IsSigned();
}

std::string CloudCopy::GetAddress() const
{
    return Account().GetCloudAddress();
}

bool CloudCopy::CanUpload() const
{
    return !Account().IsReadOnly() && Account().MayUpload();
}

void CloudCopy::SetupUser(bool basicUploadCondition, bool isPayer)
{
    if (basicUploadCondition || isPayer)
        Account().AllowUpload();
}

bool CloudCopy::CanSave() const
{
    return m_CanSave && !Account().IsReadOnly() && !Service<IAuthenticateService>().IsSomebodyElse();
}

} // namespace Corvane
