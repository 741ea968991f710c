/*
 * Plays sounds and scene music through a SoundService on a real engine and checks which audio
 * sources are heard, and how far they have come. The clips are silent wave files written to a
 * temporary folder; their lengths differ, so a clip can be told by its seconds. Tests add actions
 * to Settings, play them by id, let time pass with Advance and then ask Heard. A sound needs at
 * least one frame after Play before Heard counts it.
 */
#include "device/sound/SoundService.h"

#include "TestGame.h"
#include "engine/audio/Audio.h"

#include <filesystem>
#include <fstream>

using namespace Corvane;

namespace {

/// Writes silence of so many seconds.
void WriteWave(const std::string& path, uint32_t seconds)
{
    // One channel of 16 bits makes 2 bytes per sample, so 2 seconds are 2 * 1000 * 2 = 4000 bytes.
    constexpr uint32_t Rate = 1000;
    const uint32_t size = seconds * Rate * 2;
    std::ofstream file(path, std::ios::binary);
    // Writes a value's raw bytes, so the argument's type decides the field's width: the header
    // below needs uint16_t for its short fields and 32 bits for the others.
    const auto put = [&](auto value) { file.write(reinterpret_cast<const char*>(&value), sizeof value); };
    file << "RIFF", put(36 + size), file << "WAVEfmt ", put(16u), put(uint16_t(1)), put(uint16_t(1));
    put(Rate), put(2 * Rate), put(uint16_t(2)), put(uint16_t(16)), file << "data", put(size);
    file << std::string(size, '\0');
}

struct SoundServiceTest : testing::Test {
    // Stands before Engine, which takes its path as asset folder when it is built.
    TemporaryFolder Folder;
    eng::Engine Engine{{.files = {.assetFolder = Folder.Path()}}};
    AudioSystemSettings Settings;
    DependencyLocator Locator;
    Context GameContext;
    SoundService Service;

    SoundServiceTest()
    {
        std::filesystem::create_directory(Folder.Path() + "/sounds");
        WriteWave(Folder.Path() + "/sounds/two.wav", 2);
        WriteWave(Folder.Path() + "/sounds/thirty.wav", 30);
        // Settings are registered before OnStart, and later changes reach the service too: tests
        // add their actions after the start.
        Locator.Register(Settings);
        GameContext.SetSettings(&Locator);
        Service.OnStart(GameContext);
    }
    // Returns a reference into Settings.Actions, which a further Add may leave dangling when the
    // vector grows. Tests that keep two actions reserve room first. Clips are named without their
    // file extension.
    AudioActionSetup& Add(const std::string& name, const std::vector<std::string>& clips)
    {
        AudioActionSetup& action = Settings.Actions.emplace_back();
        action.m_ID.I.Value = eng::Guid::random();
        action.m_ID.Name = name;
        for (const std::string& clip : clips)
            action.Clips.emplace_back().AudioClipSource = eng::AssetAddress("sounds/" + clip);
        return action;
    }
    static AudioActionSettingsId IdOf(const AudioActionSetup& action) { return {action.m_ID.GetGuid()}; }
    void Advance(double seconds)
    {
        // Goes in frames of 0.125 s, which a double holds exactly, so 0.5 s is 4 frames without
        // rounding errors piling up. Times below half a frame pass no frame.
        for (auto frames = std::lround(seconds / 0.125); frames > 0; --frames) {
            Engine.advance(0.125);
            Service.OnUpdate(eng::frameTime());
        }
    }
    /// The objects whose sources are heard.
    std::vector<eng::AudioSource*> Heard() const
    {
        std::vector<eng::AudioSource*> sources;
        for (const eng::Object* root : eng::Scenes::current().kept().roots())
            root->below(sources);
        // A source at position 0 may be playing already but hasn't sounded, so it doesn't count.
        std::erase_if(sources, [](const eng::AudioSource* source) {
            return !source->isPlaying() || source->position() == 0; // not yet
        });
        return sources;
    }
};

} // namespace

