#include "ads/IEconomyAnalytics.h"
#include "cards/AvatarItemSettings.h"
#include "cards/CharacterService.h"
#include "core/Lifecycle.h"
#include "engine/data/Text.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextField.h"
#include "framework/IContext.h"
#include "inventory/Exchange.h"
#include "inventory/widgets/PayButtonWidget.h"
#include "offers/ISpecialOffers.h"
#include "offers/vip/VipPassSetting.h"
#include "quests/navigation/IQuestNavigationService.h"
#include "quests/profile/ProfileTileWidget.h"
#include "quests/profile/UserProfileData.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"
#include "userdata/CommonData.h"
#include "userdata/PlayerSettings.h"

namespace Corvane {

/// Opens one part of the wardrobe.
class ProfileTabWidget final : public ScreenWidget {
    DESCRIBED(ProfileTabWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<eng::Object>, m_Open);
    FIELD(eng::Handle<eng::Object>, m_Notification);
    FIELD(eng::Handle<TextHandler>, m_NotificationCount);

public:
    FIELD(ProfilePart, m_Part) = ProfilePart::Icon;

    void Refresh(bool isOpen, int newItems)
    {
        m_Open->setActive(isOpen);
        m_Notification->setActive(newItems > 0 && !isOpen);
        m_NotificationCount->SetText(std::to_string(newItems));
    }
    eng::Notice<ProfilePart> Clicked;

private:
    void created() override { m_Button->SetListener({this, &ProfileTabWidget::OnClicked}); }
    void OnClicked() { Clicked.tell(m_Part); }
};

/// What belongs together, under one heading.
class AvatarGroupWidget final : public ScreenWidget {
    DESCRIBED(AvatarGroupWidget, ScreenWidget)
    FIELD(eng::Handle<TextHandler>, m_Label);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<ProfileTileWidget>, m_Tile); // what each of them is a copy of

public:
    std::vector<ProfileTileWidget*> Show(const std::string& name, size_t count)
    {
        m_Label->SetText(name);
        return PopulateChildWidgets(*m_Content, *m_Tile, count, Widgets(), Surplus::Hide);
    }
};

