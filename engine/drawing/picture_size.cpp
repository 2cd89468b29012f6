#include "engine/drawing/picture_size.h"

#include <stdexcept>

namespace engine {
namespace {

class Head {
  public:
    explicit Head(std::string_view file) : file_(file) {}
    int byte(std::size_t place) const {
        if (place >= file_.size()) throw std::runtime_error("the picture file is cut off");
        return static_cast<unsigned char>(file_[place]);
    }
    int word(std::size_t place) const { return byte(place) << 8 | byte(place + 1); }

  private:
    std::string_view file_;
};

PictureSize pngSize(const Head& head) {
    if (head.word(16) != 0 || head.word(20) != 0) throw std::runtime_error("the picture is too large");
    return {head.word(18), head.word(22)};
}

PictureSize jpegSize(const Head& head) {
    std::size_t place = 2;
    while (true) {
        if (head.byte(place) != 0xff) throw std::runtime_error("the picture file is damaged");
        const int kind = head.byte(place + 1);
        // Frame heads are C0 to CF, apart from three tables in the same range.
        if (kind >= 0xc0 && kind <= 0xcf && kind != 0xc4 && kind != 0xc8 && kind != 0xcc)
            return {head.word(place + 7), head.word(place + 5)};
        // A marker may be preceded by any number of FF bytes.
        place += kind == 0xff ? 1 : 2 + head.word(place + 2);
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
