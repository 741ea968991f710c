/*
 * Tests sound on three levels: the Mixer with voices made by hand, AudioSource in an Engine that
 * has no device open, and the readers of Vorbis and wave data. CountingSound gives each sample a
 * value that tells its place, so what is heard shows exactly which samples were played. Without a
 * device the time of the sounds passes in engine.advance, which lets the tests foresee positions
 * to the millisecond. One test does open devices, through SDL's driver that writes to files.
 */
#include "designer/TemporaryFolder.h"
#include "engine/app/Engine.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/Vorbis.h"

#include <gtest/gtest.h>

#include <SDL.h>

#include <csignal>
#include <cstring>
#include <fstream>
#include <unistd.h>

namespace {

using namespace eng;

/// Left counts its samples from 1 on in thousandths, right is silent.
class CountingSound final : public Sound {
public:
    using Sound::Sound;
    std::shared_ptr<SoundReader> reader() const override
    {
        struct Reader final : SoundReader {
            // The value follows from the place alone, so any part can be read in any order: sample
            // 0 is 0.001 and sample 4 is 0.005.
            void read(int64_t from, std::span<Vec2> samples) override
            {
                for (Vec2& sample : samples)
                    sample = {static_cast<float>(++from) / 1000, 0};
            }
        };
        return std::make_shared<Reader>();
    }
};

struct AudioTest : testing::Test {
    Engine engine{{}};
    // Declared after the engine and so made after it, since the object is created in that engine.
    AudioSource& source = create("bell").add<AudioSource>();

    void give(int rate, int64_t samples)
    {
        source.setSound(AssetRef<Sound>(std::make_shared<CountingSound>(rate, samples)));
    }
    void frames(int count)
    {
        for (int i = 0; i < count; ++i)
            engine.advance(0.1);
    }
};

/// What is heard of 12 samples, left and in thousandths.
std::vector<int> mix(const Voice& like, int64_t samples, int rate, int parts)
{
    // Takes over the settings but makes a new sound and reader, so that one Case can be mixed
    // several times and begin at the same place.
    Voice voice;
    voice.group = like.group;
    voice.volume = like.volume;
    voice.ears = like.ears;
    voice.loops = like.loops;
    voice.startsAt = like.startsAt;
    voice.now = {true, like.now.position};
    voice.sound = std::make_shared<CountingSound>(rate, samples);
    voice.reader = voice.sound->reader();
    Mixer mixer;
    mixer.add(voice);
    std::vector<Vec2> heard(12);
    // `parts` must lie between 1 and 12. With more, a part would have no samples and the loop
    // below would not end.
    const size_t part = heard.size() / static_cast<size_t>(parts);
    for (size_t at = 0; at < heard.size(); at += part)
        mixer.mix(std::span(heard).subspan(at, part));
    std::vector<int> lefts;
    for (const Vec2 sample : heard)
        lefts.push_back(static_cast<int>(std::lround(sample.x * 1000)));
    return lefts;
}

TEST(Mixer, IsExactToTheSample)
{
    const SoundGroup quiet{-6, 0.5f};
    struct Case {
        const char* why;
        Voice voice;
        int64_t samples;
        int rate;
        std::vector<int> heard;
    };
    const auto voice = [](int64_t startsAt, double position, bool loops, const SoundGroup* group = nullptr) {
        Voice made;
        made.startsAt = startsAt;
        made.now.position = position;
        made.loops = loops;
        made.group = group;
        return made;
    };
    Voice fromTheRight = voice(0, 0, false);
    // The left ear gets 0.3 of the sound: 1, 2, 3 and 4 become 0.3, 0.6, 0.9 and 1.2, which round
    // to 0, 1, 1 and 1.
    fromTheRight.ears = {0.3f, 1};
    // A position is the number of samples already passed, so 2 begins with the sample of value 3.
    // The group halves 2, 3, 4, 5, 6 to 1, 1.5, 2, 2.5, 3. A sound of 96000 samples a second moves
    // on by two for each one heard, which from position 1 gives 2, 4, 6.
    Case cases[] = {
        {"ends with its last sample", voice(0, 0, false), 5, 48000, {1, 2, 3, 4, 5, 0, 0, 0, 0, 0, 0, 0}},
        {"starts at its time", voice(7, 0, false), 9, 48000, {0, 0, 0, 0, 0, 0, 0, 1, 2, 3, 4, 5}},
        {"loops without a gap", voice(0, 2, true), 5, 48000, {3, 4, 5, 1, 2, 3, 4, 5, 1, 2, 3, 4}},
        {"shares its group's volume", voice(0, 1, false, &quiet), 6, 48000,
            {1, 2, 2, 3, 3, 0, 0, 0, 0, 0, 0, 0}},
        {"is nearly silent in the ear that is turned away", fromTheRight, 4, 48000,
            {0, 1, 1, 1, 0, 0, 0, 0, 0, 0, 0, 0}},
        {"plays at its own pitch", voice(0, 1, false), 900, 96000,
            {2, 4, 6, 8, 10, 12, 14, 16, 18, 20, 22, 24}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.why);
        // This makes blocks of 12, 4 and 1, so that starts, ends and loops fall inside a block as
        // well as between two.
        for (const int parts : {1, 3, 12}) { // whatever the device asks for at a time
            // With a group a difference of 1 is allowed, because halves such as 1.5 may be rounded
            // either way.
            const std::vector<int> heard = mix(c.voice, c.samples, c.rate, parts);
            for (size_t i = 0; i < heard.size(); ++i)
                EXPECT_NEAR(heard[i], c.heard[i], c.voice.group ? 1 : 0) << "sample " << i;
        }
    }
}

/// Cut off in mid-wave it would click.
TEST_F(AudioTest, WhatStopsRunsOut)
{
    struct Case {
        const char* why;
        void (*end)(AudioSource& source);
    };
    const Case cases[] = {
        {"stopped", [](AudioSource& source) { source.stop(); }},
        {"paused", [](AudioSource& source) { source.pause(); }},
        {"jumps to its silent beginning", [](AudioSource& source) { source.setPosition(0); }},
        {"all sounds pause", [](AudioSource&) { Audio::current().setPaused(true); }},
        {"taken away", [](AudioSource& source) { destroy(&source.object()); }},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.why);
        // The case that pauses all sounds leaves them paused, which would keep the next one
        // silent.
        Audio::current().setPaused(false);
        // `last` is kept from one block to the next, so a jump between two blocks counts as well.
        float last = 0, largestStep = 0;
        Audio::current().listen([&](std::span<const Vec2> samples) {
            for (const Vec2 sample : samples)
                largestStep = std::max(largestStep, std::abs(sample.x - std::exchange(last, sample.x)));
        });
        auto& rising = create("rising").add<AudioSource>();
        rising.setSound(AssetRef<Sound>(std::make_shared<CountingSound>(Mixer::Rate, 10000)));
        // The last case destroys the object, after which the reference `rising` must not be used
        // any more. The clean-up below therefore goes through the handle.
        const Handle<AudioSource> played(&rising);
        rising.play();
        engine.advance(0.01); // 480 samples later it is half as loud as can be
        EXPECT_NEAR(last, 0.48f, 0.01f);
        c.end(rising);
        engine.advance(0.01);
        // The sound itself rises by 0.001 a sample. Cut off at 0.48 it would make one step of that
        // size, far above this limit.
        EXPECT_LT(largestStep, 0.01f);
        destroy(played);
        frames(2); // until nothing of it is heard
    }
}

