#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/run/BattleInformationService.h"
#include "battle/run/GameplayService.h"
#include "battle/run/MatchData.h"
#include "cards/BaseUnitSetting.h"
#include "cards/CharacterSetting.h"
#include "castle/wall/WallSkinSetting.h"
#include "core/ui/ImageExtensions.h"
#include "core/ui/TextHandler.h"
#include "engine/text/PlayerFormat.h"
#include "framework/IContext.h"
#include "ui/flyovers/FlyOverDamageFormatter.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/ProgressBarWidget.h"

namespace Corvane {

/// What one unit, the wall or its commander did.
class HeroBattleDetailsWidget final : public ScreenWidget {
    DESCRIBED(HeroBattleDetailsWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_Name);
    FIELD(eng::Handle<eng::Object>, m_LevelGroup); // of heroes and weapons
    FIELD(eng::Handle<TextHandler>, m_Level);
    FIELD(eng::Handle<TextHandler>, m_Damage);
    FIELD(eng::Handle<TextHandler>, m_DamagePerSecond);
    FIELD(LocalizedTermId, m_DamagePerSecondText); // {0}: the number
    FIELD(eng::Handle<ProgressBarWidget>, m_Share); // of what the best one did

public:
    void Show(const BattleDamageEntry& entry, int64_t most)
    {
        if (!entry.Unit.IsEmpty())
            ShowWho(entry.Unit->ItemName.GetTranslation(), entry.Unit->GetSprite());
        else if (!entry.Wall.IsEmpty())
            ShowWho(entry.Wall->m_WallName.GetTranslation(), entry.Wall->m_WallIconSmall);
        else
            ShowWho(entry.Character->ItemName.GetTranslation(), entry.Character->m_MainSprite);
        const bool rises = !entry.Unit.IsEmpty() && entry.Unit->m_CardType != UnitCardType::Trap;
        m_LevelGroup->setActive(rises);
        m_Level->SetText(std::to_string(entry.Level));
        m_Damage->SetText(FlyOverDamageFormatter::Format(entry.TotalDamage));
        m_DamagePerSecond->SetText(m_DamagePerSecondText.GetTranslationFormatted(
            FlyOverDamageFormatter::Format(static_cast<int64_t>(entry.Dps))));
        m_Share->SetFillAmount(static_cast<float>(entry.TotalDamage) / static_cast<float>(most));
    }

private:
    void ShowWho(std::string name, const eng::AssetAddress& picture)
    {
        m_Name->SetText(std::move(name));
        eng::detach(LoadSprite(m_Icon, picture));
    }
};

/// How the battle goes, or went, and who did how much of it. Any screen over a battle opens it.
class BattleDetailsScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(BattleDetailsScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_CastleHealth);
    FIELD(eng::Handle<TextHandler>, m_EnemiesKilled);
    FIELD(eng::Handle<TextHandler>, m_GameTime);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<HeroBattleDetailsWidget>, m_Row); // the first child of the content
    FIELD(eng::Handle<eng::Object>, m_NothingYet); // while nobody has hit

    const BattleInformationService* m_Information = nullptr;
    const GameplayService* m_Gameplay = nullptr;
    const WallDefendedBase* m_Wall = nullptr;

    void Initialize(IContext& context) override
    {
        m_Information = context.Services().Get<BattleInformationService>();
        m_Gameplay = context.Services().Get<GameplayService>();
        m_Wall = context.Services().Get<WallDefendedBase>();
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        std::vector<BattleDamageEntry> entries;
        if (m_Information && m_Gameplay && m_Wall) { // otherwise there is no battle
            const MatchData* match = m_Gameplay->GetMatchData();
            const bool isOver = match && match->IsOver(); // then the wall has gone
            m_CastleHealth->SetText(eng::countForPlayer(isOver ? match->Health : m_Wall->GetCurrentHealth())
                + " / " + eng::countForPlayer(isOver ? match->MaxHealth : m_Wall->GetMaxHealth()));
            m_EnemiesKilled->SetText(eng::countForPlayer(m_Information->GetCombatTotals().EnemiesDefeated));
            const int seconds = m_Gameplay->GetGameDuration();
            m_GameTime->SetText(eng::format("{0:00}:{1:00}", seconds / 60, seconds % 60));
            entries = m_Information->GetSortedDamageInfo();
        }
        std::erase_if(entries, [](const BattleDamageEntry& entry) { return entry.TotalDamage <= 0; });
        std::ranges::sort(entries, std::ranges::greater(), &BattleDamageEntry::TotalDamage);
        m_NothingYet->setActive(entries.empty());
        const auto rows = PopulateChildWidgets(*m_Content, *m_Row, entries.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < rows.size(); ++i)
            rows[i]->Show(entries[i], entries.front().TotalDamage);
        return eng::finished();
    }
};

} // namespace Corvane
