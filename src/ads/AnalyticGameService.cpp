#include "ads/IAnalyticGameService.h"
#include "ads/IEconomyAnalytics.h"

#include "engine/base/Log.h"
#include "framework/RegisterService.h"

namespace Corvane {
namespace {

/// Sends nothing yet: it says once that somebody called it.
class AnalyticGameService final : public IAnalyticGameService, public IEconomyAnalytics {
    void SetMaxStageReachedProperty(int) override { Tell(); }
    void StageStart(const StageStartEvent&) override { Tell(); }
    void StageEnd(const StageEndEvent&) override { Tell(); }
    void TutorialStep(int, std::string_view) override { Tell(); }
    void ExclusiveCardShown(std::string_view) override { Tell(); }
    void Upgrade(UpgradeType, std::string_view, int) override { Tell(); }
    void PurchaseSkin(SkinType, std::string_view, std::string_view, double) override { Tell(); }
    void PurchaseShop(std::string_view, std::string_view, double) override { Tell(); }
    void LevelUp(int) override { Tell(); }
    void EarnVirtualCurrency(const ItemAmounts&, const ItemAmounts&, const InventorySource&) override
    {
        Tell();
    }
    void SpendVirtualCurrency(const ItemAmounts&, const ItemAmounts&, const InventorySource&) override
    {
        Tell();
    }
    void CurrencyBalance(const ItemAmounts&) override { Tell(); }

    void Tell()
    {
        if (!m_Told)
            eng::logInfo("AnalyticGameService isn't built yet: its events go nowhere");
        m_Told = true;
    }
    bool m_Told = false;
};

const RegisterService<AnalyticGameService> Registered;

} // namespace
} // namespace Corvane
