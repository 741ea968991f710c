#include "abilities/attributes/AttributeSystemService.h"
#include "abilities/attributes/IAttributeSource.h"
#include "battle/BattleMessages.h"
#include "battle/GameplayCommonSetting.h"
#include "cards/CardMessages.h"
#include "cards/IGameAttributeProviderService.h"
#include "framework/IActivate.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"

namespace Corvane {
namespace {

/// Sums up what the player owns, one provider for each group, for the battle and for the player's power.
class GameAttributeProviderService final : public IGameAttributeProviderService,
                                           public IStarteableWithContext,
                                           public IActivate,
                                           public UsesContext,
                                           private IRegisterGroupAttributes {
public:
    void OnStart(IContext&) override
    {
        Messages::Subscribe(BattleMessages::BATTLE_STARTED, {this, &GameAttributeProviderService::OnBattle});
    }
    eng::Task<> SetupBeforeActivate(const DependencyLocator&) override
    {
        m_AreSourcesStarted = true;
        RebuildAttributeProviders();
        return eng::finished();
    }
    void Activate() override { }

    int64_t GetPlayerCharacterPower() const override { return m_CharacterPower; }

    void RebuildAttributeProviders() override
    {
        if (!m_AreSourcesStarted || m_IsRebuilding) // a source may ask for it while it answers
            return;
        m_IsRebuilding = true;
        Forget();
        for (const IAttributeSource* source : Services().GetAll<IAttributeSource>())
            eng::guard(nullptr, [&] { source->AddAttributes(*this); }); // the others count all the same
        for (const auto& [group, provider] : m_AttributeProviders)
            Service<AttributeSystemService>().RegisterProvider(provider);
        m_IsRebuilding = false;

        const int64_t power = ComputePower();
        if (power == m_CharacterPower)
            return;
        m_CharacterPower = power;
        Messages::Publish(CardMessages::CHARACTER_POWER, power);
    }

private:
    void OnBattle(StageDifficulty) { RebuildAttributeProviders(); }

    void RegisterGroupAttributes(
        const AttributeGroupId& group, const ItemAttributes& attributes, int level) override
    {
        if (!group.IsValid())
            return;
        const auto [place, isNew] = m_AttributeProviders.try_emplace(group);
        if (isNew)
            place->second.Initialize(group);
        for (const ItemAttribute& attribute : attributes)
            place->second.RegisterAttribute(*attribute.Sid, attribute.V, level);
    }

    void Forget()
    {
        for (const auto& [group, provider] : m_AttributeProviders)
            Service<AttributeSystemService>().UnRegisterProvider(provider);
        m_AttributeProviders.clear();
    }

    int64_t ComputePower() const
    {
        const auto& common = Settings<GameplayCommonSetting>();
        return common.PlayerAttackAttributeId.IsValid()
            ? eng::nearest(Service<AttributeSystemService>().GetGroupsAttributePower(
                  *common.PlayerAttackAttributeId.GetSettings(), {common.PlayerGroupId}))
            : 0;
    }

    bool m_AreSourcesStarted = false;
    std::unordered_map<AttributeGroupId, AttributeProvider> m_AttributeProviders;
    int64_t m_CharacterPower = 0;
    bool m_IsRebuilding = false;
};

const RegisterService<GameAttributeProviderService> Registered;

} // namespace
} // namespace Corvane
