#include "userdata/BaseUser.h"

#include "core/ICrashService.h"
#include "engine/tasks/Cancel.h"
#include "engine/tasks/Wait.h"
#include "userdata/ICloud.h"
#include "userdata/Migrations.h"
#include "userdata/SaveCopies.h"

namespace Corvane {

namespace {

constexpr double UploadPause = 120; // real seconds between unforced uploads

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
    m_CrashService->LogException(failure, step);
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

void BaseUser::LoadBest(const SaveCopies& copies, bool isReadable)
{
    const SaveCopy* played = nullptr;
    bool isOfNewerBuild = false;
    const auto tryLoad = [&](const Texts& texts) {
        const Outcome outcome = TryLoad(texts);
        isOfNewerBuild |= outcome == Outcome::OfNewerBuild;
        return outcome == Outcome::Loaded;
    };
    for (const SaveCopy* copy : copies.InLoadOrder()) {
        const bool isAhead = !copies.Cloud.Text.empty() && copy->Version > copies.Cloud.Version;
        if ((isAhead && tryLoad({copies.Cloud.Text, copy->Text})) || tryLoad({copy->Text})) {
            played = copy;
            break;
        }
    }
    if (!played) {
        auto document = std::make_unique<UserDocument>();
        document->Load(this);
        Use(std::move(document));
        InitializeData(*m_Context);
    }
    const bool isDeviceDone = !m_LocalSave.Exists() || played == &copies.Device
        || (played == &copies.Cloud && copies.IsDeviceOutdated());
    const bool isOfAnother = copies.Device.IsDocument && !copies.IsDeviceOurs(); // a damaged one is nobody's
    m_Fate = isOfNewerBuild ? LocalSaveFate::OfNewerBuild
        : !isReadable       ? LocalSaveFate::Unreadable
        : isDeviceDone      ? LocalSaveFate::Played
        : isOfAnother       ? LocalSaveFate::GaveWay
        : played            ? LocalSaveFate::Restored
                            : LocalSaveFate::Lost;
    // What isn't to be replaced stays as it is, and the player of this start lasts until the game closes.
    const bool maySave = m_Fate != LocalSaveFate::OfNewerBuild && m_Fate != LocalSaveFate::Unreadable;
    if (maySave && !isDeviceDone)
        m_LocalSave.SetAside("it is damaged, or belongs to another account or castle");
    if (!played)
        AddFirstUserData();
    m_ReplacedSaves = played ? copies.DifferentFrom(*played) : Texts();
    m_MaySave = maySave;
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
        m_CloudUpload.Report(std::current_exception(), "BaseUser.Load");
        m_CloudUpload.LookFirst(); // there may be a copy, and it may be the better one
    }
    try {
        const std::optional<std::string> local = useLocalSave ? m_LocalSave.Read() : "";
        const bool hadSave = useLocalSave && m_LocalSave.Exists();
        LoadBest(SaveCopies(cloudCopy, local.value_or(""), hadSave ? m_LocalSave.ReadLastGood() : "",
                     m_Database->IsSigned() ? m_Database->GetUserId() : ""),
            local.has_value());
        if (isCloudKnown && m_MaySave) {
            m_CloudUpload.Unblock();
            m_CloudUpload.Found(cloudCopy.empty() ? "" : Castle(), Castle());
        }
    } catch (...) {
        Report(std::current_exception(), "BaseUser.Load");
    }
}

void BaseUser::Migrate(IContext& gameContext)
{
    MigrateDocument(*m_Document, gameContext, *m_CrashService);
    MigrateData(gameContext);
}

void BaseUser::GameStarted()
{
    m_IsGameStarted = true;
    if (m_SaveIsWanted)
        Save();
    if (m_MaySave && m_Document->Version > 0) // a new player's document is still empty
        eng::detach(KeepLastGood());
}

/// Writes down what a later start goes back to when the save is damaged. False when that couldn't be loaded.
eng::Task<bool> BaseUser::KeepLastGood()
{
    if (m_GoodRevision == m_SaveRevision)
        co_return true;
    const int revision = m_SaveRevision;
    const eng::CancelToken life = eng::life(lifeMark());
    std::string json = m_Document->Write();
    std::exception_ptr failure;
    try {
        UserDocument copy;
        copy.Read(json);
        copy.Load(nullptr);
        co_await m_LocalSave.WriteLastGood(std::move(json));
    } catch (...) {
        failure = std::current_exception();
    }
    life.throwIfCancelled();
    if (failure)
        Report(failure, "BaseUser.KeepLastGood");
    else
        m_GoodRevision = revision;
    co_return !failure;
}

void BaseUser::SaveInCloud()
{
    m_CloudUpload.SendAgain();
    SaveNow();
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
    co_return !HasSaveFailed() && m_MaySave && m_Database->CanSave() && co_await KeepLastGood();
}

void BaseUser::ChangeGameplayState(bool gameplayRunning)
{
    m_GameplayIsRunning = gameplayRunning;
    if (m_SaveIsWanted)
        Save();
}

void BaseUser::OnAppGamePause(bool isPaused)
{
    if (isPaused && m_IsGameStarted) // before, the player has done nothing yet
        SaveNow();
}

void BaseUser::Write(Reason reason)
{
    if (!m_IsGameStarted && !m_ReplacedSaves.empty())
        return; // this device's save may be the only one that knows of a purchase: it isn't taken over yet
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
        m_CrashService->LogException(FailureOf("AIdChF!!! " + userId + ", " + foreign->GetModule()));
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
        m_CloudUpload.Send({json, m_Document->Version, revision, Castle()});
}

} // namespace Corvane
