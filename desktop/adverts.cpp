#include "desktop/adverts.h"

#include "core/hub/frame_hub.h"
#include "core/tools/strings.h"
#include "desktop/answer.h"
#include "desktop/film.h"
#include "net/clients/phone.h"
#include "net/rpc/ask_until.h"
#include "net/rpc/reply_head.h"

using nyFramework::ny_update;

namespace {

constexpr float FirstFilmSeconds = 1, NextFilmSeconds = 4, BookAgainSeconds = 1;

void tell(const char* notice) {
    answerGame({{"key", "applovin"}, {"method", notice}});
}

void loadFilm(float seconds) {
    ny_update::ClearLater("phone's film");
    ny_update::doLater(
        "phone's film", [] { tell("onadloaded"); }, seconds);
}

/// An answer may get lost; the server books a showing once, however often it is told. Whoever closes the film meanwhile
/// gets his reward all the same, and only then another film: the server pays for the last one only.
void book(Film& playing, std::int64_t showing) {
    Phone::EndFilmReq request;
    request.set_showing(showing);
    askUntil(GClientPhone::EndFilm, std::move(request), {"phone's booking", BookAgainSeconds}, IsAnswer,
             [film = engine::Ref(playing)](const auto& reply) {
                 if (succeeded(reply, NoHead::IsFailure)) tell("onuserrewarded");
                 if (film) film->close();
                 loadFilm(NextFilmSeconds);
             });
}

}  // namespace

void Adverts::init() {
    loadFilm(FirstFilmSeconds);
}

void Adverts::show(const engine::HostBridge::Values& values) {
    Phone::OpenFilmReq request;
    request.set_advert(toNumber<int>(values.at("placement")).value_or(0));
    GClientPhone::OpenFilm(request, [](const std::shared_ptr<Phone::OpenFilmRsp>& reply) {
        if (!succeeded(reply, NoHead::IsFailure)) {
            tell("onaddisplayfailed");
            return loadFilm(NextFilmSeconds);
        }
        tell("onaddisplayed");
        Film::play(
            reply->seconds(), [showing = reply->showing()](Film& film) { book(film, showing); },
            [](bool watched) {
                tell("onadhidden");
                if (!watched) loadFilm(NextFilmSeconds);
            });
    });
}