/// The player's name and wardrobe. What is tried on shows at the top, and stays with "Wear" or a payment.
class PlayerAvatarScreen final : public SimpleScreen, public IStarteableWithContext {
    DESCRIBED(PlayerAvatarScreen, SimpleScreen)
    FIELD(eng::Handle<ProfileLookWidget>, m_PlayerProfileWidget);
    FIELD(eng::Handle<eng::TextField>, m_PlayerNameInputField);
    FIELD(eng::Handle<GuiButton>, m_EditButton);
    FIELD(std::vector<eng::Handle<ProfileTabWidget>>, m_Tabs);
    FIELD(eng::Handle<eng::ScrollView>, m_ScrollRect);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<AvatarGroupWidget>, m_GroupTemplate); // what each of them is a copy of
    FIELD(eng::Handle<TextHandler>, m_SelectedNameText);
    FIELD(eng::Handle<TextHandler>, m_SelectedDescriptionText); // or how to get it
    FIELD(eng::Handle<GuiButton>, m_EquipButton);
    FIELD(eng::Handle<eng::Object>, m_Equipped); // instead of the button
    FIELD(eng::Handle<PayButtonWidget>, m_BuyButton);
    FIELD(eng::Handle<GuiButton>, m_GoButton);
    eng::Subscription m_BackBlock; // while the name is typed: Escape ends that alone
    ProfilePart m_Part = ProfilePart::Icon;
    ProfileLook m_Tried;

    void OnStart(IContext&) override
    {
        for (const auto& tab : m_Tabs)
            tab->Clicked.add({this, &PlayerAvatarScreen::OnTabClicked});
        m_PlayerNameInputField->setLimit(Settings<PlayerSettings>().m_MaxPlayerNameLength);
        m_EditButton->SetListener({this, &PlayerAvatarScreen::OnEditName});
        m_PlayerNameInputField->submittedText.add({this, &PlayerAvatarScreen::OnNameTyped});
        m_PlayerNameInputField->focusLost.add({this, &PlayerAvatarScreen::OnNameLeft});
        m_EquipButton->SetListener({this, &PlayerAvatarScreen::OnEquipClicked});
        m_GoButton->SetListener({this, &PlayerAvatarScreen::OnGoClicked});
        m_BuyButton->Bought.add({this, &PlayerAvatarScreen::PutOn});
    }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        m_Tried = Service<IUserProfileService>().GetLook();
        m_PlayerNameInputField->object().setActive(false);
        Open(m_Part);
        return eng::finished();
    }
    void OnShow(bool) override { Refresh(); } // the way to a look may have led to it
    void OnBeforeHide(bool, bool) override
    {
        m_PlayerNameInputField->leave();
        SetAllSeen();
        UserData<CommonData>().SetCharSet(); // who was here needn't be led here
    }

    // --- the name

    void OnEditName()
    {
        m_PlayerNameInputField->object().setActive(true);
        m_BackBlock = Service<IInputBlockingService>().Block(IInputBlockingService::Blocks::BackOnly);
        m_PlayerNameInputField->setSilently(UserData<UserProfileData>().m_Name); // none yet: its hint shows
        m_PlayerNameInputField->focus();
    }
    void OnNameLeft(const std::string& name)
    {
        m_BackBlock = {};
        if (name == UserData<UserProfileData>().m_Name) // he only looked, perhaps without a name
            m_PlayerNameInputField->object().setActive(false);
        else
            OnNameTyped(name);
    }
    void OnNameTyped(const std::string& name)
    {
        const auto& settings = Settings<PlayerSettings>();
        if (!m_PlayerNameInputField->object().isOn())
            return; // told already
        m_PlayerNameInputField->object().setActive(false);
        const int most = settings.m_MaxPlayerNameLength;
        if (name.empty())
            Say(settings.m_PlayerNameIsEmpty.GetTranslation());
        else if (eng::utf16Length(name) > static_cast<size_t>(most))
            Say(settings.m_PlayerNameExceedsMaxLength.GetTranslationFormatted(most));
        else
            Service<IUserProfileService>().SetPlayerName(name);
        Refresh();
    }
    void Say(const std::string& text)
    {
        eng::detach(Service<IFlyOverManager>().ShowMessageInUI(text, eng::Vec3(0)));
    }

    // --- the wardrobe

    void OnTabClicked(ProfilePart part)
    {
        if (part == m_Part)
            return;
        SetAllSeen();
        m_Tried = Service<IUserProfileService>().GetLook(); // what was only tried on goes back
        Open(part);
    }
    void SetAllSeen() // on the open tab
    {
        auto& profile = Service<IUserProfileService>();
        for (const ItemSettingsID& item : profile.GetAll(m_Part))
            if (profile.IsNew(m_Part, item))
                profile.SetSeen(item);
    }
    void Open(ProfilePart part)
    {
        m_Part = part;
        Refresh();
        eng::Canvases::current().layoutNow(m_ScrollRect->content());
        m_ScrollRect->setNormalisedPosition({0, 1});
    }

    void Refresh()
    {
        for (const auto& tab : m_Tabs)
            tab->Refresh(tab->m_Part == m_Part, Service<IUserProfileService>().CountNew(tab->m_Part));
        m_PlayerProfileWidget->Show(m_Tried);
        m_PlayerProfileWidget->ShowName(Service<IUserProfileService>().GetPlayerName());
        ShowAll();
        ShowChosen();
    }

    struct Shelf {
        const AvatarTypeSettings* Type = nullptr;
        std::vector<ItemSettingsID> Items; // the player's own first
    };
    std::vector<Shelf> GetShelves() const
    {
        std::vector<Shelf> shelves; // by priority
        const auto priority = [](const Shelf& shelf) { return shelf.Type->m_Priority; };
        for (const bool isOwned : {true, false})
            for (const ItemSettingsID& item : Service<IUserProfileService>().GetAll(m_Part)) {
                if (Service<IUserProfileService>().Owns(m_Part, item) != isOwned
                    || !Describe(item).m_GroupType.IsValid())
                    continue;
                const Shelf fresh{Describe(item).m_GroupType.GetSettings(), {}};
                auto shelf = std::ranges::find(shelves, fresh.Type, &Shelf::Type);
                if (shelf == shelves.end())
                    shelf = shelves.insert(
                        std::ranges::upper_bound(shelves, priority(fresh), {}, priority), fresh);
                shelf->Items.push_back(item);
            }
        return shelves;
    }
    static const AvatarItemSettings& Describe(const ItemSettingsID& item)
    {
        return dynamic_cast<const AvatarItemSettings&>(*item.GetSettings());
    }

    eng::AssetAddress FindPassSign(const ItemSettingsID& item) const // of a pass that lends it; mostly none
    {
        for (const VipPassSettingId& pass : Settings<VipPassSettingCollection>().GetAllSettingIds())
            for (const VipExtraReward& lent : pass->m_RewardsToResetWithExpiration)
                if (lent.m_Reward.Sid == item)
                    return pass->MainIcon;
        return {};
    }
    SpecialOfferSettingID FindOffer(const ItemSettingsID& item) const // that has it now; may be none
    {
        for (const SpecialOfferSettingID& offer : Describe(item).m_SpecialOffers)
            if (Service<ISpecialOffers>().GetEndTime(offer) != eng::DateTime::min())
                return offer;
        return {};
    }

    void ShowAll()
    {
        auto& profile = Service<IUserProfileService>();
        const std::vector<Shelf> shelves = GetShelves();
        const ProfileLook worn = profile.GetLook();
        const auto groups
            = PopulateChildWidgets(*m_Content, *m_GroupTemplate, shelves.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < groups.size(); ++i) {
            const Shelf& shelf = shelves[i];
            const auto tiles = groups[i]->Show(shelf.Type->Name.GetTranslation(), shelf.Items.size());
            for (size_t j = 0; j < tiles.size(); ++j) {
                const ItemSettingsID& item = shelf.Items[j];
                tiles[j]->Show(m_Part, item, m_Tried,
                    {profile.Owns(m_Part, item), worn[m_Part] == item, m_Tried[m_Part] == item,
                        profile.IsNew(m_Part, item), Service<ISpecialOffers>().GetEndTime(FindOffer(item)),
                        FindPassSign(item)});
                tiles[j]->Clicked.clear();
                tiles[j]->Clicked.add({this, &PlayerAvatarScreen::Try});
            }
        }
    }

    void Try(const ItemSettingsID& chosen)
    {
        const ItemSettingsID item = chosen; // the tile that tells it is filled anew
        m_Tried[m_Part] = item;
        if (Service<IUserProfileService>().IsNew(m_Part, item))
            Service<IUserProfileService>().SetSeen(item);
        Refresh();
    }

    /// What it is, or how to get it, and the one thing to do with it.
    void ShowChosen()
    {
        const ItemSettingsID& item = m_Tried[m_Part];
        const AvatarItemSettings& settings = Describe(item);
        const bool isOwned = Service<IUserProfileService>().Owns(m_Part, item),
                   isWorn = Service<IUserProfileService>().GetLook()[m_Part] == item;
        m_SelectedNameText->SetText(item->GetItemName());
        if (settings.m_GroupType.IsValid())
            m_SelectedNameText->SetColor(settings.m_GroupType->NameColor);
        m_SelectedDescriptionText->SetText(!isOwned && !settings.m_ObtainHint.toText().empty()
                ? settings.m_ObtainHint.GetTranslation()
                : settings.GetDescription());
        m_EquipButton->object().setActive(isOwned && !isWorn);
        m_Equipped->setActive(isWorn);
        const bool isLeaders
            = WhoBrings(item).IsValid(Report::Silent); // he goes before whatever else sells it
        const bool isBuyable = !isOwned && !isLeaders && settings.m_IsBuyable;
        const bool isInProduct = !isOwned && !isLeaders && !isBuyable && !settings.m_ShopProduct.IsEmpty();
        if (isInProduct)
            m_BuyButton->SetProduct(settings.m_ShopProduct);
        else
            m_BuyButton->SetPrice(isBuyable ? settings.m_Price : InventoryItemCreateData(),
                item->GetItemName(), {this, &PlayerAvatarScreen::Buy});
        m_GoButton->object().setActive(!isOwned && !isInProduct && !isBuyable
            && (isLeaders || !FindOffer(item).IsEmpty()
                || Service<IQuestNavigationService>().CanNavigate(settings.m_Way)));
    }
    /// The character whose owner gets it; mostly none.
    static CharacterSettingId WhoBrings(const ItemSettingsID& item)
    {
        const auto* icon = dynamic_cast<const PlayerIconSetting*>(item.GetSettings());
        return icon ? icon->m_CharacterSettingId : CharacterSettingId();
    }

    void OnEquipClicked()
    {
        Service<IUserProfileService>().Wear(m_Part, m_Tried[m_Part]);
        Refresh();
    }
    void Buy()
    {
        const ItemSettingsID item = m_Tried[m_Part];
        const InventoryItemCreateData& price = Describe(item).m_Price;
        if (!Exchange(Context(), {price}, {{item}}, {"shop", "look"}))
            return;
        Service<IEconomyAnalytics>().PurchaseShop(item.ToString(), price.Sid.ToString(), price.Count);
        PutOn();
    }
    void PutOn() // who buys a hat wears it
    {
        Service<IUserProfileService>().SetSeen(m_Tried[m_Part]);
        OnEquipClicked();
    }
    void OnGoClicked()
    {
        const ItemSettingsID& item = m_Tried[m_Part];
        if (const CharacterSettingId character = WhoBrings(item); character.IsValid(Report::Silent))
            eng::detach(Service<CharacterService>().ShowCharacter(character));
        else if (const SpecialOfferSettingID offer = FindOffer(item); !offer.IsEmpty())
            eng::detach(Service<ISpecialOffers>().ShowOffer(offer));
        else
            Service<IQuestNavigationService>().Navigate(Describe(item).m_Way);
    }
};

} // namespace Corvane
