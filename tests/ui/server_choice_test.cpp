/*
 * Checks which server a test build remembers and how a tester picks it. The choice lives in the
 * preferences as a name and an address, which chosen() reads back as one string. One test calls
 * ServerChoice directly, one types an address into the panel and confirms it, and one presses
 * digit buttons until the tap code runs the callback. The fixture puts three servers and that code
 * into the shared settings.
 */
#include "net/server_choice.h"
#include "core/settings/settings.h"
#include "engine/elements/controls.h"
#include "engine/elements/input_field.h"
#include "tests/support/panel_fixture.h"
#include "ui/panels/panels.h"
#include "ui/panels/select_ip.h"
#include "ui/touch/util_button.h"

namespace {

using engine::Preferences;

class ServerChoices : public PanelTest {
  protected:
    ServerChoices() {
        Settings::current().testBuild = Settings::TestBuild{.servers = {{"正式服", "main:443", "MAIN/"},
                                                                        {"测试服", "test:443", "TEST/"},
                                                                        {"开发服", "dev:443", "DEV/"}},
                                                            .tapCode = "80725"};
    }
    // The settings are shared by all tests of the process, so they go back to their defaults here.
    ~ServerChoices() override { Settings::current() = {}; }

    static std::string chosen() { return Preferences::text("SelectIPName") + " " + Preferences::text("SelectIP"); }
};

TEST_F(ServerChoices, AreKeptForTestersOnly) {
    ServerChoice::Init();
    EXPECT_EQ(chosen(), "测试服 test:443");
    ServerChoice::choose("开发服");
    // An unknown name leaves the earlier choice alone, and the Init after it keeps what is stored
    // instead of returning to the second server.
    ServerChoice::choose("nowhere");
    ServerChoice::Init();
    EXPECT_EQ(chosen(), "开发服 dev:443");
    ServerChoice::chooseOwn("10.0.0.7:443");
    ServerChoice::Init();
    EXPECT_EQ(chosen(), "zdy 10.0.0.7:443");

    Settings::current().testBuild.reset();
    // Emptied first, so that has() can only be true if one of the two calls below writes
    // something.
    Preferences::removeAll();
    ServerChoice::Init();
    ServerChoice::chooseOwn("10.0.0.7:443");
    EXPECT_FALSE(Preferences::has("SelectIPName") || Preferences::has("SelectIP"));
}

TEST_F(ServerChoices, TakeTheAddressThatIsTyped) {
    using HotFixProject::Controller::selectIPCtrl;
    registerUiPanels();
    panels.Open<selectIPCtrl>();
    const engine::Node* panel = nullptr;
    ASSERT_TRUE(stepUntil([&] { return (panel = canvas->find("Layer3/selectIPPanel")) != nullptr; }));
    engine::Node& field = panel->at("zdy/InputField");
    EXPECT_TRUE(field.at("Placeholder").active());
    field.need<engine::InputField>().write("10.0.0.7:443");
    EXPECT_FALSE(field.at("Placeholder").active());
    EXPECT_TRUE(panel->at("zdy/active").active());
    Util_Button::onClick(panel->at("btn_confirm").need<engine::Button>());
    EXPECT_EQ(chosen(), "zdy 10.0.0.7:443");
}

TEST_F(ServerChoices, OpenWithTheSecretNumber) {
    for (const char digit : std::string("0123456789")) {
        engine::Node& button = add(std::string(1, digit));
        button.setParent(canvas.get());
        button.add<engine::Button>();
    }
    int opened = 0;
    const SceneLogin::SelectIPBtn secret(*canvas, [&] { ++opened; });
    const auto opens = [&](const std::string& digits) {
        const int before = opened;
        for (const char digit : digits) {
            Util_Button::onClick(canvas->at(std::string(1, digit)).need<engine::Button>());
            // Two presses of one button need a moment between them.
            for (int i = 0; i < 40; ++i) engine::World::instance().step(1 / 60.f);
        }
        return opened > before;
    };
    EXPECT_FALSE(opens("12345"));
    // Presses carry over from one call to the next: after 8072 the following 8 is wrong as a fifth
    // digit but right as a first one.
    EXPECT_FALSE(opens("8072"));
    EXPECT_TRUE(opens("80725")) << "its first digit begins anew";
    // A completed code leaves nothing behind, so its last four digits alone do not open the panel
    // again.
    EXPECT_FALSE(opens("0725"));
}

}  // namespace