TEST_F(SoundServiceTest, PlaysSoundsToTheirEnd)
{
    AudioActionSetup& shot = Add("shot", {"two"});
    // Cuts the end off the clip of 2 s: it must sound at 0.5 s and be gone at 1.5 s.
    shot.Clips[0].EndPos = 0.5f;
    const SoundId first = Service.Play(IdOf(shot), SoundOf::Game, -0.5f);
    Advance(0.5);
    ASSERT_EQ(Heard().size(), 1u);
    EXPECT_EQ(Heard().front()->side(), -0.5f);
    Advance(1);
    EXPECT_EQ(Heard().size(), 0u);
    Service.Play(IdOf(shot), SoundOf::Game);
    // An id that has run out must not stop the newer sound.
    Service.Stop(first); // its source plays something else by now
    Advance(0.25);
    EXPECT_EQ(Heard().size(), 1u);
    // An action that isn't in the settings gives the id 0.
    EXPECT_EQ(Service.Play(AudioActionSettingsId{eng::Guid::random()}, SoundOf::Game).Value, 0u);
}

TEST_F(SoundServiceTest, StopsTheGamesSoundsWithTheGame)
{
    const AudioActionSetup& shot = Add("shot", {"two"});
    Service.Play(IdOf(shot), SoundOf::Game);
    Service.Play(IdOf(shot), SoundOf::Interface);
    Advance(0.5);
    // A time scale of 0 holds the game's sound at about 0.5 s, while the interface's one runs on
    // and ends within the next 6 s.
    eng::Time::current().setScale(0);
    Advance(1);
    EXPECT_EQ(Heard().size(), 1u);
    Advance(5);
    EXPECT_EQ(Heard().size(), 0u);
    eng::Time::current().setScale(1);
    Advance(0.5);
    ASSERT_EQ(Heard().size(), 1u) << "it goes on where it stood";
    // Half a second before the pause and half after it make about 1 s. Had the pause counted, the
    // clip of 2 s would be long over.
    EXPECT_LT(Heard()[0]->position(), 1.1);
    Service.ClearAudioActions();
    EXPECT_EQ(Heard().size(), 0u);
}

TEST_F(SoundServiceTest, MakesUpForNoneOfTheShotsThatNobodyHeard)
{
    const AudioActionSetup& shot = Add("shot", {"two"});
    Service.Play(IdOf(shot), SoundOf::Game);
    Advance(0.5);
    Service.OnAppGameFocus(false); // the battle goes on behind another window
    // 20 shots at 0.25 s take 5 s. The first one had only 1.5 s left, so it can be heard
    // afterwards only if it stood still meanwhile.
    for (int i = 0; i < 20; ++i) {
        Service.Play(IdOf(shot), SoundOf::Game);
        Advance(0.25);
    }
    Service.OnAppGameFocus(true);
    Advance(0.25);
    EXPECT_EQ(Heard().size(), 1u) << "the one that was heard before goes on";
}

TEST_F(SoundServiceTest, PlaysOnceWhatBeginsTwiceAtOnce)
{
    const AudioActionSetup& hit = Add("hit", {"two"});
    // Same action, same side, same moment: the first two become one source. The third differs in
    // its side, and the blow 0.25 s later differs in its moment, so both get sources of their own.
    Service.Play(IdOf(hit), SoundOf::Game, 0.5f);
    Service.Play(IdOf(hit), SoundOf::Game, 0.5f);
    Service.Play(IdOf(hit), SoundOf::Game, -0.5f);
    Advance(0.25);
    EXPECT_EQ(Heard().size(), 2u) << "one on each side";
    Service.Play(IdOf(hit), SoundOf::Game, 0.5f);
    Advance(0.25);
    EXPECT_EQ(Heard().size(), 3u) << "the next blow";
}

