#pragma once

#include "userdata/BaseUser.h"

namespace Corvane {

class CommonData;
class InventoryController;
class ITimeService;

/// The player of this game: what a new one owns, and what every save tells of them.
class GameUser final : public BaseUser {
public:
    std::string GetUserDataId() const override;
    std::string GetAnalyticsUserId() const override;

private:
    void InitializeData(IContext& context) override;
    void AddFirstUserData() override;
    void MigrateData(IContext& gameContext) override { static_cast<void>(gameContext); }
    void PrepareForSave() override;

    ITimeService* m_TimeService = nullptr;
    InventoryController* m_Inventory = nullptr;
    CommonData* m_CommonData = nullptr;
};

} // namespace Corvane
