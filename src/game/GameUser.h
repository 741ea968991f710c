#pragma once

#include "framework/UsesContext.h"
#include "userdata/BaseUser.h"

namespace Corvane {

class CommonData;
struct NewUserItem;

/// The saved player of this game: who they are, and what a new one starts with.
class GameUser final : public BaseUser, public UsesContext {
public:
    std::string GetUserDataId() const override;
    std::string GetAnalyticsUserId() const override { return Document().AnalyticsUserId; }

private:
    void InitializeData(IContext& context) override;
    void AddFirstUserData() override;
    void MigrateData(IContext& gameContext) override;
    void PrepareForSave() override;
    bool HasAllPaid(const UserDocument& other) const override;

    void NameForAnalytics();
    void Give(const NewUserItem& entry);
    bool IsPayer() const;

    CommonData* m_CommonData = nullptr;
};

} // namespace Corvane
