/*
 * Lists the servers of a test build, keeps one of them or a typed address marked, and hands the
 * choice to ServerChoice. The entries are clones of the hidden node "ip", and their node names tie
 * them to the marks: taps, typing and load() go through mark(), which also sets chosen_. confirm()
 * stores chosen_ and then sets the gRPC client up again. A separate set of buttons collects digits
 * until they equal the build's code, and then calls what it was given.
 */
#include "ui/panels/select_ip.h"

#include <utility>

#include "core/settings/settings.h"
#include "core/startup/game_manager.h"
#include "core/tools/loger.h"
#include "engine/elements/input_field.h"
#include "engine/elements/text.h"
#include "net/rpc/grpc_client.h"
#include "net/server_choice.h"
#include "ui/panels/dialog.h"
#include "ui/touch/util_button.h"

using engine::Button;

namespace SceneLogin {

SelectIP::SelectIP(engine::Node& root, std::function<void()> close) : gameObject(root), close_(std::move(close)) {
    root.setActive(false);
    if (auto* dialog = root.get<Dialog>()) dialog->returnToo = true;
    root.at("ip").setActive(false);
    root.at("btn_guide").setActive(false);
    addServers();
    Util_Button::Register(root.at("zdy").need<Button>(), [this] { mark(ServerChoice::Own); });
    Util_Button::Register(root.at("btn_confirm").need<Button>(), [this] { confirm(); });
    // Needs the entries of addServers(), because mark() walks the children that exist by then.
    load();
    // Whoever types an address wants that server.
    root.at("zdy/InputField").need<engine::InputField>().valueChanged.add([this](const std::string&) {
        mark(ServerChoice::Own);
    });
}

void SelectIP::addServers() {
    constexpr float Pitch = 150;
    const auto& build = Settings::current().testBuild;
    if (!build) return;
    float y = 0;
    for (const auto& server : build->servers) {
        const engine::Ref<engine::Node> entry = gameObject->at("ip").clone();
        entry->setParent(&gameObject->at("server"));
        entry->setLocalPosition({0, y});
        entry->setScale(1);
        entry->setName(server.name);
        entry->at("Text").need<engine::Text>().setText(server.name + server.gateway);
        entry->setActive(true);
        // ServerChoice hears of a listed server at the tap, while a typed address waits for
        // confirm().
        Util_Button::Register(entry->need<Button>(), [this, name = server.name] {
            mark(name);
            ServerChoice::choose(name);
        });
        // Three servers lie at 0, -150 and -300.
        y -= Pitch;
    }
}

void SelectIP::load() {
    const auto& build = Settings::current().testBuild;
    const std::string name = ServerChoice::name();
    gameObject->at("zdy/InputField").need<engine::InputField>().setText(ServerChoice::ownAddress());
    mark(name.empty() && build ? build->servers.front().name : name);
}

// Each entry is switched on or off, so the former mark goes out. A name that fits no entry leaves
// the list unmarked but is still kept in chosen_.
void SelectIP::mark(const std::string& name) {
    chosen_ = name;
    gameObject->at("zdy/active").setActive(name == ServerChoice::Own);
    for (const auto& entry : gameObject->at("server").children()) entry->at("active").setActive(entry->name() == name);
}

void SelectIP::confirm() {
    if (chosen_ == ServerChoice::Own)
        ServerChoice::chooseOwn(gameObject->at("zdy/InputField").need<engine::InputField>().text());
    else
        ServerChoice::choose(chosen_);
    // Comes after the choice is stored, so that the client is set up with the new one in place.
    GrpcClient::Init();
    close_ ? close_() : Close();
}

void SelectIP::Open() {
    const bool tester = Manager::GameManager::TEST;
    Loger::Debug(std::string("==========test:") + (tester ? "true" : "false"));
    if (!tester) return;
    gameObject->setActive(true);
}

void SelectIP::Close() {
    gameObject->setActive(false);
}

SelectIPBtn::SelectIPBtn(engine::Node& buttons, std::function<void()> open) : open_(std::move(open)) {
    for (Button* button : buttons.collect<Button>(true))
        Util_Button::Register(*button, [this, digit = button->node().name()] { tap(digit); });
}

void SelectIPBtn::tap(const std::string& digit) {
    const auto& build = Settings::current().testBuild;
    if (!build) return;
    const std::string& code = build->tapCode;
    // The code's first digit starts over: with the code 123, the taps 1, 2, 1, 2, 3 leave 123 and
    // open. That digit may therefore occur just once in the code.
    if (code.starts_with(digit)) check.clear();
    check += digit;
    if (check.size() < code.size()) return;
    if (check == code)
        open_();
    else
        check.clear();
}

}  // namespace SceneLogin

namespace HotFixProject::Controller {

void selectIPCtrl::Init() {
    view = std::make_unique<SceneLogin::SelectIP>(*gameObject, [this] { Close(); });
}

}  // namespace HotFixProject::Controller
