#pragma once

#include "TestGame.h"
#include "abilities/bonus/BonusAbilityAttributes.h"
#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/BonusAbilitySpawnUnit.h"
#include "abilities/bonus/ICardEffects.h"
#include "abilities/bonus/ICardForecast.h"
#include "abilities/bonus/RollBehaviour.h"
#include "abilities/loot/RollTableSettings.h"
#include "engine/text/Texts.h"
#include "framework/RegisterService.h"

namespace Corvane {

/// Stands in for the battlefield: writes down what cards do to it.
struct SeenEffects final : ICardEffects {
    std::string Seen;
    bool Fails = false;
    eng::Guid Absent; // the one unit that doesn't stand on the field

    eng::Task<> SpawnUnit(UnitSettingId unit, AttributeSettingId) override
    {
        if (Fails)
            throw eng::Error(eng::ErrorKind::InvalidState, "no such body");
        Seen += unit->GetName() + " ";
        co_return;
    }
    eng::Task<> LoadAttack(AttackActionSettingId) override { return eng::finished(); }
    eng::Task<> HitWall(AttackActionSettingId) override { return eng::finished(); }
    bool IsOnField(const UnitSettingId& unit) const override { return unit.GetGuid() != Absent; }
    void BonusesChanged(const eng::Guid&) override { Seen += "better "; }
};

/// Stands in for what a battle makes of cards: the test names those for whom nothing is left to do.
struct KnownForecast final : ICardForecast {
    BonusAbilities Idle;

    ItemAttributes GetEffects(const BonusAbilitySetting&) const override { return {}; }
    bool CanAdd(const BonusAbilitySetting&) const override { return true; }
    bool IsIdle(const BonusAbilitySetting& card) const override
    {
        return std::ranges::find(Idle, BonusAbilitySettingId(card)) != Idle.end();
    }
    CardPromise GetPromise(const BonusAbilitySetting&) const override { return {}; }
    std::string Describe(const BonusAbilitySetting&) const override { return ""; }
    double GetShare(const BonusAbilitySetting&) const override { return 0; }
};

/// A run's cards without a run: the test makes the units and the cards.
struct CardFixture : testing::Test {
    CardFixture()
    {
        Scene.SetSettings(&Game.Context.Settings());
        Scene.SetUserData(&Game.Context.UserData());
        Scene.SetServices(&m_Services);
        Waves.DefaultRollTable = AddTable("All cards");
    }
    ~CardFixture() override
    {
        if (m_IsStarted)
            m_Services.DeInitialize();
    }

    RollTableSetting& AddTable(const char* name) // of all cards
    {
        auto& table = Game.Add<RollTableSetting>(name);
        RollGroup& group = table.m_Groups.emplace_back();
        group.m_CommonRules = Game.Add<CommonRollRulesSetting>(std::string(name) + ": no rules");
        group.m_GenericItems.Items.emplace_back().Group = Game.Settings<BonusAbilitySettingCollection>();
        return table;
    }
    BaseUnitSetting& AddUnit(const char* name, UnitCardType type = UnitCardType::Hero)
    {
        auto& unit = Game.Add<BaseUnitSetting>(name);
        unit.m_CardType = type;
        return unit;
    }
    template <class T> T& AddCard(const char* name, const BaseUnitSetting& unit)
    {
        auto& card = SettingsManager::Add<T>(name, Game.Settings<BonusAbilitySettingCollection>());
        card.m_Unit = unit;
        return card;
    }

    BonusAbilityService& Cards()
    {
        if (!std::exchange(m_IsStarted, true)) {
            Game.Start();
            for (Locatable* service : Game.Context.Services().GetAllBase())
                m_Services.DependencyLocator::Register(*service);
            m_Services.DependencyLocator::Register(Effects);
            m_Services.DependencyLocator::Register(Forecast);
            ServiceFactory services;
            constexpr std::string_view Rows[] = {"BonusAbilityService"};
            AddServices(Rows, services);
            m_Services.Register(std::move(services));
            Game.Run(m_Services.Initialize());
            Game.Run(m_Services.Start());
        }
        return Scene.Service<BonusAbilityService>();
    }
    BonusAbilities Offer() { return Cards().GetRollBehaviour()->MakeRoll()->RolledItems; }
    void Take(const BonusAbilitySetting& card) { Game.Run(Cards().TakeCard(card)); }
    static std::string Names(const BonusAbilities& cards) // in the order of the alphabet
    {
        std::vector<std::string> names;
        for (const BonusAbilitySettingId& card : cards)
            names.push_back(card->GetName());
        std::ranges::sort(names);
        std::string text;
        for (const std::string& name : names)
            text += (text.empty() ? "" : " ") + name;
        return text;
    }

    TestGame Game;
    Context Scene;
    SeenEffects Effects;
    KnownForecast Forecast;
    BasicBonusRollBehaviourSetting& Waves = Game.Add<BasicBonusRollBehaviourSetting>("Waves");

private:
    DependencyManager m_Services{Scene};
    bool m_IsStarted = false;
};

} // namespace Corvane
