#include "core/ui/ImageExtensions.h"
#include "core/ui/TextHandler.h"
#include "events/arena/ArenaNewsData.h"
#include "inventory/widgets/InventoryRewardsWidget.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// A promotion, what a day has left, how a season or a board ended, or that a new season runs.
class ArenaNewsScreen final : public SimpleScreen {
    DESCRIBED(ArenaNewsScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_Title);
    FIELD(eng::Handle<TextHandler>, m_Text);
    FIELD(eng::Handle<eng::Image>, m_Picture);
    FIELD(eng::Handle<eng::Object>, m_Portrait); // in its place
    FIELD(eng::Handle<eng::Image>, m_Face);
    FIELD(eng::Handle<eng::Image>, m_Frame);
    FIELD(eng::Handle<InventoryRewardsWidget>, m_Rewards);
    FIELD(eng::Handle<eng::Object>, m_PaidGroup); // tells that the player has them already
    FIELD(eng::Handle<TimerWidget>, m_Left); // in place of the rewards, until the end of what has begun

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        const auto* news = dataDelivery.Require<ArenaNewsData>();
        m_Title->SetText(news->Title);
        m_Text->SetText(news->Text);
        constexpr size_t Most = 7; // that can be read; a long absence brings more
        m_Rewards->LoadRewards(
            {news->Rewards.begin(), news->Rewards.begin() + std::min(Most, news->Rewards.size())});
        m_PaidGroup->setActive(!news->Rewards.empty());
        const bool isPortrait = !news->Frame.isEmpty();
        m_Picture->object().setActive(!isPortrait);
        m_Portrait->setActive(isPortrait);
        eng::detach(LoadSprite(m_Frame, news->Frame));
        m_Left->object().setActive(news->Until != eng::DateTime());
        m_Left->SetEndTime(news->Until);
        return LoadSprite(isPortrait ? m_Face : m_Picture, news->Picture);
    }
};

} // namespace Corvane
