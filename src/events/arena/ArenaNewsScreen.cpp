#include "core/ui/ImageExtensions.h"
#include "core/ui/TextHandler.h"
#include "events/arena/ArenaNewsData.h"
#include "inventory/widgets/InventoryRewardsWidget.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// A promotion, or how a season or a board ended.
class ArenaNewsScreen final : public SimpleScreen {
    DESCRIBED(ArenaNewsScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_Title);
    FIELD(eng::Handle<TextHandler>, m_Text);
    FIELD(eng::Handle<eng::Image>, m_Picture);
    FIELD(eng::Handle<InventoryRewardsWidget>, m_Rewards);

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        const auto* news = dataDelivery.Require<ArenaNewsData>();
        m_Title->SetText(news->Title);
        m_Text->SetText(news->Text);
        m_Rewards->LoadRewards(news->Rewards);
        return LoadSprite(m_Picture, news->Picture);
    }
};

} // namespace Corvane
