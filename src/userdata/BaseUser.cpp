#include "userdata/BaseUser.h"

#include "core/ICrashService.h"
#include "engine/tasks/Cancel.h"
#include "engine/tasks/Wait.h"
#include "userdata/ICloud.h"
#include "userdata/Migrations.h"

namespace Corvane {

namespace {

constexpr double UploadPause = 120; // real seconds between unforced uploads

struct Facts {
    int64_t Version = 0, Time = 0;
    std::string UserId, PlayerId; // the account, and the player whom all copies of one castle share
};

/// None for a text that isn't even a document.
std::optional<Facts> FactsOf(const std::string& text)
{
    try {
        const eng::Json json = eng::Json::parse(text, "the saved game");
        return Facts{
            json["m_Ver"].asInteger(), json["LAT"].asInteger(), json["UID"].asText(), json["ANUID"].asText()};
    } catch (const eng::Error&) {
        return {};
    }
}

/// What there is to load from: either may be empty.
struct Copies {
    /// `userId` is empty while nobody is signed in.
    Copies(const std::string& cloud, const std::string& local, const std::string& userId)
        : Cloud(cloud)
        , Local(local)
        , m_CloudFacts(FactsOf(cloud))
        , m_LocalFacts(FactsOf(local))
        , m_IsOwnAccount(m_LocalFacts && (m_LocalFacts->UserId.empty() || m_LocalFacts->UserId == userId))
        // The local save of another account has no business in this one. Nor does a castle that was begun
        // here while the cloud couldn't be reached, however often it was saved: the old one would be lost.
        , m_IsLocalOurs(cloud.empty()
                  ? userId.empty() || !m_LocalFacts || m_IsOwnAccount
                  : m_IsOwnAccount && (!m_CloudFacts || m_CloudFacts->PlayerId == m_LocalFacts->PlayerId))
    {
    }

    bool IsLocalNewer() const
    {
        return m_IsLocalOurs && m_LocalFacts
            && (!m_CloudFacts || m_LocalFacts->Version > m_CloudFacts->Version);
    }
    /// Whether the cloud copy holds all that the local save does.
    bool IsLocalOutdated() const { return m_IsLocalOurs && m_LocalFacts && !IsLocalNewer(); }

    /// Whether both are of this account, and one holds something that the other doesn't.
    bool AreDifferent() const
    {
        return m_IsOwnAccount && m_CloudFacts
            && std::pair(m_LocalFacts->Version, m_LocalFacts->Time)
            != std::pair(m_CloudFacts->Version, m_CloudFacts->Time);
    }

    /// What may be loaded, the best first. Several texts are read one over the other.
    std::vector<std::vector<std::string>> Candidates() const
    {
        if (Cloud.empty() && !m_IsLocalOurs)
            return {};
        if (Cloud.empty() || Local.empty())
            return Cloud.empty() && Local.empty() ? std::vector<std::vector<std::string>>{}
                                                  : std::vector<std::vector<std::string>>{{Cloud + Local}};
        if (!m_IsLocalOurs)
            return {{Cloud}};
        if (IsLocalNewer())
            return {{Cloud, Local}, {Local}, {Cloud}};
        return {{Cloud}, {Local}};
    }

