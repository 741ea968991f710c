#include "ads/IAnalyticGameService.h"
#include "cards/AvatarItemSettings.h"
#include "core/Lifecycle.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "inventory/IInventoryController.h"
#include "quests/profile/UserProfileData.h"
#include "userdata/PlayerSettings.h"

namespace Corvane {
namespace {

class UserProfileService final : public IUserProfileService,
                                 public IStarteableWithContext,
                                 public UsesContext {
public:
    void OnStart(IContext& context) override
    {
        m_Shelves = {Fill<PlayerIconSettingCollection>(context), Fill<AvatarFrameSettingCollection>(context),
            Fill<NameFrameSettingCollection>(context), Fill<NameTextColorSettingCollection>(context)};
        Service<IInventoryController>().RegisterAnyItemChange({this, &UserProfileService::OnItemChanged});
    }
    void OnFinish(IContext&) override
    {
        Service<IInventoryController>().UnRegisterAnyItemChange({this, &UserProfileService::OnItemChanged});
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
        for (const ProfilePart part : AllProfileParts) {
            const ItemSettingsID& worn = UserData<UserProfileData>().Worn(part);
            look[part] = worn.IsValid(Report::Silent) && Owns(part, worn) ? worn : Shelf(part).Default;
        }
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
        return item == Shelf(part).Default || Service<IInventoryController>().GetItemsCountByID(item) > 0;
    }
    bool IsNew(ProfilePart part, const ItemSettingsID& item) const override
    {
        return item != Shelf(part).Default && Owns(part, item)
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
    };
    const ProfileShelf& Shelf(ProfilePart part) const { return m_Shelves[static_cast<size_t>(part)]; }

    void TellAnalytics(ProfilePart part, const std::string& item) const
    {
        constexpr void (IAnalyticGameService::* events[])(std::string_view)
            = {&IAnalyticGameService::EquipAvatar, &IAnalyticGameService::EquipAvatarFrame,
                &IAnalyticGameService::EquipNameFrame, &IAnalyticGameService::EquipNameTextColor};
        (Service<IAnalyticGameService>().*events[static_cast<size_t>(part)])(item);
    }

    template <class Collection> static ProfileShelf Fill(IContext& context)
    {
        const auto& all = *context.Settings().Require<Collection>();
        ProfileShelf shelf{ItemSettingsID(all.Default.GetGuid()), {}};
        for (const auto& id : all.GetEnabledSettingIds())
            shelf.Items.emplace_back(id.GetGuid());
        return shelf;
    }

    void OnItemChanged(const ItemPointer& item, ItemChangeStatus, int)
    {
        if (std::ranges::any_of(m_Shelves, [&](const ProfileShelf& shelf) {
                return std::ranges::find(shelf.Items, item->GetSettingsID()) != shelf.Items.end();
            }))
            Changed.tell();
    }

    std::array<ProfileShelf, AllProfileParts.size()> m_Shelves;
};

const RegisterService<UserProfileService> Registered;

} // namespace
} // namespace Corvane
