#include "ads/IAnalyticGameService.h"
#include "cards/AvatarItemSettings.h"
#include "core/Lifecycle.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "inventory/Wardrobe.h"
#include "quests/profile/UserProfileData.h"
#include "settings/CheckedNumbers.h"
#include "userdata/PlayerSettings.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

const CheckedNumbers<AvatarTypeSettings> Shares(NumberRange::Share, {"m_SelectionProbability"});
const CheckedNumbers<AvatarTypeSettings> Signed(NumberRange::AnySign, {"m_Priority"});

class UserProfileService final : public IUserProfileService,
                                 public IStarteableWithContext,
                                 public UsesContext {
public:
    void OnStart(IContext& context) override
    {
        Fill<PlayerIconSettingCollection>(ProfilePart::Icon, context);
        Fill<AvatarFrameSettingCollection>(ProfilePart::AvatarFrame, context);
        Fill<NameFrameSettingCollection>(ProfilePart::NameFrame, context);
        Fill<NameTextColorSettingCollection>(ProfilePart::NameTextColor, context);
    }

    std::string GetPlayerName() const override
    {
        return UserData<UserProfileData>().m_Name.empty()
            ? Settings<PlayerSettings>().m_DefaultPlayerName.GetTranslation()
            : UserData<UserProfileData>().m_Name;
    }
    void SetPlayerName(const std::string& name) override
    {
        if (std::exchange(UserData<UserProfileData>().m_Name, name) == name)
            return;
        UserData<UserProfileData>().Save();
        Messages::Publish(ProfileMessages::CHANGE_NAME);
        Changed.tell();
    }

    ProfileLook GetLook() const override
    {
        ProfileLook look;
        for (const ProfilePart part : AllProfileParts)
            look[part] = Shelf(part).Wardrobe.Choose(UserData<UserProfileData>().Worn(part));
        return look;
    }
    void Wear(ProfilePart part, const ItemSettingsID& item) override
    {
        if (!Owns(part, item) || std::exchange(UserData<UserProfileData>().Worn(part), item) == item)
            return;
        UserData<UserProfileData>().Save();
        if (part == ProfilePart::Icon)
            Messages::Publish(ProfileMessages::CHANGE_PROFILE_PICTURE);
        TellAnalytics(part, item.ToString());
        Changed.tell();
    }

    std::vector<ItemSettingsID> GetAll(ProfilePart part) const override { return Shelf(part).Items; }
    bool Owns(ProfilePart part, const ItemSettingsID& item) const override
    {
        return Shelf(part).Wardrobe.Owns(item);
    }
    bool IsNew(ProfilePart part, const ItemSettingsID& item) const override
    {
        return item != Shelf(part).Default && (Owns(part, item) || IsAddedLater(item))
            && std::ranges::find(UserData<UserProfileData>().m_Seen, item)
            == UserData<UserProfileData>().m_Seen.end();
    }
    void SetSeen(const ItemSettingsID& item) override
    {
        auto& data = UserData<UserProfileData>();
        if (std::ranges::find(data.m_Seen, item) != data.m_Seen.end())
            return;
        data.m_Seen.push_back(item);
        data.MarkAsDirty();
        Changed.tell();
    }

private:
    struct ProfileShelf {
        ItemSettingsID Default; // everybody has it
        std::vector<ItemSettingsID> Items;
        Corvane::Wardrobe<ItemSettingsID> Wardrobe;
    };
    const ProfileShelf& Shelf(ProfilePart part) const { return m_Shelves[static_cast<size_t>(part)]; }

    /// What was on offer from the player's start on is no news until he owns it: there would be dozens.
    bool IsAddedLater(const ItemSettingsID& item) const
    {
        const auto& look = dynamic_cast<const AvatarItemSettings&>(*item.GetSettings());
        const eng::DateTime added = look.m_EnabledSince.value_or(look.m_DateAdded);
        const auto& time = Service<ITimeService>();
        return added > time.FirstStartTimeUtc() && added <= time.UtcNow();
    }

    void TellAnalytics(ProfilePart part, const std::string& item) const
    {
        constexpr void (IAnalyticGameService::* events[])(std::string_view)
            = {&IAnalyticGameService::EquipAvatar, &IAnalyticGameService::EquipAvatarFrame,
                &IAnalyticGameService::EquipNameFrame, &IAnalyticGameService::EquipNameTextColor};
        (Service<IAnalyticGameService>().*events[static_cast<size_t>(part)])(item);
    }

    template <class Collection> void Fill(ProfilePart part, IContext& context)
    {
        const auto& all = Settings<Collection>();
        ProfileShelf& shelf = m_Shelves[static_cast<size_t>(part)];
        shelf.Default = ItemSettingsID(all.Default.GetGuid());
        for (const auto& id : all.GetEnabledSettingIds())
            shelf.Items.emplace_back(id.GetGuid());
        std::vector<Wardrobe<ItemSettingsID>::Piece> pieces{{shelf.Default}}; // it stands in for what is lost
        for (const auto& id : all.GetAllSettingIds())
            if (const ItemSettingsID item(id.GetGuid()); item != shelf.Default)
                pieces.push_back({item, item});
        shelf.Wardrobe.Open(context, std::move(pieces));
        shelf.Wardrobe.Gained.add({this, &UserProfileService::OnGained});
        shelf.Wardrobe.Lost.add({this, &UserProfileService::OnLost});
    }
    void OnGained(const ItemSettingsID& item) // news once more, though it was looked at while on offer
    {
        auto& data = UserData<UserProfileData>();
        if (std::erase(data.m_Seen, item) > 0)
            data.MarkAsDirty();
        Changed.tell();
    }
    void OnLost(const ItemSettingsID&) { Changed.tell(); }

    std::array<ProfileShelf, AllProfileParts.size()> m_Shelves;
};

const RegisterService<UserProfileService> Registered;

} // namespace
} // namespace Corvane
