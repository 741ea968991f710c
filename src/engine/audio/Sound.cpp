/*
 * Turns the bytes of a sound file into a Sound. readSound() sends Ogg files to readVorbis() and
 * the rest to readWave(), which has SDL convert them to 16-bit stereo. Short Ogg sounds are then
 * read through once by unpack() and end up as the same UnpackedSound as a WAV. The rate of the
 * file is kept, since the mixer resamples while it plays.
 */
#include "engine/audio/Sound.h"

#include "engine/assets/AssetLoader.h"
#include "engine/audio/Vorbis.h"

#include <SDL_audio.h>

namespace eng {

namespace {

// At 48000 samples a second this limit is 48000 * 4 * 10 bytes, 1.92 MB.
constexpr double LongestUnpacked = 10; // seconds; music would take 10 MB a minute

class UnpackedSound final : public Sound {
public:
    UnpackedSound(int rate, std::vector<int16_t> values)
        : Sound(rate, static_cast<int64_t>(values.size() / 2))
        , m_values(std::move(values))
    {
    }

private:
    class Reader final : public SoundReader {
    public:
        explicit Reader(const std::vector<int16_t>& values)
            : m_values(values)
        {
        }

    private:
        void read(int64_t from, std::span<Vec2> samples) override
        {
            const int16_t* value = m_values.data() + 2 * from;
            for (Vec2& sample : samples) {
                sample = Vec2(value[0], value[1]) / 32768.0f;
                value += 2;
            }
        }
        const std::vector<int16_t>& m_values;
    };
    std::shared_ptr<SoundReader> reader() const override { return m_reader; }

    std::vector<int16_t> m_values; // left, right, left, ...
    // Must be declared after m_values, which it refers to. One reader serves every voice, as
    // read() changes nothing in it.
    const std::shared_ptr<Reader> m_reader = std::make_shared<Reader>(m_values); // it has no place of its own
};

std::shared_ptr<Sound> readWave(const std::vector<uint8_t>& bytes, const std::string& path)
{
    const auto refuse = [&] { return Error(ErrorKind::InvalidData, path + ": " + SDL_GetError()); };
    SDL_AudioSpec spec;
    Uint8* data = nullptr;
    Uint32 size = 0;
    if (!SDL_LoadWAV_RW(
            SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), 1, &spec, &data, &size))
        throw refuse();
    // Frees SDL's buffer on every way out, the throws below included.
    const std::unique_ptr<Uint8, decltype(&SDL_FreeWAV)> owner(data, &SDL_FreeWAV);
    SDL_AudioCVT conversion;
    if (SDL_BuildAudioCVT(&conversion, spec.format, spec.channels, spec.freq, AUDIO_S16SYS, 2, spec.freq) < 0)
        throw refuse();
    // SDL converts in place and may need len_mult times the size on the way. The 1 makes up for
    // halving an odd number: 1001 bytes get 501 values.
    std::vector<int16_t> values(size * static_cast<size_t>(std::max(conversion.len_mult, 1)) / 2 + 1);
    std::memcpy(values.data(), data, size);
    conversion.buf = reinterpret_cast<Uint8*>(values.data());
    conversion.len = conversion.len_cvt = static_cast<int>(size);
    if (conversion.needed && SDL_ConvertAudio(&conversion) != 0)
        throw refuse();
    // len_cvt counts bytes and a pair takes four, so an incomplete pair at the end is dropped:
    // 4003 bytes leave 2000 values.
    values.resize(static_cast<size_t>(conversion.len_cvt) / 4 * 2);
    return std::make_shared<UnpackedSound>(spec.freq, std::move(values));
}

std::shared_ptr<Sound> unpack(const Sound& packed)
{
    std::vector<Vec2> samples(static_cast<size_t>(packed.samples()));
    packed.reader()->read(0, samples);
    std::vector<int16_t> values;
    values.reserve(samples.size() * 2);
    // 1.0 would become 32768, one more than 16 bits hold, and decoded Vorbis can go beyond 1;
    // hence the clamp.
    for (const Vec2 sample : samples)
        for (const float value : {sample.x, sample.y})
            values.push_back(static_cast<int16_t>(std::clamp(value * 32768, -32768.0f, 32767.0f)));
    return std::make_shared<UnpackedSound>(packed.rate(), std::move(values));
}

const AssetLoader<Sound> Loader({{"sounds/", ".ogg"}, {"sounds/", ".wav"}},
    [](AssetFile& file) { return readSound(file.bytes(), file.path()); });

} // namespace

std::shared_ptr<Sound> readSound(std::vector<uint8_t> bytes, const std::string& path)
{
    // The first bytes decide, not the ending of the name: an Ogg file called .wav is read as Ogg.
    if (bytes.size() < 4 || std::memcmp(bytes.data(), "OggS", 4) != 0)
        return readWave(bytes, path);
    auto packed = readVorbis(std::move(bytes), path);
    return packed->seconds() <= LongestUnpacked ? unpack(*packed) : packed;
}

} // namespace eng