TEST_F(AudioTest, TakesItsTimeWithoutADevice)
{
    // This lasts 0.45 seconds. From 0.1 one frame leads to 0.2, the pause adds nothing, and two
    // more lead to 0.4. The next would reach 0.5, so the sound ends and its position goes back to
    // 0.
    give(1000, 450);
    source.setPosition(0.1);
    source.play();
    frames(1);
    EXPECT_TRUE(source.isPlaying());
    EXPECT_NEAR(source.position(), 0.2, 0.001);
    source.pause();
    frames(5);
    EXPECT_FALSE(source.isPlaying());
    source.resume();
    frames(2);
    EXPECT_NEAR(source.position(), 0.4, 0.001);
    frames(1);
    EXPECT_FALSE(source.isPlaying());
    EXPECT_EQ(source.position(), 0);
    source.play();
    // A source whose object is switched off stops playing.
    source.object().setActive(false);
    EXPECT_FALSE(source.isPlaying());
}

TEST_F(AudioTest, ThePauseStopsTheClockAndAllWhoHeedIt)
{
    Audio& audio = Audio::current();
    give(1000, 1000);
    auto& music = create("music").add<AudioSource>();
    music.setSound(source.sound());
    music.setIgnoresPause(true);
    music.play();
    // Due at 0.25 on the audio clock. Two frames bring the clock to 0.2, the paused ones leave it
    // there, and the next brings it to 0.3, so 0.05 seconds have been played. The music ignores
    // the pause and is at 0.4 after four frames.
    source.playAt(audio.clock() + 0.25);
    frames(2);
    EXPECT_EQ(source.position(), 0);
    audio.setPaused(true);
    frames(2);
    EXPECT_NEAR(audio.clock(), 0.2, 0.0001);
    EXPECT_NEAR(music.position(), 0.4, 0.001);
    audio.setPaused(false);
    frames(1);
    EXPECT_NEAR(source.position(), 0.05, 0.0001);
}

TEST_F(AudioTest, GroupVolumesStayBetweenSilentAndAsRecorded)
{
    Audio& audio = Audio::current();
    // A group that nobody has set is at 0, the upper limit. Below, 5 is held at 0 and -200 at -80.
    EXPECT_EQ(audio.volume("Music"), 0);
    for (const auto& [wanted, held] : {std::pair(-20.0f, -20.0f), {5.0f, 0.0f}, {-200.0f, -80.0f}}) {
        audio.setVolume("Music", wanted);
        EXPECT_EQ(audio.volume("Music"), held);
    }
}