TEST_F(SoundServiceTest, LoopsWhileSomebodyKeepsThemAlive)
{
    AudioActionSetup& flight = Add("flight", {"two"});
    flight.Loop = true;
    const SoundId sound = Service.Play(IdOf(flight), SoundOf::Game);
    // The clip lasts 2 s, so 10 s need the loop. A call each second is enough to keep it, and 3 s
    // without one end it.
    for (int i = 0; i < 10; ++i) {
        Advance(1);
        Service.KeepAlive(sound);
    }
    EXPECT_EQ(Heard().size(), 1u);
    Advance(3);
    EXPECT_EQ(Heard().size(), 0u);
}

TEST_F(SoundServiceTest, MusicFollowsTheScenes)
{
    const SceneSettingId hub(eng::Guid::random()), map(eng::Guid::random()), battle(eng::Guid::random()),
        silent(eng::Guid::random());
    Settings.Actions.reserve(2); // playing music refers to its action
    const AudioActionSetup &calm = Add("calm", {"thirty"}), &drums = Add("drums", {"thirty"});
    Settings.m_SceneMusicSettings.resize(2);
    Settings.m_SceneMusicSettings[0].Action = IdOf(calm);
    Settings.m_SceneMusicSettings[0].Scenes = {hub, map};
    // The event belongs to the entry that takes over and decides what becomes of the music before
    // it. Calm therefore stops the drums, which begin anew at the next battle, while calm itself
    // is only paused by the drums and resumes.
    Settings.m_SceneMusicSettings[0].OnDeactivate = AudioActionDeactivateEvent::Stop;
    Settings.m_SceneMusicSettings[1].Action = IdOf(drums);
    Settings.m_SceneMusicSettings[1].Scenes = {battle};

    struct Visit {
        const char* Why;
        SceneSettingId Scene;
        std::string Heard;
        double Position; // after 5 more seconds
    };
    // Positions build on the earlier visits: calm plays 5 s in the hub and 5 on the map, rests at
    // 10 during the battle and stands at 15 after the next 5. The clips of 30 s are long enough
    // that none runs out.
    const Visit visits[] = {
        {"begins", hub, "calm", 5},
        {"goes on: the same music", map, "calm", 10},
        {"another one", battle, "drums", 5},
        {"resumed, and the drums are stopped", hub, "calm", 15},
        {"from the beginning", battle, "drums", 5},
        {"paused without a successor", silent, "", 0},
        {"resumed", battle, "drums", 10},
    };
    for (const Visit& visit : visits) {
        SCOPED_TRACE(visit.Why);
        Service.PlayMusicOf(visit.Scene);
        Advance(5);
        const auto heard = Heard();
        ASSERT_EQ(heard.size(), visit.Heard.empty() ? 0u : 1u);
        if (!heard.empty()) {
            EXPECT_EQ(heard[0]->object().name(), visit.Heard);
            EXPECT_NEAR(heard[0]->position(), visit.Position, 0.5);
        }
    }
}

TEST_F(SoundServiceTest, MusicGoesOnWithoutGapsOrRepeats)
{
    const SceneSettingId hub(eng::Guid::random());
    const AudioActionSetup& music = Add("music", {"thirty", "two", "twelve"});
    Settings.m_SceneMusicSettings.resize(1);
    Settings.m_SceneMusicSettings[0].Action = IdOf(music);
    Settings.m_SceneMusicSettings[0].Scenes = {hub};
    // Add has only noted the address, so the file may be written now, as long as it is there
    // before the music plays.
    WriteWave(Folder.Path() + "/sounds/twelve.wav", 12);
    Service.PlayMusicOf(hub);
    Advance(1);
    double last = 0;
    int changes = 0;
    // Looks at every frame for 600 s, so a gap of a single frame between clips fails.
    for (double time = 0; time < 600; time += 0.125) {
        Advance(0.125);
        const auto heard = Heard();
        ASSERT_FALSE(heard.empty()) << "after " << time << " s";
        if (heard.size() > 1 || heard[0]->sound()->seconds() == last)
            continue; // a clip may ring on for the rest of its last frame
        last = heard[0]->sound()->seconds();
        ++changes;
    }
    // The longest clip lasts 30 s, so 600 s must bring more than 20 changes; the first clip counts
    // as one, because last begins at 0.
    EXPECT_GT(changes, 600 / 30);
    // 1 s before the loop and 600 s in it: the audio clock has to keep up with the engine's
    // frames.
    EXPECT_NEAR(eng::Audio::current().clock(), 601, 1);
}

