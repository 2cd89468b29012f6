/*
 * Measures the texts of five languages against the labels of the screens in the bundles. A first
 * pass opens the bundles, loads their fonts and gathers the texts by language and id; a second
 * builds each template and scene and asks textsOf which ids a label may show. fits then compares
 * every such text with the label's size. The passes cannot be merged, because a screen may need
 * fonts and texts from a bundle that is read later.
 */
#include <nlohmann/json.hpp>

#include <filesystem>
#include <map>

#include "engine/drawing/font_set.h"
#include "engine/elements/text.h"
#include "engine/files/bundle.h"
#include "engine/files/template.h"
#include "engine/files/template_element.h"
#include "engine/scene/canvas.h"
#include "tests/support/content_fixture.h"

namespace {

using Texts = std::map<int, std::string>;

/// Labels that the code fills, by the end of their path.
const std::map<std::string, std::vector<int>> filledByCode{
    {"/HintPanel/Text", {48, 72, 153, 180, 181, 199, 204, 208, 216, 217, 239, 248, 249}},
    {"/ForbidPanel/Text", {1477}},
    {"/PopUpPanel/txt", {122}},
    {"/btn_yes/Text", {123}},
    {"/EvaluatePanel/bg/txt", {251}},
    {"/EvaluatePanel/bg/btn_submit/txt", {253}},
    {"/turn_your", {77}},
    {"/turn_part", {74}},
    {"/turn_oppo", {78}},
    {"/round_txt", {135, 136, 137, 138}},
    {"/slider_turn/tx_process", {74, 78}},
    {"/slider_turn_1/tx_process", {74, 77}},
    {"/tx_Name", {125}}};

// Builds the path from the root down by recursion, with a slash before each name, so that an
// ending such as "/btn_yes/Text" matches whole names only.
std::string pathOf(const engine::Node& node) {
    return (node.parent() ? pathOf(*node.parent()) : "") + "/" + node.name();
}

// The label's own name is asked first, then the table of endings, then the tutorial's steps. An
// empty result means that the label is not checked.
std::vector<int> textsOf(const engine::Node& label) {
    if (const auto id = engine::textIdOf(label.name())) return {*id};
    const std::string path = pathOf(label);
    for (const auto& [end, ids] : filledByCode)
        if (path.ends_with(end)) return ids;
    // The bubbles of the tutorial's steps.
    constexpr std::string_view bubble = "/guide_";
    constexpr int firstStep = 5601;
    // atoi stops at the slash after the number: "/guide_3/Text" gives step 3 and so text 5603.
    // Without a number it gives 0, and the label is passed over.
    if (const std::size_t at = path.rfind(bubble); at != std::string::npos && path.ends_with("/Text"))
        if (const int step = std::atoi(path.c_str() + at + bubble.size())) return {firstStep - 1 + step};
    return {};
}

// A wrapping label may grow downwards, so its height at the given width counts; any other is
// judged by its width alone. Two units of height and one of width are tolerated.
bool fits(const engine::Text& label, const std::string& text) {
    const engine::Vec2 place = label.node().size();
    return label.style().wrap ? label.preferredHeight(text, place.x) <= place.y + 2
                              : label.preferredWidth(text) <= place.x + 1;
}

TEST(Screens, HaveRoomForTheirTextsInEveryLanguage) {
    std::vector<std::shared_ptr<engine::Bundle>> bundles;
    std::map<std::string, Texts> languages;
    for (const auto& file : std::filesystem::recursive_directory_iterator(std::string(BUNDLES) + "/ANDROID/ab")) {
        if (file.path().extension() != ".ab") continue;
        const auto& bundle = bundles.emplace_back(engine::Bundle::openNow(file.path().string()));
        ASSERT_TRUE(bundle) << file.path();
        engine::loadFonts(*bundle);
        for (const char* language : {"English", "Arabic", "Chinese", "Indonesia", "Thai"})
            if (const auto texts = bundle->bytes("text", language))
                for (const nlohmann::json& text : nlohmann::json::parse(*texts))
                    languages[language][text.at("id")] = text.at("name");
    }
    ASSERT_EQ(languages.size(), 5u);

    engine::World::reset();
    engine::World::instance().setCanvasSize({750, 1334});
    int checked = 0;
    for (const auto& bundle : bundles)
        for (const char* type : {"template", "scene"})
            for (const std::string& name : bundle->names(type)) {
                const auto screen = engine::Template::read(name, *bundle->bytes(type, name))->make();
                screen->setParent(&engine::World::instance().sceneRoot());
                for (const engine::Text* label : screen->collect<engine::Text>(true))
                    for (const int id : textsOf(label->node()))
                        for (const auto& [language, texts] : languages) {
                            // at() throws for an id that a language lacks, so a missing text fails
                            // the test as well.
                            EXPECT_TRUE(fits(*label, texts.at(id)))
                                << pathOf(label->node()) << ", " << language << ": " << texts.at(id);
                            ++checked;
                        }
                screen->destroy();
                engine::World::instance().step(0);
            }
    // Guards against passing with hardly a label found. One label with 13 ids adds 65 checks, 13
    // for each of the five languages.
    EXPECT_GT(checked, 1000);
    engine::World::reset();
}

}  // namespace
