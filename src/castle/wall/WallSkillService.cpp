#include "castle/wall/WallSkillService.h"

#include "castle/IWallService.h"
#include "castle/wall/OpeningBadge.h"
#include "castle/wall/WallCommonSetting.h"
#include "castle/wall/WallData.h"
#include "castle/wall/WallSkinService.h"
#include "framework/RegisterService.h"
#include "inventory/IInventoryController.h"
#include "inventory/Invest.h"

namespace Corvane {

namespace {

const RegisterService<WallSkillService> Registered;

std::string Fill(const LocalizedTermId& text, const WallSkillSetting& skill, int level)
{
    std::vector<std::string> powers;
    for (const ItemAttribute& attribute : skill.GetItemAttributeSetup(level).m_Attributes)
        powers.push_back(
            attribute.Sid->FormatData(attribute.Sid->GetDisplayPower(attribute.V), 1, {.OnlyValue = true}));
    if (powers.empty())
        return text.GetTranslation();
    return text.Fill(std::vector<eng::FormatValue>(powers.begin(), powers.end()));
}

} // namespace

void WallSkillService::OnStart(IContext& context)
{
    m_Common = context.Settings().Require<WallCommonSetting>();
    m_Skills = context.Settings().Require<WallSkillSettingCollection>();
    m_WallData = context.UserData().Require<WallData>();
    DropDoubles(m_WallData->m_WallSkillData);
}

std::vector<WallSkillSettingId> WallSkillService::GetAllSkills() const
{
    return m_Skills->GetAllSettingIds();
}

int WallSkillService::GetSkillLevel(const WallSkillSettingId& skill) const
{
    return RecordOf(m_WallData->m_WallSkillData, &WallSkillData::Setting, skill).Level();
}

SkillLook WallSkillService::GetLook(const eng::Guid& skill) const
{
    const WallSkillSettingId id(skill);
    const int level = GetSkillLevel(id);
    SkillLook look;
    look.Icon = id->m_Icon;
    look.Name = id->m_SkillName.GetTranslation();
    look.Now = Fill(id->m_SkillDescription, *id, level);
    look.Next = Fill(id->m_SkillDescription, *id, level + 1);
    look.ValueIcon = id->m_ValueIcon;
    look.Value = Fill(id->m_ValueText, *id, level);
    look.Level = level;
    look.UnlockLevel = id->m_UnlockLevel;
    look.IsUnlocked = id->IsSkillUnlocked(m_WallData->m_Levels.Wall);
    if (level < id->GetSkillMaxLevel())
        look.Price = {id->GetPrice(level)};
    look.CanPay = !look.Price.empty() && Service<IInventoryController>().HasEnoughItems(look.Price);
    look.Needs = DescribeMissingWall(id);
    return look;
}

std::string WallSkillService::DescribeMissingWall(const WallSkillSettingId& skill) const
{
    const auto& walls = Service<WallSkinService>();
    std::string missing;
    for (const WallSkinSettingsId& wall : walls.GetWallSkins()) {
        if (std::ranges::count(wall->m_SkillSettingIds, skill) == 0)
            continue;
        if (walls.IsWallPurchased(wall))
            return {};
        if (missing.empty())
            missing = LocalizedTermId("WALL_SKILL_NEEDS")
                          .GetTranslationFormatted(wall->m_WallName.GetTranslation());
    }
    return missing;
}

bool WallSkillService::Upgrade(const eng::Guid& skill)
{
    const SkillLook look = GetLook(skill);
    const WallSkillSettingId id(skill);
    const auto rise = [&]() -> std::vector<Upgraded> {
        ChangeRecordOf(m_WallData->m_WallSkillData, &WallSkillData::Setting, id).State.Level = look.Level + 1;
        m_WallData->Save();
        return {{UpgradeType::WALL_SKILL, id->GetName(), look.Level + 1}};
    };
    if (look.Price.empty() || !look.Needs.empty()
        || !Invest(Context(), look.Price, {"upgrades", "wall"}, rise))
        return false;
    Changed.tell();
    return true;
}

bool WallSkillService::AreSkillsUnlocked() const
{
    return IsTrue(m_Common->m_SkillUnlockCondition.get(), Context());
}

void WallSkillService::UpdateBetweenRuns()
{
    if (GiveOpeningBadge(Context(), m_Common->m_SkillUnlockCondition.get(),
            m_Common->m_SkinsUnlockedNotificationID, m_WallData->m_Levels.WallBadgeWasGiven))
        m_WallData->Save();
}

// --- what they bring

template <class Call>
void WallSkillService::ForEachActiveSkill(const WallSkinSettingsId& skin, int wallLevel, Call&& call) const
{
    for (const WallSkillSettingId& id : skin->m_SkillSettingIds)
        if (id->IsSkillUnlocked(wallLevel))
            call(id->GetItemAttributeSetup(GetSkillLevel(id)));
}

ItemAttributes WallSkillService::GetAttributes(const WallSkinSettingsId& skin, int wallLevel) const
{
    ItemAttributes attributes;
    ForEachActiveSkill(skin, wallLevel, [&](const WallSkillTierSetup& tier) {
        if (tier.m_UWA)
            attributes.insert(attributes.end(), tier.m_Attributes.begin(), tier.m_Attributes.end());
    });
    return attributes;
}

std::vector<BasicAttributeProviderSetting> WallSkillService::GetGroupAttributes(
    const WallSkinSettingsId& skin, int wallLevel) const
{
    std::vector<BasicAttributeProviderSetting> groups;
    ForEachActiveSkill(skin, wallLevel, [&](const WallSkillTierSetup& tier) {
        if (!tier.m_UWA)
            groups.push_back({tier.AttrGroupId, tier.m_Attributes});
    });
    return groups;
}

void WallSkillService::AddAttributes(IRegisterGroupAttributes& player) const
{
    const int level = m_WallData->m_Levels.Wall;
    if (const WallSkinSettingsId worn = Service<IWallService>().GetEquipped(); !worn.IsEmpty())
        for (const BasicAttributeProviderSetting& skill : GetGroupAttributes(worn, level))
            player.RegisterGroupAttributes(skill, level);
}

std::vector<WallAttackSetup> WallSkillService::GetAttacks(const WallSkinSettingsId& skin, int wallLevel) const
{
    std::vector<WallAttackSetup> attacks;
    for (const WallSkillSettingId& id : skin->m_SkillSettingIds)
        if (id->m_HasAttack && id->IsSkillUnlocked(wallLevel))
            attacks.push_back({id->m_AttackSetup.AttackActionId, id});
    return attacks;
}

} // namespace Corvane
