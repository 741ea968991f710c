#include "cards/GemForge.h"
#include "cards/gems/GemInfoWidget.h"
#include "cards/gems/GemListWidget.h"
#include "core/ui/TextHandler.h"
#include "framework/IContext.h"
#include "inventory/items/GemInventory.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/SimpleScreen.h"

#include <algorithm>

namespace Corvane {

/// Shows which spare gems can become better ones, and melts them.
class CharacterScreenCombineScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(CharacterScreenCombineScreen, SimpleScreen)
    FIELD(eng::Handle<GemListWidget>, m_Gems);
    FIELD(eng::Handle<TextHandler>, m_Info);
    FIELD(LocalizedTermId, m_InfoText);
    FIELD(LocalizedTermId, m_LeftText); // follows it; {0}: how many of them stay as they are
    FIELD(eng::Handle<GuiButton>, m_ClaimButton);
    FIELD(ScenerySettingId, m_RewardScenery);

    void Initialize(IContext&) override
    {
        m_ClaimButton->SetListener({this, &CharacterScreenCombineScreen::OnCombine});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        GemForge::Gems gems;
        size_t left = 0;
        for (const GemForge::Gems& group : GemForge(Context()).GetCombinableGems()) {
            gems.insert(gems.end(), group.begin(), group.end());
            left += group.size() - GemForge::CountMelted(group);
        }
        std::ranges::sort(gems, [](const auto* a, const auto* b) { return *a < *b; });
        std::vector<int> uids;
        for (const GemInventoryItem* gem : gems)
            uids.push_back(gem->ItemUID());
        m_Gems->SetGems(uids);
        m_Info->SetText(m_InfoText.GetTranslation()
            + (left > 0 ? "\n" + m_LeftText.GetTranslationFormatted(static_cast<int>(left)) : ""));
        m_ClaimButton->setInteractable(!uids.empty());
        return eng::finished();
    }

    void OnCombine()
    {
        auto& sceneries = Service<ISceneryService>();
        sceneries.ShowUnder(m_RewardScenery, {GemForge(Context()).CombineAllGems()});
        eng::detach(sceneries.CloseTopScenery());
    }
};

/// The gems that the player has just got.
class GemCombineRewardScreen final : public SimpleScreen {
    DESCRIBED(GemCombineRewardScreen, SimpleScreen)
    FIELD(eng::Handle<GemListWidget>, m_Gems);
    FIELD(eng::Handle<GemInfoWidget>, m_Info); // of a single one...
    FIELD(eng::Handle<eng::Object>, m_SeveralGroup); // ...in place of this

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        const auto* reward = dataDelivery.Get<RewardInfo>();
        if (!reward)
            return eng::finished();
        const std::vector<int>& gems = reward->RewardInventoryUids;
        m_Gems->SetGems(gems);
        m_Info->object().setActive(gems.size() == 1);
        m_SeveralGroup->setActive(gems.size() != 1);
        if (gems.size() == 1)
            m_Info->SetGem(gems.front());
        return eng::finished();
    }
};

} // namespace Corvane