    const std::string &Cloud, &Local;

private:
    std::optional<Facts> m_CloudFacts, m_LocalFacts;
    bool m_IsOwnAccount;
    bool m_IsLocalOurs;
};

} // namespace

BaseUser::BaseUser()
    : m_Document(std::make_unique<UserDocument>())
{
}

void BaseUser::Initialize(IContext& context)
{
    m_Context = &context;
    DependencyLocator& services = context.Services();
    m_Database = services.Require<IUserDatabaseProvider>();
    m_CrashService = services.Require<ICrashService>();
    m_SerializationCallbacks = services.GetAll<IUserSerialization>();
    m_CloudUpload.Setup({m_Database, services.Require<IAuthenticateService>(),
                            services.Require<IFirebaseService>(), m_CrashService},
        {[this](int saveRevision) {
             m_ConfirmedSaveRevision = saveRevision;
             SaveUploaded.tell();
         },
            [this](const std::string& copy) {
                m_ReplacedSaves.push_back(copy);
                SaveReplaced.tell();
            }});
}

void BaseUser::DeInitialize()
{
    m_CloudUpload.Reset();
}

void BaseUser::Report(const std::exception_ptr& failure, std::string_view step) const
{
    m_CrashService->LogException(failure, ExceptionBehaviour::ThrowExceptionInEditorOthersJustSendLog, step);
}

BaseUser::Outcome BaseUser::TryLoad(const Texts& texts)
{
    auto document = std::make_unique<UserDocument>();
    try {
        for (const std::string& text : texts)
            document->Read(text);
        document->Load(this);
        Use(std::move(document));
        InitializeData(*m_Context); // what reads well may still make no player
    } catch (const eng::Error& error) {
        Report(std::current_exception(), "BaseUser.Load");
        return error.kind() == eng::ErrorKind::InvalidState ? Outcome::OfNewerBuild : Outcome::Damaged;
    } catch (...) {
        Report(std::current_exception(), "BaseUser.Load");
        return Outcome::Damaged;
    }
    return Outcome::Loaded;
}

void BaseUser::Use(std::unique_ptr<UserDocument> document)
{
    m_Data.UnregisterAll();
    m_Document = std::move(document);
    for (Locatable* module : m_Document->GetLocator().GetAllBase())
        m_Data.Register(*module);
}

void BaseUser::LoadBest(const std::string& cloudCopy, const std::string& local)
{
    const Copies copies(cloudCopy, local, m_Database->IsSigned() ? m_Database->GetUserId() : "");
    m_IsOfNewerBuild = false;
    bool isLoaded = false, isLocalUsed = false;
    for (const Texts& texts : copies.Candidates()) {
        const Outcome outcome = TryLoad(texts);
        m_IsOfNewerBuild |= outcome == Outcome::OfNewerBuild;
        isLoaded = outcome == Outcome::Loaded;
        isLocalUsed = isLoaded && texts.back() == local;
        if (isLoaded)
            break;
    }
    if (!isLoaded) {
        auto document = std::make_unique<UserDocument>();
        document->Load(this);
        Use(std::move(document));
        InitializeData(*m_Context);
    }
    // What a newer build has saved stays as it is, and the player of this one lasts until the game closes.
    if (!m_IsOfNewerBuild && m_LocalSave.Exists() && !isLocalUsed && !(isLoaded && copies.IsLocalOutdated()))
        m_LocalSave.SetAside("it is damaged, or belongs to another account or castle");
    if (!isLoaded)
        AddFirstUserData();
    m_ReplacedSaves.clear();
    if (isLoaded && copies.AreDifferent())
        m_ReplacedSaves.push_back(isLocalUsed ? cloudCopy : local);
    m_MaySave = !m_IsOfNewerBuild;
}

eng::Task<> BaseUser::Load(bool useLocalSave)
{
    m_CloudUpload.Reset();
    m_LoadRevision = ++m_SaveRevision;
    m_ConfirmedSaveRevision = -1;
    m_MaySave = false;

    std::string cloudCopy;
    bool isCloudKnown = false;
    try {
        cloudCopy = co_await m_Database->LoadUserData();
        isCloudKnown = m_Database->IsSigned();
    } catch (...) {
        Report(std::current_exception(), "BaseUser.Load");
        m_CloudUpload.LookFirst(); // there may be a copy, and it may be the better one
    }
    try {
        LoadBest(cloudCopy, useLocalSave ? m_LocalSave.Read().value_or("") : "");
        if (isCloudKnown && m_MaySave)
            m_CloudUpload.Unblock();
    } catch (...) {
        Report(std::current_exception(), "BaseUser.Load");
    }
}

void BaseUser::Migrate(IContext& gameContext)
{
    MigrateDocument(*m_Document, gameContext, *m_CrashService);
    MigrateData(gameContext);
}

bool BaseUser::IsSaveUploaded(int saveRevision) const
{
    return saveRevision >= m_LoadRevision && m_ConfirmedSaveRevision >= saveRevision && m_Database->IsSigned()
        && m_Database->CanSave();
}

void BaseUser::Save()
{
    m_SaveIsWanted = true;
    if (!m_WaitsForEndOfFrame)
        eng::detach(SaveAtEndOfFrame());
}

eng::Task<> BaseUser::SaveAtEndOfFrame()
{
    m_WaitsForEndOfFrame = true;
    co_await eng::next(eng::FramePoint::End, eng::life(lifeMark()));
    m_WaitsForEndOfFrame = false;
    if (m_SaveIsWanted && !m_GameplayIsRunning)
        Write(Reason::Wanted);
}

void BaseUser::SaveNow()
{
    Write(Reason::Forced);
}

eng::Task<bool> BaseUser::Saved()
{
    co_await eng::until([this] { return !m_SaveIsWanted; }, eng::life(lifeMark()));
    const eng::Task<> write = m_LastWrite;
    co_await write;
    co_return !HasSaveFailed() && m_MaySave && m_Database->CanSave();
}

void BaseUser::ChangeGameplayState(bool gameplayRunning)
{
    m_GameplayIsRunning = gameplayRunning;
    if (m_SaveIsWanted)
        Save();
}

void BaseUser::OnAppGamePause(bool isPaused)
{
    if (isPaused)
        SaveNow();
}

void BaseUser::Write(Reason reason)
{
    m_SaveIsWanted = false;
    if (!m_MaySave || !m_Database->CanSave())
        return;
    try {
        WriteChanges(reason);
        m_IsPacked = true;
    } catch (...) {
        m_IsPacked = false;
        Report(std::current_exception(), "BaseUser.Save");
    }
}

eng::Task<> BaseUser::WriteToDisk(std::string json)
{
    const eng::CancelToken life = eng::life(lifeMark());
    std::exception_ptr failure;
    try {
        co_await m_LocalSave.Write(std::move(json));
    } catch (...) {
        failure = std::current_exception();
    }
    life.throwIfCancelled();
    m_IsOnDisk = !failure;
    if (failure)
        Report(failure, "BaseUser.Save");
}

void BaseUser::CheckOwner()
{
    if (m_OwnerChecked || !m_Database->IsSigned())
        return;
    m_OwnerChecked = true;
    const std::string userId = m_Database->GetUserId();
    if (const DataModule* foreign = m_Document->CheckOwner(userId))
        m_CrashService->LogException(FailureOf("AIdChF!!! " + userId + ", " + foreign->GetModule()),
            ExceptionBehaviour::NoThrowExceptionJustSendLog);
}

void BaseUser::WriteChanges(Reason reason)
{
    const bool forced = reason == Reason::Forced;
    for (size_t i = m_SerializationCallbacks.size(); i-- > 0;)
        m_SerializationCallbacks[i]->OnBeforeSerialize();
    PrepareForSave();
    CheckOwner();
    if (!m_Document->Pack(forced) && !HasSaveFailed())
        return;
    ++m_Document->Version;
    // Never past the cloud's, or a later start would take this castle, and upload it over the newer one.
    if (m_CloudUpload.IsBlocked())
        m_Document->Version = std::min(m_Document->Version, m_CloudUpload.BlockedBy());
    const int revision = ++m_SaveRevision;
    const std::string json = m_Document->Write();
    m_LastWrite = WriteToDisk(json);

    const double now = eng::sinceStart();
    if (forced || now > m_NextUploadTime)
        m_NextUploadTime = now + UploadPause;
    else if (!m_CloudUpload.IsWaiting())
        return;
    if (m_Database->CanUpload())
        m_CloudUpload.Send({json, m_Document->Version, revision});
}

} // namespace Corvane