/// Its headphones are pulled out, or the system's sound server begins anew.
TEST(Audio, TakesAnotherDeviceWhenItsOwnIsLost)
{
    SDL_version version;
    SDL_GetVersion(&version);
    if (version.patch >= 50)
        return; // a layer over SDL 3, which takes another one by itself
    const TemporaryFolder folder;
    const std::string next = folder.Path() + "/next", unneeded = folder.Path() + "/unneeded";
    const auto plugIn = [](const std::string& file) { // SDL has a device that writes what it plays
        setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
        Audio::current().openDevice();
    };
    // Has to be set before the engine starts, because SDL chooses its driver when its audio is
    // initialised.
    setenv("SDL_AUDIODRIVER", "disk", 1);
    Engine engine{{}};
    int pipe[2];
    ASSERT_EQ(::pipe(pipe), 0);
    // The device writes into a pipe. Once the reading end is closed its writes fail, and SDL
    // reports the device as removed.
    plugIn("/dev/fd/" + std::to_string(pipe[1]));
    // Must come before the reading end is closed: by default, a write to a pipe without a reader
    // ends the whole process.
    std::signal(SIGPIPE, SIG_IGN);
    close(pipe[0]); // nobody hears it any more
    SDL_Event event{};
    // Other events may come first and are passed over. Ten seconds without any event fail the
    // test.
    while (event.type != SDL_AUDIODEVICEREMOVED)
        ASSERT_TRUE(SDL_WaitEventTimeout(&event, 10'000));
    plugIn(next);
    EXPECT_TRUE(std::filesystem::exists(next));
    plugIn(unneeded);
    EXPECT_FALSE(std::filesystem::exists(unneeded)) << "the present one plays on";
}

std::vector<uint8_t> readFile(const char* path)
{
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

/// tone.ogg: half a second of 441 Hz on the left at half volume, nothing on the right, 44100 samples a
/// second.
TEST(Sound, ReadsVorbisFromAnyPlace)
{
    // The path is relative, so the tests have to be started from the folder that contains `tests`.
    const auto whole = readSound(readFile("tests/engine/audio/tone.ogg"), "tone.ogg");
    const auto packed = readVorbis(readFile("tests/engine/audio/tone.ogg"), "tone.ogg");
    EXPECT_EQ(whole->samples(), 22050);
    EXPECT_DOUBLE_EQ(packed->seconds(), 0.5);
    const auto reader = packed->reader(), other = whole->reader();
    for (const int64_t from : {0, 997, 2000, 100, 20050, 22040}) { // on, forwards, backwards, to the end
        // Near the end fewer samples are left: from 22040 on there are 10, and the buffers shrink
        // to that.
        std::vector<Vec2> a(static_cast<size_t>(std::min<int64_t>(1000, 22050 - from))), b(a);
        reader->read(from, a);
        other->read(from, b);
        for (size_t i = 0; i < a.size(); ++i) {
            ASSERT_NEAR(a[i].x, b[i].x, 0.001f) << from << " + " << i;
            // 44100 samples a second at 441 Hz make 100 samples a wave.
            const float tone
                = 0.5f * std::sin(static_cast<float>(from + static_cast<int64_t>(i)) * 2 * Pi / 100);
            // Vorbis loses a little, hence the wide tolerance. The reads from 0, 20050 and 22040
            // are compared only with the other reader, not with the pure sine.
            if (from > 0 && from < 20000)
                ASSERT_NEAR(a[i].x, tone, 0.05f) << from << " + " << i;
        }
    }
}

TEST(Sound, ReadsWavesAndRefusesOthers)
{
    // 8000 samples a second, one channel of 16 bits: 100, -200
    const uint8_t wave[] = {'R', 'I', 'F', 'F', 40, 0, 0, 0, 'W', 'A', 'V', 'E', 'f', 'm', 't', ' ', 16, 0, 0,
        0, 1, 0, 1, 0, 0x40, 0x1F, 0, 0, 0x80, 0x3E, 0, 0, 2, 0, 16, 0, 'd', 'a', 't', 'a', 4, 0, 0, 0, 100,
        0, 0x38, 0xFF};
    // Samples are stored with the low byte first and a sign: 0x38, 0xFF is 0xFF38, which is -200.
    const auto sound = readSound({std::begin(wave), std::end(wave)}, "knock.wav");
    ASSERT_EQ(sound->samples(), 2);
    EXPECT_EQ(sound->rate(), 8000);
    Vec2 samples[2];
    sound->reader()->read(0, samples);
    EXPECT_NEAR(samples[0].x * 32768, 100, 1);
    // The single channel is heard on both sides.
    EXPECT_NEAR(samples[0].y * 32768, 100, 1);
    EXPECT_NEAR(samples[1].x * 32768, -200, 1);
    // The right first letters are not enough: data that breaks off, or has no bytes at all, ends
    // in an Error.
    EXPECT_THROW(readSound({'O', 'g', 'g', 'S', 1, 2, 3}, "a.ogg"), Error);
    EXPECT_THROW(readSound({}, "a.wav"), Error);
}

} // namespace
