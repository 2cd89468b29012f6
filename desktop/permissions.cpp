/*
 * Asks the user for a permission on a sheet and remembers the answer under the permission's name.
 * Only "yes" and "never" are stored.
 */
#include "desktop/permissions.h"

#include <array>

#include "desktop/memory.h"
#include "desktop/sheet.h"
#include "engine/scene/world.h"

using engine::Permission;

namespace {

const std::string Yes = "yes", Never = "never";

}  // namespace

bool Permissions::isGranted(const std::string& permission) {
    return PhoneMemory::read(permission) == Yes;
}

void Permissions::ask(const std::string& permission, std::function<void(Permission)> answered) {
    // Posted rather than called directly, so that the callback does not run inside ask().
    if (PhoneMemory::read(permission) == Never)
        return engine::World::instance().post([=] { answered(Permission::NeverAskAgain); });
    Sheet::open([=](Sheet& opened) {
        opened.show(
            {.title = "Microphone",
             .text = "May Wool Duel use your microphone, so that others hear you?",
             .buttons = {"Allow", "Not now", "Never"}},
            [=](Sheet& sheet, Sheet::Button button) {
                // In the order of the buttons, as the button's number is the index: "Not now" is 1
                // and gives Denied.
                constexpr std::array answers{Permission::Granted, Permission::Denied, Permission::NeverAskAgain};
                if (button == Sheet::First) PhoneMemory::write(permission, Yes);
                // "Not now" leaves nothing behind, so the next request opens the sheet again.
                if (button == Sheet::Third) PhoneMemory::write(permission, Never);
                sheet.close();
                answered(answers[button]);
            });
    });
}
