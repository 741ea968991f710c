#include "castle/wall/CastleSkillService.h"

#include "castle/wall/CastleCommonSetting.h"
#include "castle/wall/CastleSkillSetting.h"
#include "castle/wall/WallData.h"
#include "engine/text/Texts.h"
#include "framework/RegisterService.h"
#include "inventory/IInventoryController.h"
#include "inventory/Invest.h"
#include "quests/IUserLevelService.h"
#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

const RegisterService<CastleSkillService> Registered;

const NeededMembers<CastleSkillSetting> Needed{"m_Icon", "m_SkillName", "m_SkillDescription", "Price"};
const CheckedClass<CastleSkillSetting> Checked([](const CastleSkillSetting& skill) {
    return skill.Attributes.Sid.IsEmpty() ? Mistakes{"makes nothing stronger: its Attributes name none"}
                                          : Mistakes();
});

} // namespace

void CastleSkillService::OnStart(IContext& context)
{
    m_Skills = context.Settings().Require<CastleSkillSettingCollection>();
    m_CastleData = context.UserData().Require<WallData>();
    DropDoubles(m_CastleData->m_CastleSkillData);
    Unlock(m_CastleData->m_Levels.Castle); // those that came with an update
}

std::vector<CastleSkillSettingId> CastleSkillService::GetAllSkills() const
{
    return m_Skills->GetAllSettingIds();
}

SkillLook CastleSkillService::GetLook(const eng::Guid& skill) const
{
    const CastleSkillSettingId id(skill);
    const CastleSkillData& record = RecordOf(m_CastleData->m_CastleSkillData, &CastleSkillData::Setting, id);
    const ItemList price{id->GetPrice(record.Level())};
    return {.Icon = id->m_Icon,
        .Name = id->m_SkillName.GetTranslation(),
        .Now = record.Level() > 0 ? id->Fill(id->m_SkillDescription, record.Level())
                                  : eng::translate("CASTLE_SKILL_NOTHING_YET"),
        .Next = id->Fill(id->m_SkillDescription, record.Level() + 1),
        .ValueIcon = id->m_ValueIcon,
        .Value = id->Fill(id->m_ValueText, record.Level()),
        .Level = record.Level(),
        .UnlockLevel = id->m_UnlockLevel,
        .IsUnlocked = record.Unlocked(),
        .Price = price,
        .CanPay = Service<IInventoryController>().HasEnoughItems(price)};
}

bool CastleSkillService::Upgrade(const eng::Guid& skill)
{
    const CastleSkillSettingId id(skill);
    const int level = RecordOf(m_CastleData->m_CastleSkillData, &CastleSkillData::Setting, id).Level();
    const auto rise = [&]() -> std::vector<Upgraded> {
        ChangeRecordOf(m_CastleData->m_CastleSkillData, &CastleSkillData::Setting, id).State.Level
            = level + 1;
        m_CastleData->Save();
        return {{UpgradeType::CASTLE_SKILL, id->GetName(), level + 1}};
    };
    if (!Invest(Context(), {id->GetPrice(level)}, {"upgrades", "castle"}, rise))
        return false;
    Changed.tell();
    return true;
}

void CastleSkillService::Unlock(int castleLevel)
{
    for (const CastleSkillSettingId& skill : GetAllSkills())
        if (skill->m_UnlockLevel <= castleLevel)
            ChangeRecordOf(m_CastleData->m_CastleSkillData, &CastleSkillData::Setting, skill).State.IsUnlocked
                = 1;
}

bool CastleSkillService::AreSkillsUnlocked() const
{
    return IsTrue(Settings<CastleCommonSetting>().m_SkillUnlockCondition.get(), Context());
}

void CastleSkillService::AddAttributes(IRegisterGroupAttributes& player) const
{
    const int playerLevel = Service<IUserLevelService>().GetLevel();
    for (const CastleSkillData& skill : Known(m_CastleData->m_CastleSkillData, &CastleSkillData::Setting))
        if (skill.Level() > 0)
            player.RegisterGroupAttributes(
                skill.Setting->AttributeGroupId, {skill.Setting->GetAttribute(skill.Level())}, playerLevel);
}

} // namespace Corvane
