#include "battle/run/MatchMakingService.h"
#include "cards/CharacterService.h"
#include "castle/wall/CastleSkinService.h"
#include "core/ui/TextHandler.h"
#include "shop/PurchaseScreens.h"
#include "shop/screens/ShopProductWidget.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// Hands over what was bought. Whoever got a character or a castle can go and look at it.
class FeatureShopRewardScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(FeatureShopRewardScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_Title);
    FIELD(LocalizedTermId, m_TitleText); // if the reward itself has no message
    FIELD(eng::Handle<ShopProductWidget>, m_Product); // tells what it is; may be none
    FIELD(eng::Handle<GuiButton>, m_CharacterButton);
    FIELD(eng::Handle<GuiButton>, m_CastleButton);
    CharacterSettingId m_Character;
    CastleSkinSettingsId m_Castle;

    void Initialize(IContext&) override
    {
        m_CharacterButton->SetListener({this, &FeatureShopRewardScreen::ShowCharacter});
        m_CastleButton->SetListener({this, &FeatureShopRewardScreen::ShowCastle});
    }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        m_Character = {};
        m_Castle = {};
        const auto* reward = dataDelivery.Get<RewardInfo>();
        m_Title->SetText(reward && !reward->Message.empty() ? reward->Message : m_TitleText.GetTranslation());
        if (const auto* bought = dataDelivery.Get<BoughtProduct>(); bought && m_Product)
            m_Product->SetProduct(bought->Product);
        if (reward)
            for (const InventoryItemCreateData& item : reward->Rewards)
                LookAt(item.Sid);
        const bool canLook = !Service<MatchMakingService>().IsMatchRunning(); // no way leads back to a battle
        m_CharacterButton->object().setActive(canLook && !m_Character.IsEmpty());
        m_CastleButton->object().setActive(canLook && !m_Castle.IsEmpty());
        return eng::finished();
    }
    void LookAt(const ItemSettingsID& item)
    {
        if (const auto* character = dynamic_cast<const CharacterSetting*>(&*item))
            m_Character = *character;
        if (const auto castle = Service<CastleSkinService>().GetSkinOf(item); !castle.IsEmpty())
            m_Castle = castle;
    }

    void ShowCharacter() { eng::detach(Service<CharacterService>().ShowCharacter(m_Character)); }
    void ShowCastle()
    {
        eng::detach(GoTo(Service<ISceneryService>(), Service<CastleSkinService>(), m_Castle));
    }
    static eng::Task<> GoTo(
        ISceneryService& sceneries, const CastleSkinService& castles, CastleSkinSettingsId castle)
    {
        co_await sceneries.CloseTopScenery();
        co_await castles.ShowCastleSkin(castle);
    }
};

} // namespace Corvane
