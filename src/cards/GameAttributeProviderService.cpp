#include "abilities/attributes/AttributeSystemService.h"
#include "abilities/attributes/IAttributeSource.h"
#include "battle/BattleMessages.h"
#include "battle/GameplayCommonSetting.h"
#include "cards/CardMessages.h"
#include "cards/IGameAttributeProviderService.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"

namespace Corvane {
namespace {

/// Sums up what the player owns, one provider for each group, for the battle and for the player's power.
class GameAttributeProviderService final : public IGameAttributeProviderService,
                                           public IInitializeWithContext,
                                           public IStarteableWithContext,
                                           private IRegisterGroupAttributes {
public:
    void Initialize(IContext& context) override
    {
        m_AttributeSystemService = context.Services().Require<AttributeSystemService>();
    }

    void OnStart(IContext& context) override
    {
        m_Context = &context;
        Messages::Subscribe(BattleMessages::BATTLE_STARTED, {this, &GameAttributeProviderService::OnBattle});
        RebuildAttributeProviders();
    }

    void OnFinish(IContext&) override
    {
        Messages::Unsubscribe(
            BattleMessages::BATTLE_STARTED, {this, &GameAttributeProviderService::OnBattle});
        Forget();
    }

    int64_t GetPlayerCharacterPower() const override { return m_CharacterPower; }

    void RebuildAttributeProviders() override
    {
        if (!m_Context || m_IsRebuilding) // a source may ask for it while it answers
            return;
        m_IsRebuilding = true;
        Forget();
        for (const IAttributeSource* source : m_Context->Services().GetAll<IAttributeSource>())
            eng::guard(nullptr, [&] { source->AddAttributes(*this); }); // the others count all the same
        for (const auto& [group, provider] : m_AttributeProviders)
            m_AttributeSystemService->RegisterProvider(provider);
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
            place->second.RegisterAttribute(*attribute.Sid.operator->(), attribute.V, level);
    }

    void Forget()
    {
        for (const auto& [group, provider] : m_AttributeProviders)
            m_AttributeSystemService->UnRegisterProvider(provider);
        m_AttributeProviders.clear();
    }

    int64_t ComputePower() const
    {
        const auto& common = *m_Context->Settings().Require<GameplayCommonSetting>();
        return common.PlayerAttackAttributeId.IsValid()
            ? eng::nearest(m_AttributeSystemService->GetGroupsAttributePower(
                  *common.PlayerAttackAttributeId.GetSettings(), {common.PlayerGroupId}))
            : 0;
    }

    AttributeSystemService* m_AttributeSystemService = nullptr;
    IContext* m_Context = nullptr; // none before the start
    std::unordered_map<AttributeGroupId, AttributeProvider> m_AttributeProviders;
    int64_t m_CharacterPower = 0;
    bool m_IsRebuilding = false;
};

const RegisterService<GameAttributeProviderService> Registered;

} // namespace
} // namespace Corvane
