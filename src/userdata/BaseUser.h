#pragma once

#include "core/Lifecycle.h"
#include "framework/IGameState.h"
#include "userdata/CloudUpload.h"
#include "userdata/IUser.h"
#include "userdata/LocalSave.h"
#include "userdata/UserSaveBatch.h"

namespace Corvane {

class IAuthenticateService;
class ICrashService;
class IFirebaseService;
class IUserDatabaseProvider;

/// Owns the saved document: loads it at the start, writes it to this device whenever it changes, and sends a
/// copy to the cloud every two minutes at most. Nothing is saved before a document has loaded whole.
class BaseUser : public IInitializeWithContext,
                 public IUserSave,
                 public IUserSaveBatch,
                 public IUserCloudSync,
                 public IUser,
                 public IUserIds,
                 public IGameplayState {
public:
    BaseUser();

    void Initialize(IContext& context) override;
    void DeInitialize() override;

    DependencyLocator& GetDataLocator() override { return m_Data; }
    bool HasLocalUserData() const override { return m_LocalSave.Exists(); }
    eng::Task<> Load(bool useLocalSave) override;
    void Migrate(IContext& gameContext) override;

    void Save(bool forced) override;
    UserSaveBatch::Scope DeferSaves() override { return UserSaveBatch::Scope(m_SaveBatch); }
    int SaveRevision() const override { return m_SaveRevision; }
    bool IsSaveUploaded(int saveRevision) const override;
    void ChangeGameplayState(bool gameplayRunning) override { m_GameplayIsRunning = gameplayRunning; }

protected:
    UserDocument& Document() const { return *m_Document; }
    IUserDatabaseProvider& Database() const { return *m_Database; }

    virtual void InitializeData(IContext& context) = 0; // the modules stand
    virtual void AddFirstUserData() = 0; // a new player
    virtual void MigrateData(IContext& gameContext) = 0;
    virtual void PrepareForSave() = 0;

private:
    enum class Outcome { Loaded, Damaged, OfNewerBuild };
    using Texts = std::vector<std::string>; // read one over the other
    Outcome TryLoad(const Texts& texts);
    void Use(std::unique_ptr<UserDocument> document);
    void LoadBest(const std::string& cloudCopy, const std::string& local);
    void SaveChanges(bool forced);
    void CheckOwner();
    void Report(const std::exception_ptr& failure, std::string_view step) const;

    std::unique_ptr<UserDocument> m_Document;
    DependencyLocator m_Data; // its modules; contexts keep this locator through every load
    LocalSave m_LocalSave;
    CloudUpload m_CloudUpload;
    UserSaveBatch m_SaveBatch;
    IContext* m_Context = nullptr;
    IUserDatabaseProvider* m_Database = nullptr;
    ICrashService* m_CrashService = nullptr;
    std::vector<IUserSerialization*> m_SerializationCallbacks;

    bool m_MaySave = false;
    bool m_GameplayIsRunning = false;
    bool m_OwnerChecked = false;
    int m_SaveRevision = 0; // one up for each save that changed the document, and for each load
    int m_LoadRevision = 0; // that of the last load
    int m_ConfirmedSaveRevision = -1; // that the cloud has
    double m_NextUploadTime = 60; // real seconds since the start
};

} // namespace Corvane
