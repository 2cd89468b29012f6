/*
 * Keeps one registration for each button in a shared map and sends its clicks through onClick(),
 * which holds back those that follow too soon. Register() hangs a listener on the button and a
 * hook on its node; Cancel() takes both away again, whether it is called directly or by the hook.
 */
#include "ui/touch/util_button.h"

#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "core/hub/frame_hub.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"

namespace {

constexpr int ClickSound = 3_sound;

}  // namespace

std::map<engine::Key, Util_Button::Registration>& Util_Button::registrations() {
    static std::map<engine::Key, Registration> all;
    return all;
}

void Util_Button::Register(engine::Button& button, Action click, float interval, CancelAction cancel) {
    if (const auto known = registrations().find(button); known != registrations().end()) {
        known->second.click = std::move(click);
        known->second.cancel = std::move(cancel);
        known->second.interval = interval;
        // Lies before the clock's start, so the default interval of .5 has already passed.
        // Listener and hook stay those of the first registration.
        known->second.lastTime = -1;
        return;
    }
    button.clicked.clear();
    button.clicked.add([&button] { onClick(button); });
    // The button's memory lasts until its node's hooks have run.
    const engine::Node::HookId hook = button.node().onDestroy([&button] { Cancel(button); });
    registrations()[button] = {std::move(click), std::move(cancel), interval, -1, hook};
}

void Util_Button::onClick(engine::Button& button) {
    const auto known = registrations().find(button);
    if (known == registrations().end()) return;
    DataManager::PlaySound(ClickSound, -1);
    const double now = nyFramework::ny_update::TotalTime;
    // A refused click does not start the wait anew: with .5, after a click at 10.0 one at 10.3 is
    // refused and one at 10.6 passes.
    if (known->second.interval >= now - known->second.lastTime) return;
    known->second.lastTime = now;
    // Kept alive: the click may end its own registration.
    const Action click = known->second.click;
    if (click) click();
}

void Util_Button::Cancel(engine::Button& button) {
    // The entry leaves the map before the cancel action runs, so that action may register the
    // button again, and a nested Cancel() finds nothing.
    const auto ended = registrations().extract(engine::Key(button));
    if (ended.empty()) return;
    button.clicked.clear();
    // Otherwise each new registration would leave one more hook on the node.
    button.node().removeOnDestroy(ended.mapped().hook);
    if (ended.mapped().cancel) ended.mapped().cancel(button);
}

void Util_Button::ActiveButton(engine::Button& button, bool active) {
    button.setInteractable(active);
    for (engine::Image* image : button.node().collect<engine::Image>(true)) image->setGrey(!active);
    for (engine::Text* text : button.node().collect<engine::Text>(true)) text->setGrey(!active);
}
