/*
 * Plays Ogg Vorbis from memory without unpacking the whole of it. readVorbis() opens the file once
 * for its rate and length, then hands the bytes to a PackedSound. Each reader that this gives out
 * has a decoder of its own and refers to the sound's bytes, so it must end before the sound. A
 * read drops the samples before its start, decodes until enough are there and fills up with
 * silence if the file gives no more.
 */
#include "engine/audio/Vorbis.h"

#include "engine/base/Error.h"

#include <cstring>
#include <vorbis/vorbisfile.h>

namespace eng {

namespace {

/// An open file in memory.
class VorbisFile {
public:
    explicit VorbisFile(std::span<const uint8_t> bytes)
        : m_bytes(bytes)
    {
        // The library keeps `this` for its callbacks, so the object must stay where it is; copying
        // is deleted for that reason. There is no close callback because the bytes belong to
        // somebody else.
        constexpr ov_callbacks Calls{read, seek, nullptr, tell};
        m_isOpen = ov_open_callbacks(this, &m_file, nullptr, 0, Calls) == 0;
    }
    ~VorbisFile()
    {
        // A failed open has already cleaned up m_file, so only an open one is cleared.
        if (m_isOpen)
            ov_clear(&m_file);
    }
    VorbisFile(const VorbisFile&) = delete;
    VorbisFile& operator=(const VorbisFile&) = delete;

    bool isOpen() const { return m_isOpen; }
    OggVorbis_File* get() { return &m_file; }

private:
    static size_t read(void* to, size_t size, size_t count, void* self)
    {
        auto& file = *static_cast<VorbisFile*>(self);
        const size_t taken = std::min(size * count, file.m_bytes.size() - file.m_at);
        std::memcpy(to, file.m_bytes.data() + file.m_at, taken);
        file.m_at += taken;
        // Counts whole items as fread does; 0 tells the library that the data has ended.
        return size == 0 ? 0 : taken / size;
    }
    static int seek(void* self, ogg_int64_t offset, int from)
    {
        auto& file = *static_cast<VorbisFile*>(self);
        const auto size = static_cast<ogg_int64_t>(file.m_bytes.size());
        const ogg_int64_t start = from == SEEK_SET ? 0
            : from == SEEK_END                     ? size
                                                   : static_cast<ogg_int64_t>(file.m_at);
        if (start + offset < 0 || start + offset > size)
            return -1;
        file.m_at = static_cast<size_t>(start + offset);
        return 0;
    }
    static long tell(void* self) { return static_cast<long>(static_cast<VorbisFile*>(self)->m_at); }

    std::span<const uint8_t> m_bytes;
    size_t m_at = 0;
    OggVorbis_File m_file{};
    bool m_isOpen = false;
};

class VorbisReader final : public SoundReader {
public:
    explicit VorbisReader(std::span<const uint8_t> bytes)
        : m_file(bytes)
    {
    }

private:
    void read(int64_t from, std::span<Vec2> samples) override
    {
        // From here on m_start equals `from`. Samples handed out stay in m_unpacked until the next
        // call, because the mixer's reads overlap by a few samples.
        keep(from);
        while (
            m_start + static_cast<int64_t>(m_unpacked.size()) < from + static_cast<int64_t>(samples.size()))
            if (!unpackMore())
                break; // a damaged file: the rest is silence
        const size_t offset = static_cast<size_t>(from - m_start);
        const size_t there
            = m_unpacked.size() > offset ? std::min(m_unpacked.size() - offset, samples.size()) : 0;
        std::copy_n(
            m_unpacked.begin() + static_cast<ptrdiff_t>(offset * (there > 0)), there, samples.begin());
        std::fill(samples.begin() + static_cast<ptrdiff_t>(there), samples.end(), Vec2(0));
    }

    /// Drops what lies before; jumps when that sample is neither here nor next.
    void keep(int64_t from)
    {
        const int64_t end = m_start + static_cast<int64_t>(m_unpacked.size());
        // The decoder stands at `end`. With 1000 to 5096 unpacked, 1512 drops 512 samples, 5096
        // empties the buffer and decoding just goes on, while 0 needs a seek.
        if (from >= m_start && from <= end) {
            m_unpacked.erase(m_unpacked.begin(), m_unpacked.begin() + (from - m_start));
        } else {
            m_unpacked.clear();
            ov_pcm_seek(m_file.get(), from);
        }
        m_start = from;
    }

    bool unpackMore()
    {
        constexpr int Most = 4096;
        float** channels = nullptr;
        int section = 0;
        // Gives at most 4096 samples, often fewer, so read() calls this in a loop. The channels
        // belong to the library and hold only until its next call, hence the copy below.
        const long count = ov_read_float(m_file.get(), &channels, Most, &section);
        if (count == OV_HOLE)
            return true; // damaged there; it goes on behind
        if (count <= 0)
            return false;
        const float* left = channels[0];
        // Mono goes to both ears; of more than two channels the first two are heard. The count is
        // asked for by section, as chained streams may differ in it.
        const float* right = channels[ov_info(m_file.get(), section)->channels > 1 ? 1 : 0];
        for (long i = 0; i < count; ++i)
            m_unpacked.emplace_back(left[i], right[i]);
        return true;
    }

    VorbisFile m_file;
    std::vector<Vec2> m_unpacked;
    int64_t m_start = 0; // of what is unpacked
};

class PackedSound final : public Sound {
public:
    PackedSound(int rate, int64_t samples, std::vector<uint8_t> bytes)
        : Sound(rate, samples)
        , m_bytes(std::move(bytes))
    {
    }

private:
    std::shared_ptr<SoundReader> reader() const override { return std::make_shared<VorbisReader>(m_bytes); }
    std::vector<uint8_t> m_bytes;
};

} // namespace

std::shared_ptr<Sound> readVorbis(std::vector<uint8_t> bytes, const std::string& path)
{
    int rate = 0;
    int64_t samples = 0;
    {
        // The block closes the file before `bytes` is moved away, since `file` refers to them.
        VorbisFile file(bytes);
        if (!file.isOpen())
            throw Error(ErrorKind::InvalidData, path + " is no Ogg Vorbis file");
        rate = static_cast<int>(ov_info(file.get(), -1)->rate);
        samples = ov_pcm_total(file.get(), -1);
    }
    // The length is negative when the library can't tell it. A rate of 0 would make seconds()
    // divide by zero.
    if (rate <= 0 || samples < 0)
        throw Error(ErrorKind::InvalidData, path + " doesn't say how long it is");
    return std::make_shared<PackedSound>(rate, samples, std::move(bytes));
}

} // namespace eng
