#include "userdata/BaseUser.h"

#include "core/ICrashService.h"
#include "engine/app/App.h"
#include "engine/app/End.h"
#include "engine/base/Caught.h"
#include "engine/tasks/Cancel.h"
#include "engine/tasks/Wait.h"
#include "userdata/ICloud.h"
#include "userdata/Migrations.h"

#include <algorithm>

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
    m_CloudUpload.Setup(
        {m_Database, services.Require<IAuthenticateService>(), services.Require<IFirebaseService>(),
            m_CrashService, services.Get<IConnectivity>()},
        {[this](int saveRevision) {
             m_ConfirmedSaveRevision = saveRevision;
             SaveUploaded.tell();
         },
            [this](const std::string& copy) { OnReplacing(copy); }});
    Messages::Subscribe(ONLINE_STATUS_CHANGED, {this, &BaseUser::OnConnection});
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
    } catch (const NewerSaveError&) {
        Report(std::current_exception(), "BaseUser.Load");
        return Outcome::OfNewerBuild;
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
    for (const auto& [copy, texts] : copies.InLoadOrder()) {
        if (tryLoad(texts) || (texts.size() > 1 && tryLoad({copy->Text}))) {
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
    const SaveCopies::Outcome outcome = copies.After(played);
    m_Fate = isOfNewerBuild     ? LocalSaveFate::OfNewerBuild
        : !isReadable           ? LocalSaveFate::Unreadable
        : !m_LocalSave.Exists() ? LocalSaveFate::Played
                                : outcome.Device;
    // What isn't to be replaced stays as it is, and the player of this start lasts until the game closes.
    m_MaySave
        = m_Fate != LocalSaveFate::OfNewerBuild && m_Fate != LocalSaveFate::Unreadable && PutAside(outcome);
    if (!played)
        AddFirstUserData();
    m_OtherCastles = {};
    for (const SaveCopy* copy : outcome.Replaced)
        m_OtherCastles.GaveWay(copy->Text);
    if (m_MaySave)
        m_OtherCastles.Look(Played(), Owner());
}

CastleOwner BaseUser::Owner() const
{
    const std::string mark = m_Context->Service<IFirebaseService>().GetPlayerMark();
    return {m_Database->IsSigned() ? m_Database->GetUserId() : m_Document->UserId,
        mark.empty() ? m_Document->PlayerMark : mark};
}

/// False when the disk doesn't take it: then nothing is saved over it, and the player hears of that.
bool BaseUser::PutAside(const SaveCopies::Outcome& outcome)
{
    try {
        if (m_Fate == LocalSaveFate::Restored || m_Fate == LocalSaveFate::Lost)
            m_LocalSave.SetAside("it is damaged");
        for (const SaveCopy* castle : outcome.Castles)
            m_OtherCastles.Keep(castle->Text);
        return true;
    } catch (...) {
        Report(std::current_exception(), "BaseUser.Load");
        m_IsOnDisk = false;
        return false;
    }
}

eng::Task<> BaseUser::Load(bool useLocalSave)
{
    m_CloudUpload.Reset();
    m_CloudUpload.MeetCloud();
    m_LoadRevision = ++m_SaveRevision;
    m_ConfirmedSaveRevision = -1;
    m_MaySave = false;
    m_Start.emplace();
    m_Stretch = eng::Guid::random().toShortText().substr(0, 8);

    std::string cloudCopy;
    bool isCloudKnown = false;
    try {
        cloudCopy = co_await m_Database->LoadUserData();
        isCloudKnown = m_Database->IsSigned();
    } catch (...) {
        m_CloudUpload.Report(eng::caughtFailure(), "BaseUser.Load");
        m_CloudUpload.LookFirst(); // there may be a copy, and it may be the better one
    }
    const std::optional<std::string> local = useLocalSave ? m_LocalSave.Read() : "";
    const bool hadSave = useLocalSave && m_LocalSave.Exists();
    const CastleOwner player = Owner();
    SaveCopy device(local.value_or("")), lastGood(hadSave ? m_LocalSave.ReadLastGood() : "");
    const bool isTheirs = hadSave && device.MayBeOf(player); // else another one has played, or deleted it
    if (useLocalSave && !isTheirs) {
        lastGood = OtherCastles::LastOf(player);
        m_CloudUpload.Unblock(); // it was the other one's castle that had to wait
    }
    LoadBest(
        SaveCopies(SaveCopy(cloudCopy), std::move(device), std::move(lastGood), player), local.has_value());
    if (isCloudKnown && m_MaySave) {
        m_CloudUpload.Unblock();
        m_CloudUpload.Found(cloudCopy.empty() ? "" : Castle(), Castle());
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
    if (m_OtherCastles.MayOweThings()) {
        m_OtherCastles.TakeOver(*this);
        m_SaveIsWanted = true;
    }
    if (!m_GameplayIsRunning) {
        if (m_SaveIsWanted)
            Write(Reason::Started);
        else // the start has saved it already
            m_Document->Pack(true);
        m_Document->TakeNews(); // what a start changes is no play
    }
    m_Start.reset();
    if (m_MaySave && m_Document->Version > 0) // a new player's document is still empty
        eng::detach(KeepLastGood());
    eng::detach(RemoveSettledCastles());
    const auto* net = m_Context->Services().Get<IConnectivity>();
    const bool isKnown = m_Context->Service<IAuthenticateService>().IsAuthenticated(); // or the platform asks
    if (net && isKnown)
        OnConnection(net->Status()); // it may have changed during the start
}

/// The cloud's copy is about to be replaced.
void BaseUser::OnReplacing(const std::string& cloudCopy)
{
    if (!SaveCopy(cloudCopy).IsPartOf(Played())) {
        m_OtherCastles.Keep(cloudCopy);
        m_OtherCastles.Look(Played(), Owner());
    }
    m_OtherCastles.GaveWay(cloudCopy);
    if (!m_IsGameStarted)
        return;
    const Clockwork change;
    m_OtherCastles.TakeOver(*this);
    SaveNow(); // even in a fight: the cloud forgets them now
}

eng::Task<> BaseUser::RemoveSettledCastles()
{
    if (m_OtherCastles.MayOweThings() && co_await Saved())
        m_OtherCastles.RemoveSettled([this](const UserDocument& castle) { return HasAllPaid(castle); });
}

const std::vector<std::string>& BaseUser::GetOtherCastles() const
{
    static const std::vector<std::string> none;
    return IsKept() ? m_OtherCastles.Offered() : none; // else the choice may be another player's
}

void BaseUser::GoOnWith(const std::string& castle)
{
    const std::unique_ptr<UserDocument> chosen = OtherCastles::Open(castle);
    SaveNow();
    m_OtherCastles.PutInPlaceOf(*m_Document, *chosen, m_Stretch, m_CloudUpload.BlockedBy());
    m_LocalSave.WriteNow(chosen->Write());
    m_MaySave = false;
    OtherCastles::Remove(castle);
}

void BaseUser::LetGo(const std::string& castle)
{
    m_OtherCastles.LetGo(castle, *m_Document, m_Stretch);
    SaveNow();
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

bool BaseUser::IsKept() const
{
    return m_MaySave && m_Database->CanSave();
}

void BaseUser::SaveInCloud()
{
    const Clockwork change;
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
    m_IsPlayed |= !Clockwork::IsRunning();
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
    m_IsPlayed |= !Clockwork::IsRunning();
    Write(Reason::Forced);
    if (m_MaySave && !m_GameplayIsRunning && std::exchange(m_HasFought, false))
        eng::detach(KeepLastGood()); // a first evening may be one long start
}

eng::Task<bool> BaseUser::Saved()
{
    co_await eng::until([this] { return !m_SaveIsWanted; }, eng::life(lifeMark()));
    const eng::Task<> write = m_LastWrite;
    co_await write;
    co_return !HasSaveFailed() && IsKept() && co_await KeepLastGood();
}

void BaseUser::ChangeGameplayState(bool gameplayRunning)
{
    m_GameplayIsRunning = gameplayRunning;
    m_HasFought |= gameplayRunning;
    if (m_SaveIsWanted)
        Save();
}

void BaseUser::OnAppGamePause(bool isPaused)
{
    const Clockwork change; // players may look at something else a hundred times
    if (!isPaused)
        LookAtCloud();
    else if (m_IsGameStarted) // before, the player has done nothing yet
        SaveNow();
}

void BaseUser::OnAppGameFocus(bool hasFocus)
{
    if (hasFocus && eng::sinceStart() > m_NextUploadTime)
        LookAtCloud();
}

void BaseUser::OnConnection(OnlineStatus status)
{
    if (status != OnlineStatus::Online)
        return;
    m_CloudUpload.NetIsBack();
    if (!m_Database->IsSigned() || !m_CloudUpload.KnowsCopy())
        LookAtCloud();
}

/// Each upload finds out whether another device has played on. Players hear it before they do, too.
void BaseUser::LookAtCloud()
{
    const Clockwork change;
    if (m_IsGameStarted && !m_GameplayIsRunning && m_Database->CanUpload())
        SaveNow();
}

void BaseUser::OnAppWantsToQuit()
{
    eng::detach(HoldEnd());
}

/// Until the last save has been sent: the player may go on at another device at once.
eng::Task<> BaseUser::HoldEnd() const
{
    const eng::Subscription hold = eng::holdEnd();
    co_await eng::until([this] { return !m_CloudUpload.IsSending(); }, eng::life(lifeMark()));
}

void BaseUser::Write(Reason reason)
{
    if (!m_IsGameStarted && m_OtherCastles.MayOweThings())
        return; // this device's save may be the only one that knows of a purchase: it isn't taken over yet
    m_SaveIsWanted = false;
    if (!IsKept())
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
    if (!m_Document->Pack(reason != Reason::Wanted) && !HasSaveFailed())
        return;
    const bool hasPlayed = m_Document->Version == 0 || (m_IsPlayed && m_Document->TakeNews());
    m_IsPlayed = false;
    // Never past the cloud's: the player is told that the next start takes that one.
    const bool mayRise = !m_CloudUpload.IsBlocked() || m_Document->Version < m_CloudUpload.BlockedBy();
    if (hasPlayed) {
        m_Document->Version += mayRise ? 1 : 0;
        m_Document->History.GoOn(m_Stretch, m_Document->Version);
    }
    const int revision = ++m_SaveRevision;
    const std::string json = m_Document->Write();
    m_LastWrite = WriteToDisk(json);

    const double now = eng::sinceStart();
    if (forced || (now > m_NextUploadTime && eng::App::current().hasFocus()))
        m_NextUploadTime = now + UploadPause;
    else if (!m_CloudUpload.IsWaiting())
        return;
    if (m_Database->CanUpload())
        m_CloudUpload.Send({json, m_Document->Version, revision, Castle()});
}

} // namespace Corvane
