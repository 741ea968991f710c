#pragma once

#include "framework/UsesContext.h"
#include "userdata/ICloud.h"

namespace Corvane {

class ICloudAccount;

/// The saved document below "users" in the cloud's database. It's written only in place of the copy that this
/// device knows, so that two devices can't undo each other's saves.
class CloudCopy final : public IUserDatabaseProvider, public UsesContext {
public:
    eng::Task<CloudSave> SaveUserData(std::string json) override;
    eng::Task<std::string> LoadUserData() override;
    std::string GetUserId() const override;
    bool IsSigned() const override;
    std::string GetAddress() const override;
    bool CanUpload() const override;
    void SetupUser(bool basicUploadCondition, bool isPayer) override;
    bool CanSave() const override;

    eng::Task<> Delete();
    /// While the account is being deleted nothing may be written again.
    void SetCanSave(bool canSave) { m_CanSave = canSave; }

private:
    ICloudAccount& Account() const;

    std::string m_Stamp; // of the copy that is known to be there
    bool m_CanSave = true;
    int m_Saves = 0; // under way
};

} // namespace Corvane
