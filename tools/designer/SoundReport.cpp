/*
 * Measures how loud the campaign's battles and single sounds are, and judges whether they fit
 * together. Listen lets a player fight while the audio output is sampled, and Median draws two
 * yardsticks from the battles: those without music, and late ones with it. ListenToSounds and
 * SoundsOfWeapons read the settings, so they run between LoadSetting and Unload. Judge then holds
 * their rows against the yardsticks and writes one verdict for each rule.
 */
#include "designer/SoundReport.h"

#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "battle/run/MatchData.h"
#include "cards/BaseUnitSetting.h"
#include "designer/GameData.h"
#include "designer/Loudness.h"
#include "designer/Resident.h"
#include "designer/Workers.h"
#include "device/sound/AudioSystemSettings.h"
#include "engine/app/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/audio/AudioSource.h"
#include "engine/data/Format.h"
#include "engine/objects/Scene.h"
#include "inventory/CurrencyFlyoverSettings.h"
#include "settings/SettingsManager.h"

#include <algorithm>
#include <cstdio>

namespace Corvane {

namespace {

/// LUFS, on headphones and on a phone.
struct Level {
    double Whole, Phone;
};

struct Meter {
    Loudness Whole{Loudness::Through::Headphones}, Phone{Loudness::Through::Phone};
    void Add(std::span<const eng::Vec2> samples)
    {
        Whole.Add(samples);
        Phone.Add(samples);
    }
    Level Loudest() const { return {Whole.Loudest(), Phone.Loudest()}; }
    Level Median() const { return {Whole.Median(), Phone.Median()}; }
};

// --- battles

/// What was heard of a stage that wasn't won yet.
struct Battle {
    int Stage = 0; // from 1
    bool HasMusic = false; // every other one
    Level Usual{};
    int Blows = 0; // and all else that sounds from its place on the field
    int Twins = 0; // those that the same sound came with, in the same frame and place
};

/// Counts those that have begun since the last frame.
void CountBlows(Battle& battle)
{
    std::vector<eng::AudioSource*> sources;
    for (const eng::Object* root : eng::Scenes::current().kept().roots())
        if (root->name() == "Sounds")
            root->below(sources);
    std::vector<std::pair<const eng::Sound*, float>> begun;
    // A source still at position 0 is taken as just begun. Loops and sounds with a side of exactly
    // 0 are left out, since they don't count as coming from a place on the field.
    for (const eng::AudioSource* source : sources)
        if (source->isPlaying() && source->position() <= 0 && source->side() != 0 && !source->loops())
            begun.emplace_back(source->sound().get(), source->side());
    // Sorting brings equal pairs together, and unique answers the surplus ones at the end. The
    // vector keeps its size, so they are subtracted: three equal pairs make 1 blow and 2 twins.
    std::ranges::sort(begun);
    const auto twins = std::ranges::unique(begun);
    battle.Twins += static_cast<int>(twins.size());
    battle.Blows += static_cast<int>(begun.size() - twins.size());
}

/// Somebody lives until he has won the campaign.
std::vector<Battle> Listen(int job)
{
    Resident player(HandOf(job), static_cast<uint32_t>(job));
    const GameplayService& gameplay = player.Player().Field().Gameplay();
    std::vector<Battle> battles;
    std::vector<Meter> meters;
    eng::Audio& audio = eng::Audio::current();
    audio.listen([&](std::span<const eng::Vec2> samples) {
        const MatchData* match = gameplay.GetMatchData();
        if (!match || match->WasAlreadyFinished)
            return;
        // Counts on the campaign's list growing by one with each finished battle: equal sizes mean
        // that the running one has no record yet. With 2 finished and 2 recorded, a third is
        // opened at index 2, which is even and so without music.
        if (const size_t before = player.Campaign().size(); battles.size() == before) {
            const bool hasMusic = before % 2 == 1;
            battles.push_back({.HasMusic = hasMusic});
            meters.emplace_back();
            audio.setVolume(eng::nameOf(OptionsAudioGroup::Music), hasMusic ? 0 : -80); // decibels
        }
        meters.back().Add(samples);
        CountBlows(battles.back());
    });
    player.LiveUntil(StagesCount);
    audio.listen({}); // the game closes behind this
    for (size_t i = 0; i < battles.size(); ++i) {
        battles[i].Stage = player.Campaign()[i].Stage;
        battles[i].Usual = meters[i].Median();
    }
    return battles;
}

/// Half of these battles are louder.
Level Median(const std::vector<Battle>& battles, bool haveMusic, int firstStage)
{
    // Each measure has a median of its own, so Whole and Phone may stem from different battles. Of
    // an even count it is the upper middle one: of 4 levels the third lowest. At least one battle
    // has to pass the filter.
    const auto median = [&](double Level::* level) {
        std::vector<double> levels;
        for (const Battle& battle : battles)
            if (battle.HasMusic == haveMusic && battle.Stage >= firstStage)
                levels.push_back(battle.Usual.*level);
        const auto middle = levels.begin() + std::ssize(levels) / 2;
        std::ranges::nth_element(levels, middle);
        return *middle;
    };
    return {median(&Level::Whole), median(&Level::Phone)};
}

// --- single sounds

struct Row {
    std::string Name;
    Level Heard;
};

/// As players hear it: so many, one after the other within half a second.
Meter Play(eng::Engine& engine, const AudioActionSetup& action, const AudioClipSetup& clip, int times = 1)
{
    const auto load = eng::load<eng::Sound>(clip.AudioClipSource);
    while (load.state() == eng::AssetState::Running)
        engine.advance(0.02);
    const std::shared_ptr<const eng::Sound> sound = load.reference().share();
    eng::Mixer mixer;
    std::vector<eng::Voice> voices(static_cast<size_t>(times));
    for (size_t i = 0; i < voices.size(); ++i) {
        eng::Voice& voice = voices[i];
        voice.sound = sound;
        voice.reader = sound->reader();
        voice.volume = clip.Volume * action.MasterVolume;
        // Spreads the copies evenly over half a second: 5 of them start at 0, 0.1, 0.2, 0.3 and
        // 0.4 s. Multiplying first keeps the rounding below one sample.
        voice.startsAt = static_cast<int64_t>(i) * eng::Mixer::Rate / 2 / times;
        voice.now.isPlaying = true;
        mixer.add(voice);
    }
    Meter meter;
    // The last copy starts before 0.5 s, so one second more than the sound's length has room for
    // its end.
    std::vector<eng::Vec2> samples(static_cast<size_t>((sound->seconds() + 1) * eng::Mixer::Rate));
    mixer.mix(samples);
    meter.Add(samples);
    return meter;
}

struct Sounds {
    std::vector<Row> Music, Others;
};

Sounds ListenToSounds(eng::Engine& engine)
{
    Sounds sounds;
    const auto& audio = *SettingsManager::Get<AudioSystemSettings>();
    // Music gives a row for each clip, named by its source, with its median level. Other actions
    // give one row, named by the action, with their loudest moment; Only looks for these names
    // later.
    for (const AudioActionSetup& action : audio.Actions)
        for (const AudioClipSetup& clip : action.Clips)
            if (action.SourceGroup == OptionsAudioGroup::Music)
                sounds.Music.push_back({clip.AudioClipSource.text(), Play(engine, action, clip).Median()});
            else if (&clip == &action.Clips.front()) // no other is played
                sounds.Others.push_back({action.m_ID.Name, Play(engine, action, clip).Loudest()});
    const auto& flyovers = *SettingsManager::Get<CurrencyFlyoverSettings>();
    // Collected icons come in a burst, so the sound is measured with as many overlapping copies as
    // there can be icons. A currency without a sound gets no row.
    for (const char* item : {"Coins", "Gems", "Energy"}) {
        const AudioActionSetup* action = audio.GetAction(
            flyovers.GetSoundForItem(Named<ItemSettingsID>(std::string("Items/Currencies/") + item)));
        const int icons = flyovers.m_MaxParticleAmount;
        if (action)
            sounds.Others.push_back({eng::format("{0} icons of {1}", icons, item),
                Play(engine, *action, action->Clips.front(), icons).Loudest()});
    }
    return sounds;
}

/// Names of what the weapons that the player can choose sound like.
std::vector<std::string> SoundsOfWeapons()
{
    const auto& audio = *SettingsManager::Get<AudioSystemSettings>();
    std::vector<std::string> names;
    for (const UnitSettingId& unit : SettingsManager::Get<UnitsSettingCollection>()->GetAllSettingIds()) {
        // Units with another kind of attack fail the cast and are left out. Weapons that share a
        // sound give its name twice, which makes no difference to Only.
        const auto* attack
            = dynamic_cast<const ProjectileAttackActionSetting*>(unit->AttackActionId.GetSettings());
        if (unit->CanEquip() && attack)
            if (const AudioActionSetup* action = audio.GetAction(attack->AttackSound))
                names.push_back(action->m_ID.Name);
    }
    return names;
}

// --- the report

std::string Describe(const std::string& name, Level level)
{
    char row[100];
    std::snprintf(row, sizeof row, "%-24s %6.1f %6.1f\n", name.c_str(), level.Whole, level.Phone);
    return row;
}

std::string Describe(const std::string& title, const std::vector<Row>& rows)
{
    std::string text = title + "\n";
    for (const Row& row : rows)
        text += Describe(row.Name, row.Heard);
    return text;
}

/// Tells whether it is so many dB at most for each of them, and else for which it isn't.
std::string Judge(
    const char* what, int most, const std::vector<Row>& rows, const std::function<double(Level)>& decibels)
{
    // No rows count as broken; otherwise a rule about sounds that weren't found would seem to
    // hold.
    std::string broken = rows.empty() ? ": there is none" : "";
    // A value equal to the limit still holds: with a limit of 7, rows at 6.5, 7 and 7.2 name the
    // third alone.
    for (const Row& row : rows)
        if (decibels(row.Heard) > most)
            broken += (broken.empty() ? ": " : ", ") + row.Name;
    return (broken.empty() ? "holds  " : "BROKEN ") + eng::format(what, most) + broken + "\n";
}

std::vector<Row> Only(std::vector<Row> rows, const std::vector<std::string>& names)
{
    // Names without a row are passed over, so Judge reports a missing sound just when none of the
    // names was found.
    std::erase_if(rows, [&](const Row& row) { return std::ranges::find(names, row.Name) == names.end(); });
    return rows;
}

/// Nobody notices one in a hundred.
std::string JudgeTwins(const std::vector<Battle>& battles)
{
    int blows = 0, twins = 0;
    for (const Battle& battle : battles) {
        blows += battle.Blows;
        twins += battle.Twins;
    }
    // Multiplying avoids a division by zero when there were no blows. Of 200 blows, 2 twins still
    // hold and 3 don't.
    return (twins * 100 <= blows ? "holds  " : "BROKEN ")
        + eng::format("One blow sounds once: {0} of {1} were heard twice\n", twins, blows);
}

} // namespace

std::string DescribeSounds()
{
    constexpr int Players = 6, FirstLateStage = 25;
    const auto battles = RecordsOfAllCores<Battle>(Players, Listen);
    // Single sounds are compared with late battles that have music, but music with battles that
    // have none, so it isn't measured against itself.
    const Level usual = Median(battles, false, 1), late = Median(battles, true, FirstLateStage);

    eng::Engine engine({});
    SettingsManager::LoadSetting();
    const Sounds sounds = ListenToSounds(engine);
    const std::vector<std::string> weapons = SoundsOfWeapons();
    SettingsManager::Unload();

    // These distances grow as a sound fits less, so Judge needs just an upper limit. With a late
    // battle at -20, a sound at -13 lies 7 above and holds, one at -12 doesn't.
    const auto above = [&](Level level) { return level.Whole - late.Whole; };
    const auto belowOnPhone = [&](Level level) { return late.Phone - level.Phone; };
    // Takes the larger gap of the two: 2 dB on headphones and 4 on a phone make 4, which breaks a
    // limit of 3.
    const auto softer
        = [&](Level level) { return std::max(usual.Whole - level.Whole, usual.Phone - level.Phone); };
    return "LUFS                      whole  phone\n" + Describe("late battles", late)
        + Describe("battles without music", usual) + Describe("\nUsual moments of music", sounds.Music)
        + Describe("\nThe loudest 0.4 s of each sound", sounds.Others) + "\n"
        + Judge("Nothing lies more than {0} dB above a late battle", 7, sounds.Others, above)
        + Judge(
            "On a phone weapons lie at most {0} dB below it", 7, Only(sounds.Others, weapons), belowOnPhone)
        + Judge("On a phone a defeat lies at most {0} dB below it", 10, Only(sounds.Others, {"Defeat"}),
            belowOnPhone)
        + Judge("On a phone a hit lies at most {0} dB below it", 15,
            Only(sounds.Others, {"Hit", "Critical Hit", "Wall Hit"}), belowOnPhone)
        + Judge("Music lies at most {0} dB below the sounds of a usual battle", 3, sounds.Music, softer)
        + JudgeTwins(battles);
}

} // namespace Corvane
