/*
 * Decodes Ogg Vorbis from memory: vorbisfile reads through the callbacks of Reader, which walk
 * over the caller's bytes without copying them first. The constructor opens the stream, the
 * questions about length, rate and channels leave the position alone, and decode moves it to the
 * end.
 */
#include "engine/host/ogg_samples.h"

#define OV_EXCLUDE_STATIC_CALLBACKS
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cstring>
#include <stdexcept>

namespace engine {
namespace {

/// The bytes as the decoder wants to read them.
struct Reader {
    std::string_view bytes;
    std::size_t at = 0;

    static std::size_t read(void* to, std::size_t size, std::size_t count, void* source) {
        Reader& self = *static_cast<Reader*>(source);
        // Cannot wrap around, as seek refuses places beyond the end and read stops there. At the
        // end it gives 0, which the decoder takes for the end of the file.
        const std::size_t length = std::min(size * count, self.bytes.size() - self.at);
        std::memcpy(to, self.bytes.data() + self.at, length);
        self.at += length;
        return size == 0 ? 0 : length / size;
    }
    static int seek(void* source, ogg_int64_t offset, int whence) {
        Reader& self = *static_cast<Reader*>(source);
        const std::size_t from = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? self.at : self.bytes.size();
        const ogg_int64_t target = static_cast<ogg_int64_t>(from) + offset;
        if (target < 0 || target > static_cast<ogg_int64_t>(self.bytes.size())) return -1;
        self.at = static_cast<std::size_t>(target);
        return 0;
    }
    static long tell(void* source) { return static_cast<long>(static_cast<Reader*>(source)->at); }
};

}  // namespace

// Lives on the heap because vorbisfile keeps the address of the reader between calls.
struct OggSamples::File {
    Reader reader;
    OggVorbis_File vorbis{};
};

bool isOgg(std::string_view bytes) {
    return bytes.starts_with("OggS");
}

OggSamples::OggSamples(std::string_view bytes) : file_(std::make_unique<File>(File{{bytes}})) {
    // There is nothing to close, since the bytes belong to the caller.
    const ov_callbacks calls{Reader::read, Reader::seek, nullptr, Reader::tell};
    // When this throws, the destructor does not run, so ov_clear there meets only streams that
    // were opened.
    if (ov_open_callbacks(&file_->reader, &file_->vorbis, nullptr, 0, calls) != 0)
        throw std::runtime_error("a sound that cannot be read");
}

OggSamples::~OggSamples() {
    ov_clear(&file_->vorbis);
}

double OggSamples::seconds() const {
    return ov_time_total(&file_->vorbis, -1);
}

int OggSamples::rate() const {
    return static_cast<int>(ov_info(&file_->vorbis, -1)->rate);
}

int OggSamples::channels() const {
    return ov_info(&file_->vorbis, -1)->channels;
}

std::vector<float> OggSamples::decode() {
    const auto count = static_cast<std::size_t>(channels());
    std::vector<float> samples;
    // The total counts moments, not single values: a second of stereo at 44100 needs room for
    // 88200 floats.
    samples.reserve(static_cast<std::size_t>(ov_pcm_total(&file_->vorbis, -1)) * count);
    constexpr int Most = 4096;
    float** channel = nullptr;
    int part = 0;
    // Zero is the end, a negative result a hole: then the inner loop does nothing and reading goes
    // on. The decoder gives one array per channel, which are woven together here, for stereo as
    // left, right, left, right.
    for (long read; (read = ov_read_float(&file_->vorbis, &channel, Most, &part)) != 0;) {
        // A hole in the data is passed over.
        for (long i = 0; i < read; ++i)
            for (std::size_t c = 0; c < count; ++c) samples.push_back(channel[c][i]);
    }
    return samples;
}

}  // namespace engine
