#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/CardTarget.h"
#include "abilities/bonus/screens/BonusAbilityItemWidget.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/hud/Mistake.h"
#include "battle/run/BattleInformationService.h"
#include "battle/run/GameplayService.h"
#include "battle/run/MatchData.h"
#include "cards/BaseUnitSetting.h"
#include "cards/CharacterSetting.h"
#include "castle/IWallService.h"
#include "core/ui/ImageExtensions.h"
#include "core/ui/TextHandler.h"
#include "engine/text/PlayerFormat.h"
#include "framework/IContext.h"
#include "ui/flyovers/FlyOverDamageFormatter.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/ProgressBarWidget.h"

namespace Corvane {

/// What one unit, the wall or its commander did, and the cards that made them better. Or cards for many.
class HeroBattleDetailsWidget final : public ScreenWidget {
    DESCRIBED(HeroBattleDetailsWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_Name);
    FIELD(eng::Handle<eng::Object>, m_LevelGroup); // of heroes and weapons
    FIELD(eng::Handle<TextHandler>, m_Level);
    FIELD(eng::Handle<eng::Object>, m_DoneGroup); // of one fighter: the next four
    FIELD(eng::Handle<TextHandler>, m_Damage);
    FIELD(eng::Handle<TextHandler>, m_DamagePerSecond);
    FIELD(LocalizedTermId, m_DamagePerSecondText); // {0}: the number
    FIELD(eng::Handle<ProgressBarWidget>, m_Share); // of what the best one did
    FIELD(LocalizedTermId, m_OfWallText); // {0}: a trap that came with the wall
    FIELD(LocalizedTermId, m_LeaderText); // {0}: who leads; cards only speak of "your leader"
    FIELD(LocalizedTermId, m_ShootingWallText); // tells why a wall that nobody has touched did damage
    FIELD(eng::Handle<TextHandler>, m_Many); // whom the cards are for that no single fighter has
    FIELD(eng::Handle<eng::Object>, m_Cards);
    FIELD(eng::Handle<BonusAbilityItemWidget>, m_Card); // the first child of the cards

public:
    enum class Origin { Player, Wall };
    void Show(const BattleDamageEntry& entry, int64_t most, const BonusAbilities& cards, Origin origin)
    {
        ShowCards(cards);
        m_DoneGroup->setActive(true);
        m_Many->SetText("");
        if (!entry.Unit.IsEmpty())
            ShowWho(origin == Origin::Wall ? m_OfWallText.GetTranslationFormatted(entry.Unit->GetItemName())
                                           : entry.Unit->GetItemName(),
                entry.Unit->GetSprite());
        else if (!entry.Wall.IsEmpty())
            ShowWho((DoesWallShoot() ? m_ShootingWallText : entry.Wall->m_WallName).GetTranslation(),
                entry.Wall->m_WallIconSmall);
        else
            ShowWho(m_LeaderText.GetTranslationFormatted(entry.Character->ItemName.GetTranslation()),
                entry.Character->MainIcon);
        const bool rises = !entry.Unit.IsEmpty() && entry.Unit->m_CardType != UnitCardType::Trap;
        m_LevelGroup->setActive(rises && entry.Level > 1);
        m_Level->SetText(std::to_string(entry.Level));
        m_Damage->SetText(FlyOverDamageFormatter::Format(entry.TotalDamage));
        const int64_t rate = eng::nearest(static_cast<double>(entry.Dps));
        m_DamagePerSecond->SetText(rate < 1
                ? ""
                : m_DamagePerSecondText.GetTranslationFormatted(FlyOverDamageFormatter::Format(rate)));
        m_Share->SetFillAmount(
            static_cast<float>(entry.TotalDamage) / static_cast<float>(std::max<int64_t>(most, 1)));
    }

    void ShowMany(const BonusAbilities& cards)
    {
        ShowCards(cards);
        m_DoneGroup->setActive(false);
        m_LevelGroup->setActive(false);
        m_Many->SetText(cards.front()->GetBonusSubtitle());
        ShowWho(cards.front()->GetBonusTitle(), cards.front()->GetOwnerIcon());
    }

private:
    bool DoesWallShoot() const
    {
        const auto& wall = Service<IWallService>();
        return !wall.GetActiveWallSkillsForCurrentWall(wall.GetWallLevel()).empty();
    }

    void ShowCards(const BonusAbilities& cards)
    {
        m_Cards->setActive(!cards.empty());
        const auto items = PopulateChildWidgets(*m_Cards, *m_Card, cards.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < items.size(); ++i)
            items[i]->SetBonusAbility(*cards[i]);
    }

