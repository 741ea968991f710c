#include "events/leagues/Opponents.h"

#include "cards/AvatarItemSettings.h"
#include "framework/IContext.h"

#include <numeric>

namespace Corvane {

namespace {

/// No two opponents share a name as long as there are enough.
std::vector<std::string> DrawNames(
    const std::vector<std::string>& names, size_t count, eng::Generator& random)
{
    std::vector<std::string> drawn;
    std::vector<std::string> left;
    while (drawn.size() < count && !names.empty()) {
        if (left.empty()) {
            left = names;
            random.shuffle(left);
        }
        drawn.push_back(std::move(left.back()));
        left.pop_back();
    }
    drawn.resize(count);
    return drawn;
}

/// Common looks are seen more often than rare ones, and those that came after the board began not at all.
template <class T>
std::vector<ItemSettingsID> DrawLooks(
    const AvatarItemCollection<T>& collection, size_t count, eng::DateTime start, eng::Generator& random)
{
    struct Group {
        const AvatarTypeSettings* Type;
        std::vector<ItemSettingsID> Items;
    };
    std::vector<Group> groups;
    double sum = 0;
    for (const SettingsID<T>& id : collection.GetEnabledSettingIds()) {
        if (!id->IsAvailable || id->m_DateAdded > start || !id->m_GroupType.IsValid())
            continue;
        const AvatarTypeSettings* type = id->m_GroupType.GetSettings();
        auto group = std::ranges::find(groups, type, &Group::Type);
        if (group == groups.end()) {
            group = groups.insert(group, {type, {}});
            sum += static_cast<double>(type->m_SelectionProbability);
        }
        group->Items.emplace_back(id.GetGuid());
    }
    std::vector<ItemSettingsID> drawn;
    while (drawn.size() < count) {
        const bool isDefault
            = sum <= 0 || random.share() < static_cast<double>(collection.DefaultSelectionProbability);
        double left = isDefault ? -1 : random.share() * sum;
        const Group* found = nullptr;
        for (size_t i = 0; i < groups.size() && left >= 0; ++i) {
            found = &groups[i];
            left -= static_cast<double>(found->Type->m_SelectionProbability);
        }
        drawn.push_back(found ? found->Items[random.range(size_t(0), found->Items.size())]
                              : ItemSettingsID(collection.Default.GetGuid()));
    }
    return drawn;
}

float OnLine(eng::Vec2 ends, float share)
{
    return std::lerp(ends.x, ends.y, std::clamp(share, 0.f, 1.f));
}

} // namespace

Opponents::Opponents(IContext& context, const LeaderboardSetting& setting, LeaderboardUserData& board)
    : m_Setting(setting)
    , m_Board(board)
{
    const OpponentSettings& rules = setting.Opponents;
    const auto count = static_cast<size_t>(rules.OpponentCount);
    eng::Generator random(board.m_Seed);
    const std::vector<std::string> names
        = DrawNames(context.Settings<LeaderboardSettingCommon>().Names, count, random);
    const eng::DateTime start = board.m_LeaderboardStartTime;
    const auto icons = DrawLooks(context.Settings<PlayerIconSettingCollection>(), count, start, random);
    const auto frames = DrawLooks(context.Settings<AvatarFrameSettingCollection>(), count, start, random);
    // A board that was made when there were fewer opponents: the new ones begin now.
    board.m_LastUpdateTimes.resize(count, start);
    for (size_t i = 0; i < count; ++i) {
        LeagueParticipantData& opponent = m_All.emplace_back();
        opponent.Index = static_cast<int>(i);
        opponent.Name = names[i];
        opponent.Icon = icons[i];
        opponent.Frame = frames[i];
        opponent.Activity = random.range(
            rules.MinMaxOpponentActivityMultiplier.x, rules.MinMaxOpponentActivityMultiplier.y);
        opponent.Motivation = random.range(
            rules.MinMaxOpponentMotivationMultiplier.x, rules.MinMaxOpponentMotivationMultiplier.y);
        opponent.LastPosition = static_cast<int>(i);
        const int firstScore = random.range(0, 3) * setting.TrophiesPerWin; // always drawn: others follow
        if (i >= board.m_OpponentScores.size())
            board.m_OpponentScores.push_back(firstScore);
        opponent.Score = board.m_OpponentScores[i];
    }
}

bool Opponents::Update(eng::DateTime utc)
{
    bool hasWon = false;
    const double seconds = (m_Board.m_LeaderboardEndTime - m_Board.m_LeaderboardStartTime).totalSeconds();
    const auto progress = [&](eng::DateTime time) {
        return std::clamp((time - m_Board.m_LeaderboardStartTime).totalSeconds() / seconds, 0., 1.);
    };
    const int likePlayer = m_Board.m_TrophiesPerWin;
    const int perWin = likePlayer > 0 ? likePlayer : m_Setting.TrophiesPerWin;
    for (size_t i = 0; i < m_All.size(); ++i) {
        LeagueParticipantData& opponent = m_All[i];
        const float will = GetMotivation(
            m_Setting.Opponents, opponent.Score - m_Board.m_PlayerScore, opponent.LastPosition);
        const float multiplier = std::clamp(will * opponent.Activity * opponent.Motivation, 0.01f, 5.f);
        const double wins = std::floor(GetWins(
            m_Setting.Opponents, multiplier, progress(m_Board.m_LastUpdateTimes[i]), progress(utc), seconds));
        if (!(wins >= 1)) // nor is it a number, in a period without an end
            continue; // what he has of the next win is counted the next time
        m_Board.m_LastUpdateTimes[i] = utc;
        m_Board.m_OpponentScores[i] += static_cast<int>(std::min(wins * perWin, double(Count::Limit)));
        opponent.Score = m_Board.m_OpponentScores[i];
        hasWon = true;
    }
    return hasWon;
}

/// `from`, `to`: shares of the period.
double Opponents::GetWins(
    const OpponentSettings& settings, float multiplier, double from, double to, double periodSeconds)
{
    const auto decay = static_cast<double>(settings.DecayRate);
    const double span = decay == 0 ? to - from : (std::exp(-decay * from) - std::exp(-decay * to)) / decay;
    return std::max(span, 0.) * static_cast<double>(multiplier) * periodSeconds
        / static_cast<double>(settings.BaseSecondsForWin);
}

float Opponents::GetMotivation(const OpponentSettings& settings, int lead, int position)
{
    const auto most = static_cast<float>(settings.PlayerScoreMaxDiff);
    const eng::Vec2 ahead = settings.PlayerWorseBetterMotivationMultiplier;
    const float byScore = OnLine({ahead.y, ahead.x}, (static_cast<float>(lead) + most) / (2 * most));
    const float byPlace = OnLine(settings.PositionMotivationMultiplier,
        static_cast<float>(position) / static_cast<float>(settings.OpponentCount));
    return byScore * byPlace;
}

} // namespace Corvane
