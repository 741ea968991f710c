#pragma once

#include "core/Messages.h"
#include "inventory/IItemSettings.h"

#include <array>

namespace Corvane {

/// What players wear beside their name.
ENUMERATION(ProfilePart, Icon, AvatarFrame, NameFrame, NameTextColor)
constexpr std::array AllProfileParts{
    ProfilePart::Icon, ProfilePart::AvatarFrame, ProfilePart::NameFrame, ProfilePart::NameTextColor};

/// One of each part: how somebody looks to others.
class ProfileLook {
public:
    ItemSettingsID& operator[](ProfilePart part) { return m_Items[static_cast<size_t>(part)]; }
    const ItemSettingsID& operator[](ProfilePart part) const { return m_Items[static_cast<size_t>(part)]; }

private:
    std::array<ItemSettingsID, AllProfileParts.size()> m_Items;
};

/// Who the player is to others. The saved profile changes only through it.
class IUserProfileService : public virtual Locatable {
public:
    eng::Notice<> Changed; // the name, the look, or what there is to wear

    virtual std::string GetPlayerName() const = 0; // as typed: show it raw. A default one until then
    virtual void SetPlayerName(const std::string& name) = 0; // empty: the default one again

    virtual ProfileLook GetLook() const = 0; // only what the player owns: defaults stand in for the rest
    virtual void Wear(ProfilePart part, const ItemSettingsID& item) = 0;
    virtual std::vector<ItemSettingsID> GetAll(ProfilePart part) const = 0; // owned or not, in order
    virtual bool Owns(ProfilePart part, const ItemSettingsID& item) const = 0;

    // Owned, or on offer only since the player's start, but not looked at yet.
    virtual bool IsNew(ProfilePart part, const ItemSettingsID& item) const = 0;
    virtual void SetSeen(const ItemSettingsID& item) = 0;
    int CountNew(ProfilePart part) const
    {
        return static_cast<int>(std::ranges::count_if(
            GetAll(part), [&](const ItemSettingsID& item) { return IsNew(part, item); }));
    }
    bool HasNew() const
    {
        return std::ranges::any_of(AllProfileParts, [this](ProfilePart part) { return CountNew(part) > 0; });
    }
};

namespace ProfileMessages {
inline const MessageChannel<> CHANGE_NAME("CHANGE_NAME", 44);
inline const MessageChannel<> CHANGE_PROFILE_PICTURE("CHANGE_PROFILE_PICTURE", 45);
} // namespace ProfileMessages

} // namespace Corvane