    void ShowWho(std::string name, const eng::AssetAddress& picture)
    {
        m_Name->SetText(std::move(name));
        eng::detach(LoadSprite(m_Icon, picture));
    }
};

/// How the battle goes, or went, who did how much of it, and with which cards. Any screen over a battle opens
/// it.
class BattleDetailsScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(BattleDetailsScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_CastleHealth);
    FIELD(eng::Handle<TextHandler>, m_EnemiesKilled);
    FIELD(eng::Handle<TextHandler>, m_GameTime);
    FIELD(eng::Handle<eng::Object>, m_AimGroup); // of who has aimed
    FIELD(eng::Handle<TextHandler>, m_Aim); // the share of aimed shots that had somebody before them
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<HeroBattleDetailsWidget>, m_Row); // the first child of the content
    FIELD(eng::Handle<eng::Object>, m_LessonsGroup); // of a lost battle
    FIELD(eng::Handle<TextHandler>, m_Lessons);
    FIELD(eng::Handle<eng::Object>, m_NothingYet); // while there are neither hits nor cards

    const BattleInformationService* m_Information = nullptr;
    const GameplayService* m_Gameplay = nullptr;
    const WallDefendedBase* m_Wall = nullptr;
    const BonusAbilityService* m_Cards = nullptr;

    struct Row {
        const BattleDamageEntry* Fighter; // none: the cards are for many
        BonusAbilities Cards;
    };

    void Initialize(IContext& context) override
    {
        m_Information = context.Services().Get<BattleInformationService>();
        m_Gameplay = context.Services().Get<GameplayService>();
        m_Wall = context.Services().Get<WallDefendedBase>();
        m_Cards = context.Services().Get<BonusAbilityService>();
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        std::vector<BattleDamageEntry> entries;
        std::string lessons;
        if (m_Information && m_Gameplay && m_Wall) { // otherwise there is no battle
            const MatchData* match = m_Gameplay->GetMatchData();
            const bool isOver = match && match->IsOver(); // then the wall has gone
            m_CastleHealth->SetText(eng::countForPlayer(isOver ? match->Health : m_Wall->GetCurrentHealth())
                + " / " + eng::countForPlayer(isOver ? match->MaxHealth : m_Wall->GetMaxHealth()));
            m_EnemiesKilled->SetText(eng::countForPlayer(m_Information->GetCombatTotals().EnemiesDefeated));
            if (isOver && match->WasWallLost())
                for (const std::string& lesson : GetLessons(Context(), *match))
                    lessons += (lessons.empty() ? "" : "\n") + lesson;
            const int seconds = m_Gameplay->GetGameDuration();
            m_GameTime->SetText(eng::format("{0:00}:{1:00}", seconds / 60, seconds % 60));
            const std::optional<double> aim = m_Information->GetAim();
            m_AimGroup->setActive(aim.has_value());
            m_Aim->SetText(eng::percentForPlayer(std::to_string(eng::nearestInt(100 * aim.value_or(0)))));
            entries = m_Information->GetSortedDamageInfo();
        }
        m_Lessons->SetText(lessons);
        m_LessonsGroup->setActive(!lessons.empty());
        // by design: not by damage a second, as its bars show all of it
        std::ranges::sort(entries, std::ranges::greater(), &BattleDamageEntry::TotalDamage);
        ShowRows(entries);
        return eng::finished();
    }

    void ShowRows(const std::vector<BattleDamageEntry>& entries)
    {
        BonusAbilities cards = GetCards();
        std::vector<Row> rows;
        for (const BattleDamageEntry& entry : entries) {
            Row row{
                &entry, TakeOut(cards, [&](const BonusAbilitySetting& card) { return IsFor(card, entry); })};
            const bool wasTaken = !entry.Unit.IsEmpty() && entry.Unit->m_CardType != UnitCardType::Weapon
                && !IsOfWall(entry.Unit);
            if (entry.TotalDamage > 0 || wasTaken || !row.Cards.empty())
                rows.push_back(std::move(row));
        }
        while (!cards.empty()) {
            const std::string title = cards.front()->GetBonusTitle();
            rows.push_back({nullptr, TakeOut(cards, [&](const BonusAbilitySetting& card) {
                                return card.GetBonusTitle() == title;
                            })});
        }
        m_NothingYet->setActive(rows.empty());
        const auto widgets = PopulateChildWidgets(*m_Content, *m_Row, rows.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < rows.size(); ++i)
            if (rows[i].Fighter)
                widgets[i]->Show(*rows[i].Fighter, entries.front().TotalDamage, rows[i].Cards,
                    IsOfWall(rows[i].Fighter->Unit) ? HeroBattleDetailsWidget::Origin::Wall
                                                    : HeroBattleDetailsWidget::Origin::Player);
            else
                widgets[i]->ShowMany(rows[i].Cards);
    }

    /// Traps that lay there from the start. Those that a card brought later count as the player's.
    bool IsOfWall(const UnitSettingId& unit) const
    {
        const auto brings = [&](const BonusAbilitySettingId& card) {
            return card->GetSettingType() == BonusAbilitySettingType::SpawnUnit && card->GetUnit() == unit;
        };
        return !unit.IsEmpty() && Service<IWallService>().GetEquipped()->m_SpawnTrapId == unit
            && !(m_Cards && std::ranges::any_of(m_Cards->GetRolledBonusAbilities(), brings));
    }

    /// Each once, without those that bring a hero or a weapon: he has a row.
    BonusAbilities GetCards() const
    {
        BonusAbilities cards;
        if (m_Cards)
            for (const BonusAbilitySettingId& card : m_Cards->GetRolledBonusAbilities())
                if ((card->GetSettingType() != BonusAbilitySettingType::SpawnUnit
                        || !card->UsesCardLevelProgression())
                    && std::ranges::find(cards, card) == cards.end())
                    cards.push_back(card);
        return cards;
    }

    static BonusAbilities TakeOut(BonusAbilities& cards, const auto& fits)
    {
        const auto isWanted = [&](const BonusAbilitySettingId& card) { return fits(*card); };
        BonusAbilities result;
        std::ranges::copy_if(cards, std::back_inserter(result), isWanted);
        std::erase_if(cards, isWanted);
        return result;
    }

    bool IsFor(const BonusAbilitySetting& card, const BattleDamageEntry& entry) const
    {
        if (!entry.Unit.IsEmpty())
            return card.GetUnit() == entry.Unit;
        if (!entry.Wall.IsEmpty())
            return GetTarget(Context(), card) == CardTarget::Wall;
        return GetTarget(Context(), card) == CardTarget::Leader;
    }
};

} // namespace Corvane
