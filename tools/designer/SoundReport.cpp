#include "designer/SoundReport.h"

#include "designer/Career.h"
#include "designer/GameData.h"
#include "designer/Loudness.h"
#include "device/sound/AudioSystemSettings.h"
#include "engine/app/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "inventory/CurrencyFlyoverSettings.h"
#include "settings/SettingsManager.h"

#include <algorithm>
#include <cstdio>

namespace Corvane {

namespace {

using Samples = std::vector<eng::Vec2>;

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
    Level OfLoudest() const { return {Whole.OfLoudest(), Phone.OfLoudest()}; }
    Level OfAll() const { return {Whole.OfAll(), Phone.OfAll()}; }
};

/// Battles of one player who goes through the campaign, without their music.
struct Battles {
    Level Usual, Late;
};

Battles ListenToBattles()
{
    std::vector<Meter> meters;
    std::vector<int> stages;
    const auto listen = [&](int stage) {
        stages.push_back(stage);
        meters.emplace_back();
        eng::Audio& audio = eng::Audio::current();
        audio.setVolume("Music", -80);
        audio.listen([&meters](std::span<const eng::Vec2> samples) { meters.back().Add(samples); });
    };
    PlayCareer({.Hand = Hand::Steady, .BeforeBattle = listen}, 1);

    const auto median = [&](int firstStage, double Level::* level) {
        std::vector<double> levels;
        for (size_t i = 0; i < meters.size(); ++i)
            if (stages[i] >= firstStage)
                levels.push_back(meters[i].OfAll().*level);
        const auto middle = levels.begin() + std::ssize(levels) / 2;
        std::ranges::nth_element(levels, middle);
        return *middle;
    };
    const auto medians = [&](int firstStage) {
        return Level{median(firstStage, &Level::Whole), median(firstStage, &Level::Phone)};
    };
    return {medians(1), medians(stages.back() - 5)};
}

/// As players hear it: so many one after the other, within half a second.
Meter Play(eng::Engine& engine, const AudioActionSetup& action, const AudioClipSetup& clip, int times)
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
        voice.startsAt = static_cast<int64_t>(i) * eng::Mixer::Rate / 2 / times;
        voice.now.isPlaying = true;
        mixer.add(voice);
    }
    Meter meter;
    Samples samples(static_cast<size_t>((sound->seconds() + 1) * eng::Mixer::Rate));
    mixer.mix(samples);
    meter.Add(samples);
    return meter;
}

/// How far a sound may lie from a late battle, in dB.
struct Bounds {
    double MostAbove = 7; // rewards and fanfares too
    double MostBelowOnPhone = 100;
};

Bounds BoundsOf(const std::string& action)
{
    if (action == "Ballista")
        return {.MostBelowOnPhone = 7};
    if (action == "Defeat")
        return {.MostBelowOnPhone = 10};
    if (action == "Hit" || action == "Wall Hit")
        return {.MostBelowOnPhone = 15};
    return {};
}

void AddRow(std::string& text, const std::string& name, Level level, bool isWrong = false)
{
    char row[100];
    std::snprintf(row, sizeof row, "%-24s %6.1f %6.1f%s\n", name.c_str(), level.Whole, level.Phone,
        isWrong ? " !" : "");
    text += row;
}

} // namespace

std::string DescribeSounds()
{
    const Battles battles = ListenToBattles();
    std::string text = "LUFS                      whole  phone\n";
    AddRow(text, "a usual battle", battles.Usual);
    AddRow(text, "a late battle", battles.Late);

    eng::Engine engine({});
    SettingsManager::LoadSetting();
    const auto& audio = *SettingsManager::Get<AudioSystemSettings>();
    const auto addSound = [&](const std::string& name, const AudioActionSetup& action, int times) {
        const Level level = Play(engine, action, action.Clips.front(), times).OfLoudest();
        const Bounds bounds = BoundsOf(name);
        AddRow(text, name, level,
            level.Whole > battles.Late.Whole + bounds.MostAbove
                || level.Phone < battles.Late.Phone - bounds.MostBelowOnPhone);
    };
    text += "\nMusic, as a whole\n";
    for (const AudioActionSetup& action : audio.Actions)
        for (const AudioClipSetup& clip : action.Clips)
            if (action.SourceGroup == OptionsAudioGroup::Music) {
                constexpr double MostBelow = 3; // the sounds of a usual battle
                const Level level = Play(engine, action, clip, 1).OfAll();
                AddRow(text, clip.AudioClipSource.text(), level,
                    level.Whole < battles.Usual.Whole - MostBelow
                        || level.Phone < battles.Usual.Phone - MostBelow);
            }
    text += "\nTen things that fly into their counter\n";
    const auto& flyovers = *SettingsManager::Get<CurrencyFlyoverSettings>();
    for (const char* item : {"Coins", "Gems", "Energy"}) {
        const auto sound
            = flyovers.GetSoundForItem(Named<ItemSettingsID>(std::string("Items/Currencies/") + item));
        if (const AudioActionSetup* action = audio.GetAction(sound))
            addSound(item, *action, 10);
    }
    text += "\nThe loudest 0.4 s of each sound\n";
    for (const AudioActionSetup& action : audio.Actions)
        if (action.SourceGroup == OptionsAudioGroup::Sound && !action.Clips.empty())
            addSound(action.m_ID.Name, action, 1);
    SettingsManager::Unload();
    return text;
}

} // namespace Corvane