TEST_F(SoundServiceTest, APlaceCanHaveMusicOfItsOwn)
{
    const SceneSettingId battle(eng::Guid::random());
    // Without room for both, the second Add could move the first action and leave its reference
    // dangling.
    Settings.Actions.reserve(2);
    const AudioActionSetup &drums = Add("drums", {"thirty"}), &drips = Add("drips", {"thirty"});
    Settings.m_SceneMusicSettings.resize(1);
    Settings.m_SceneMusicSettings[0].Action = IdOf(drums);
    Settings.m_SceneMusicSettings[0].Scenes = {battle};
    // Gives the name of the one source that is heard, and an empty text for silence as well as for
    // two at once.
    const auto heard = [this] {
        Advance(5);
        const auto sources = Heard();
        return sources.size() == 1 ? sources[0]->object().name() : "";
    };
    Service.PlayMusicOf(battle);
    EXPECT_EQ(heard(), "drums");
    {
        // The drips play as long as this subscription lives. The end of the block gives the place
        // back to the scene's music.
        const eng::Subscription music = Service.PlayMusic(IdOf(drips));
        EXPECT_EQ(heard(), "drips");
    }
    EXPECT_EQ(heard(), "drums");
}

TEST_F(SoundServiceTest, NoTuneComesAgainAtTheNextVisit)
{
    const SceneSettingId battle(eng::Guid::random()), hub(eng::Guid::random());
    Settings.Actions.reserve(2);
    WriteWave(Folder.Path() + "/sounds/forty.wav", 40);
    const AudioActionSetup &drums = Add("drums", {"thirty", "forty"}), &calm = Add("calm", {"thirty"});
    Settings.m_SceneMusicSettings.resize(2);
    Settings.m_SceneMusicSettings[0].Action = IdOf(drums);
    Settings.m_SceneMusicSettings[0].Scenes = {battle};
    Settings.m_SceneMusicSettings[1].Action = IdOf(calm);
    Settings.m_SceneMusicSettings[1].Scenes = {hub};
    // Coming to the hub stops the drums, so each battle has to choose a tune anew instead of
    // resuming the old one.
    Settings.m_SceneMusicSettings[1].OnDeactivate = AudioActionDeactivateEvent::Stop;
    double last = 0;
    // Choosing blindly between two tunes would pass the 11 comparisons after the first visit only
    // once in 2^11 = 2048 runs.
    for (int visit = 0; visit < 12; ++visit) {
        Service.PlayMusicOf(battle);
        Advance(2);
        ASSERT_EQ(Heard().size(), 1u);
        EXPECT_NE(Heard()[0]->sound()->seconds(), last) << "visit " << visit;
        last = Heard()[0]->sound()->seconds();
        {
            // Ends before PlayMusicOf is called below, with no frame between them.
            const eng::Subscription result = Service.PlayMusic(IdOf(calm)); // the page after a battle
            Advance(2);
        }
        Service.PlayMusicOf(hub);
        Advance(2);
    }
}

TEST_F(SoundServiceTest, MusicSurvivesMissingClips)
{
    const SceneSettingId hub(eng::Guid::random());
    const AudioActionSetup& music = Add("music", {"missing", "two"});
    Settings.m_SceneMusicSettings.resize(1);
    Settings.m_SceneMusicSettings[0].Action = IdOf(music);
    Settings.m_SceneMusicSettings[0].Scenes = {hub};
    Service.PlayMusicOf(hub);
    int heard = 0;
    // Takes one sample per second. Silence is allowed while the missing clip has its turn, but the
    // music must not get stuck there.
    for (int i = 0; i < 100; ++i) {
        Advance(1);
        heard += !Heard().empty();
    }
    EXPECT_GT(heard, 10);
}
