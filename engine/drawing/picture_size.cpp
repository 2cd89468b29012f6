/*
 * Finds a picture's width and height in the bytes of a PNG or JPEG file without decoding it. The
 * signature chooses the format, and all reading goes through one bounds-checked view, so a file
 * that ends early throws instead of being read past its end. A PNG may also tell its density.
 */
#include "engine/drawing/picture_size.h"

#include <algorithm>
#include <cstdint>
#include <stdexcept>

namespace engine {
namespace {

class Head {
  public:
    explicit Head(std::string_view file) : file_(file) {}
    int byte(std::size_t place) const {
        if (place >= file_.size()) throw std::runtime_error("the picture file is cut off");
        // Where char is signed, a byte of 0xff would otherwise become -1 and match no marker.
        return static_cast<unsigned char>(file_[place]);
    }
    // The high byte comes first: 01 02 is 258.
    int word(std::size_t place) const { return byte(place) << 8 | byte(place + 1); }
    std::uint32_t number(std::size_t place) const {
        return static_cast<std::uint32_t>(word(place)) << 16 | static_cast<std::uint32_t>(word(place + 2));
    }
    bool has(std::size_t place, std::string_view text) const {
        // substr throws when it starts beyond the end; the limit turns that into a plain no.
        return file_.substr(std::min(place, file_.size())).starts_with(text);
    }

  private:
    std::string_view file_;
};

/// From the chunk that tells the dots of a metre, if there is one before the pixels.
float pngDensity(const Head& head) {
    constexpr float DotsOfAMetre = 96 / .0254f;
    constexpr std::size_t FirstChunk = 8, Around = 12;
    // A chunk has its length, name and check sum around the data, four bytes each. Without pixels
    // the walk ends in the exception of Head.
    for (std::size_t chunk = FirstChunk; !head.has(chunk + 4, "IDAT"); chunk += Around + head.number(chunk)) {
        if (!head.has(chunk + 4, "pHYs")) continue;
        const std::uint32_t dots = head.number(chunk + 8);
        // Unit 1 is the metre. About 3780 dots give a density of 1, 7559 about 2; other units
        // count as 1.
        return head.byte(chunk + 16) == 1 && dots > 0 ? static_cast<float>(dots) / DotsOfAMetre : 1;
    }
    return 1;
}

PictureSize pngSize(const Head& head) {
    // Both sizes have four bytes, and the upper two must be zero, so 65535 is the most.
    if (head.word(16) != 0 || head.word(20) != 0) throw std::runtime_error("the picture is too large");
    return {head.word(18), head.word(22), pngDensity(head)};
}

PictureSize jpegSize(const Head& head) {
    // Starts behind the two-byte opening marker. A segment's length counts its own two bytes but
    // not the marker: a length of 16 moves on by 18.
    std::size_t place = 2;
    while (true) {
        if (head.byte(place) != 0xff) throw std::runtime_error("the picture file is damaged");
        const int kind = head.byte(place + 1);
        // Frame heads are C0 to CF, apart from three tables in the same range.
        if (kind >= 0xc0 && kind <= 0xcf && kind != 0xc4 && kind != 0xc8 && kind != 0xcc)
            return {head.word(place + 7), head.word(place + 5)};
        // A marker may be preceded by any number of FF bytes.
        place += kind == 0xff ? 1 : static_cast<std::size_t>(2 + head.word(place + 2));
    }
}

}  // namespace

PictureSize readPictureSize(std::string_view file) {
    const Head head(file);
    PictureSize size;
    if (file.starts_with("\x89PNG\r\n\x1a\n"))
        size = pngSize(head);
    else if (file.starts_with("\xff\xd8\xff"))
        size = jpegSize(head);
    else
        throw std::runtime_error("neither a PNG nor a JPEG picture");
    if (size.width == 0 || size.height == 0) throw std::runtime_error("the picture is empty");
    return size;
}

}  // namespace engine
