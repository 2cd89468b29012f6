#include "desktop/adverts.h"

#include "core/hub/frame_hub.h"
#include "core/tools/strings.h"
#include "desktop/answer.h"
#include "desktop/film.h"
#include "net/clients/phone.h"
#include "net/rpc/reply_head.h"

using nyFramework::ny_update;

namespace {

constexpr float FirstFilmSeconds = 1, NextFilmSeconds = 4, BookAgainSeconds = 1;
constexpr int MostBookings = 5;

void tell(const char* notice) {
    answerGame({{"key", "applovin"}, {"method", notice}});
}

void loadFilm(float seconds) {
    ny_update::ClearLater("phone's film");
    ny_update::doLater(
        "phone's film", [] { tell("onadloaded"); }, seconds);
}

void leave(Film& film) {
    film.close();
    tell("onadhidden");
    loadFilm(NextFilmSeconds);
}

/// An answer may get lost; the server books a showing once, however often it is told.
void book(Film& playing, std::int64_t showing, int tries) {
    Phone::EndFilmReq request;
    request.set_showing(showing);
    GClientPhone::EndFilm(request, [=, film = engine::Ref(playing)](const std::shared_ptr<Phone::EndFilmRsp>& reply) {
        if (!film) return;
        if (!reply && tries > 1)
            return ny_update::doLater(
                "phone's booking",
                [=] {
                    if (film) book(*film, showing, tries - 1);
                },
                BookAgainSeconds);
        if (succeeded(reply, NoHead::IsFailure)) tell("onuserrewarded");
        leave(*film);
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
        Film::play(reply->seconds(), [showing = reply->showing()](Film& film, bool watched) {
            watched ? book(film, showing, MostBookings) : leave(film);
        });
    });
}
