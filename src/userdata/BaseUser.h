#pragma once

#include "cloud/connectivity/IConnectivity.h"
#include "core/Clockwork.h"
#include "core/Lifecycle.h"
#include "framework/IGameState.h"
#include "userdata/CloudUpload.h"
#include "userdata/IOtherCastles.h"
#include "userdata/IUser.h"
#include "userdata/LocalSave.h"
#include "userdata/OtherCastles.h"

namespace Corvane {

class IAuthenticateService;
class ICrashService;
class IFirebaseService;
class IUserDatabaseProvider;

/// Owns the saved document: loads it at the start, writes it to this device at the end of each frame in which
/// somebody asked for it, and sends a copy to the cloud every two minutes at most. Nothing is saved before a
/// document has loaded whole.
class BaseUser : public IInitializeWithContext,
                 public IUserSave,
                 public IUserCloudSync,
                 public IReplacedSaves,
                 public IOtherCastles,
                 public IUser,
                 public IUserIds,
                 public IGameplayState,
                 public IGameState {
public:
    BaseUser();

    void Initialize(IContext& context) override;
    void DeInitialize() override;

    DependencyLocator& GetDataLocator() override { return m_Data; }
    bool HasLocalUserData() const override { return m_LocalSave.Exists(); }
    eng::Task<> Load(bool useLocalSave) override;
    void Migrate(IContext& gameContext) override;
    LocalSaveFate GetLocalSaveFate() const override { return m_Fate; }
    bool IsKept() const override;
    bool HasSaveFailed() const override { return !m_IsPacked || !m_IsOnDisk; }

    void Save() override;
    void SaveNow() override;
    eng::Task<bool> Saved() override;
    int SaveRevision() const override { return m_SaveRevision + (m_SaveIsWanted ? 1 : 0); }
    bool IsSaveUploaded(int saveRevision) const override;
    bool IsUploadBlocked() const override { return m_CloudUpload.IsBlocked(); }
    bool IsInCloud() const override { return m_CloudUpload.IsInCloud(Castle()); }
    bool IsGoneFromCloud() const override { return m_CloudUpload.IsGone(); }
    void SaveInCloud() override;
    const std::vector<std::string>& GetOtherCastles() const override;
    void GoOnWith(const std::string& castle) override;
    void LetGo(const std::string& castle) override;
    std::vector<std::string> GetFilesOfOthers() const override
    {
        return OtherCastles::FilesOfOthers(Owner());
    }
    void ChangeGameplayState(bool gameplayRunning) override;
    void GameStarted() override;
    void OnAppGamePause(bool isPaused) override;
    void OnAppGameFocus(bool hasFocus) override;
    void OnAppWantsToQuit() override;

protected:
    UserDocument& Document() const { return *m_Document; }
    IUserDatabaseProvider& Database() const { return *m_Database; }

    virtual void InitializeData(IContext& context) = 0; // the modules stand
    virtual void AddFirstUserData() = 0; // a new player
    virtual void MigrateData(IContext& gameContext) = 0;
    virtual void PrepareForSave() = 0;
    /// Whether the player has all here that was paid for there.
    virtual bool HasAllPaid(const UserDocument& other) const = 0;

private:
    enum class Outcome { Loaded, Damaged, OfNewerBuild };
    using Texts = std::vector<std::string>; // read one over the other
    Outcome TryLoad(const Texts& texts);
    void Use(std::unique_ptr<UserDocument> document);
    void LoadBest(const SaveCopies& copies, bool isReadable);
    bool PutAside(const SaveCopies::Outcome& outcome);
    SaveCopy Played() const { return SaveCopy(m_Document->Write()); }
    CastleOwner Owner() const; // of this castle; before the load: who plays
    void OnReplacing(const std::string& cloudCopy);
    eng::Task<> RemoveSettledCastles();
    void OnConnection(OnlineStatus status);
    void LookAtCloud();
    eng::Task<> HoldEnd() const;
    const std::string& Castle() const { return m_Document->AnalyticsUserId; }
    eng::Task<bool> KeepLastGood();
    enum class Reason {
        Wanted, // somebody has changed something
        Started, // all modules
        Forced, // all modules, and a copy to the cloud
    };
    eng::Task<> SaveAtEndOfFrame();
    void Write(Reason reason);
    void WriteChanges(Reason reason);
    eng::Task<> WriteToDisk(std::string json);
    void CheckOwner();
    void Report(const std::exception_ptr& failure, std::string_view step) const;

    std::unique_ptr<UserDocument> m_Document;
    DependencyLocator m_Data; // its modules; contexts keep this locator through every load
    LocalSave m_LocalSave;
    CloudUpload m_CloudUpload;
    OtherCastles m_OtherCastles;
    IContext* m_Context = nullptr;
    IUserDatabaseProvider* m_Database = nullptr;
    ICrashService* m_CrashService = nullptr;
    std::vector<IUserSerialization*> m_SerializationCallbacks;

    std::optional<Clockwork> m_Start; // the player has done nothing before its end
    std::string m_Stretch; // of play, since the load
    bool m_HasFought = false; // since the last save that a start could go back to
    bool m_MaySave = false;
    bool m_IsGameStarted = false;
    LocalSaveFate m_Fate = LocalSaveFate::Played;
    bool m_GameplayIsRunning = false;
    bool m_SaveIsWanted = false;
    bool m_IsPlayed = false; // since the version has risen: somebody but a clock has asked for a save
    bool m_WaitsForEndOfFrame = false;
    eng::Task<> m_LastWrite = eng::finished();
    bool m_IsPacked = true; // false: the last save failed before it came to writing
    bool m_IsOnDisk = true; // false: the last write failed
    bool m_OwnerChecked = false;
    int m_SaveRevision = 0; // one up for each save that changed the document, and for each load
    int m_LoadRevision = 0; // that of the last load
    int m_GoodRevision = -1; // of the save that a start would go back to
    int m_ConfirmedSaveRevision = -1; // that the cloud has
    double m_NextUploadTime = 60; // real seconds since the start
};

} // namespace Corvane
