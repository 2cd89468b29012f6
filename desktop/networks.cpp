/*
 * Plays the login and share dialogs of social networks. A login takes the remembered name, or asks
 * for one on a sheet, and sends it to the server; the account in its reply goes to the game in the
 * wording of that network. With a sheet, a failed try leads back to the question until it works or
 * the user cancels.
 */
#include "desktop/networks.h"

#include "core/content/text_manager.h"
#include "desktop/answer.h"
#include "desktop/memory.h"
#include "desktop/sheet.h"
#include "net/clients/phone.h"
#include "net/rpc/reply_head.h"

namespace {

using Reply = std::shared_ptr<Phone::LogInRsp>;
using Finish = std::function<void(const Reply& reply)>;

struct Network {
    const char *title, *key;
    /// How its answers call things.
    const char *id, *name, *picture;
};

// The entries are static, so callbacks may keep references to them long after the caller has
// returned. Any type but Facebook gets Google's entry.
const Network& networkOf(Sso::LoginMethodType type) {
    static const Network facebook{"Facebook", "facebook", "userid", "name", "icon"};
    static const Network google{"Google", "google", "id", "displayname", "picture"};
    return type == Sso::LmtFacebook ? facebook : google;
}

void answer(const Network& network, const Phone::LogInRsp& account) {
    answerGame({{"key", network.key},
                {"method", "login"},
                {network.id, std::to_string(account.id())},
                {"token", account.token()},
                {network.name, account.name()},
                {"gender", std::to_string(account.gender())},
                {network.picture, account.picture()}});
}

// An empty id under the network's own id key tells the game that nobody has logged in.
void giveUp(const Network& network) {
    answerGame({{"key", network.key}, {"method", "login"}, {network.id, ""}});
}

void ask(Sso::LoginMethodType type, const std::string& name, Finish finish) {
    Phone::LogInReq request;
    request.set_network(type);
    request.set_name(name);
    GClientPhone::LogIn(request, std::move(finish));
}

void askForName(Sheet& sheet, Sso::LoginMethodType type, const std::string& text);

// Handles the answer to askForName. Any button but the first cancels; the first sends the name
// and, on failure, calls askForName again on the same sheet, hence the declaration above.
void press(Sheet& opened, Sso::LoginMethodType type, Sheet::Button button) {
    const Network& network = networkOf(type);
    if (button != Sheet::First) {
        opened.close();
        return giveUp(network);
    }
    const std::string name = opened.written();
    // This page has no buttons and no answer, so nothing can be pressed while the request is under
    // way.
    opened.show({.title = network.title, .text = "One moment ..."});
    ask(type, name, [=, &network, sheet = engine::Ref(opened)](const Reply& reply) {
        // The sheet may have been destroyed before the reply came; then the login ends here.
        if (!sheet) return;
        // No reply at all means the server was not reached, while a reply that reports failure
        // means the name was not accepted; the text differs accordingly.
        if (!succeeded(reply, NoHead::IsFailure))
            return askForName(*sheet, type, reply ? "Please write a name." : "Nobody answers. Try again?");
        // Stored only after the server has accepted the name, because logIn uses a stored name
        // without asking.
        PhoneMemory::write(network.key, name);
        sheet->close();
        answer(network, *reply);
    });
}

void askForName(Sheet& sheet, Sso::LoginMethodType type, const std::string& text) {
    sheet.show({.title = std::string("Log in to ") + networkOf(type).title,
                .text = text,
                .buttons = {"Log in", "Cancel"},
                .field = "Your name"},
               [type](Sheet& answered, Sheet::Button button) { press(answered, type, button); });
}

}  // namespace

void Networks::logIn(Sso::LoginMethodType type) {
    const Network& network = networkOf(type);
    if (const std::string known = PhoneMemory::read(network.key); !known.empty())
        return ask(type, known, [&network](const Reply& reply) {
            // No sheet is open here, so a failure, even a lost reply, goes to the game at once
            // instead of asking again.
            succeeded(reply, NoHead::IsFailure) ? answer(network, *reply) : giveUp(network);
        });
    Sheet::open([type](Sheet& sheet) { askForName(sheet, type, "Any name will do. Who comes with it is you."); });
}

void Networks::share(const std::string& network, const std::string& link) {
    const std::string message = "Come and play Wool Duel with me!\n" + link;
    Sheet::open([=](Sheet& opened) {
        opened.show({.title = "Share on " + network, .text = message, .buttons = {"Copy", "Close"}},
                    [message](Sheet& sheet, Sheet::Button button) {
                        // Copying takes the whole message including the invitation line, not just
                        // the link. Either button closes the sheet.
                        if (button == Sheet::First) TextManager::Copy(message);
                        sheet.close();
                    });
    });
}
