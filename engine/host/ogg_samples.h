#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

bool isOgg(std::string_view bytes);

/// A sound file in Ogg Vorbis. Throws when it can't be read.
class OggSamples {
  public:
    /// `bytes` must live as long as this.
    explicit OggSamples(std::string_view bytes);
    ~OggSamples();

    double seconds() const;
    int rate() const;
    int channels() const;
    /// All of it, the channels of each moment beside each other.
    std::vector<float> decode();

  private:
    struct File;
    std::unique_ptr<File> file_;
};

}  // namespace engine
