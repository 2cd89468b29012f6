/*
 * Loads the table of texts for the chosen language and keeps labels in step with it. SetLanguage
 * stores the choice and starts loading; its callback parses the JSON list and passes the table to
 * show, which puts it in place, refreshes the labels and then announces the change. Table and
 * bindings live in one shared state, which the destroy hook of a bound label also uses to drop its
 * entry. Until a table has arrived lookups find nothing and labels keep what they show. The other
 * functions work on text alone: they write emoji as codes and reverse Arabic for drawing.
 */
#include "core/content/text_manage.h"

#include <fmt/format.h>
#include <unicode/unistr.h>

#include <algorithm>
#include <cstdint>
#include <map>
#include <nlohmann/json.hpp>
#include <optional>

#include "core/content/emoji_codes.h"
#include "core/content/language_label.h"
#include "core/hub/destroy_listener.h"
#include "core/hub/part_mgr.h"
#include "core/resources/app_const.h"
#include "core/resources/resource_manager.h"
#include "core/tools/guard.h"
#include "core/tools/loger.h"
#include "core/tools/ordered_map.h"
#include "core/tools/strings.h"
#include "engine/base/characters.h"
#include "engine/elements/text.h"
#include "engine/files/preferences.h"
#include "engine/scene/world.h"

namespace {

using Texts = std::map<int, std::string>;

// The reference turns empty when the label dies, so it is tested before use.
struct Binding {
    engine::Ref<engine::Text> label;
    int id;
    TextManaage::OnChange onchange;
};

struct State {
    Texts textdata;
    /// By the label's identity; the last bound comes last.
    OrderedMap<std::uint64_t, Binding> bindings;
};

// Allocated once and not deleted, so a destroy hook that runs late at exit still finds the
// bindings.
State& state() {
    static State& all = *new State;  // outlives the scene
    return all;
}

// No value means that the number is unknown, which differs from a text that is empty: callers
// leave the label alone in the first case and show "" in the second.
std::optional<std::string> textOf(int id) {
    const auto text = state().textdata.find(id);
    return text == state().textdata.end() ? std::nullopt : std::optional(text->second);
}

/// Letters are joined and turned when they are drawn; only the digits are another script's.
std::string withArabicDigits(const std::string& text) {
    std::string result;
    for (const char sign : text) {
        // U+0660 to U+0669 are the bytes D9 A0 to D9 A9 in UTF-8, so '3' becomes D9 A3. The bytes
        // of longer characters are outside ASCII and cannot be taken for digits.
        if (sign >= '0' && sign <= '9')
            result += {'\xD9', static_cast<char>(0xA0 + sign - '0')};
        else
            result += sign;
    }
    return result;
}

/// Throws when the file is no list. Single texts that cannot be used are logged and left out.
Texts readTexts(const std::string& file, bool arabic) {
    const nlohmann::json entries = nlohmann::json::parse(file);
    if (!entries.is_array()) throw std::runtime_error("it is no list");
    Texts texts;
    for (const nlohmann::json& entry : entries) {
        try {
            const std::string name = entry.at("name");
            // Of two entries with the same id the first one stays, as emplace does not overwrite.
            texts.emplace(entry.at("id").get<int>(), arabic ? withArabicDigits(name) : name);
        } catch (const std::exception& error) {
            Loger::Error("text " + entry.dump() + " is left out: " + error.what());
        }
    }
    return texts;
}

// Goes by a list of keys taken beforehand, because an onchange may bind or cancel labels and so
// change the map. The label bound last is served first.
void updateBoundLabels() {
    std::vector<std::uint64_t> labels;
    for (const auto& [label, binding] : state().bindings) labels.push_back(label);
    std::ranges::reverse(labels);
    for (const std::uint64_t label : labels) {
        // Looked up anew for each key: an earlier onchange may have removed this binding or given
        // it another number.
        const Binding* found = state().bindings.find(label);
        if (!found) continue;
        // The copy keeps the callback alive while it runs, even when it binds or cancels its own
        // label.
        const Binding binding = *found;
        const auto text = textOf(binding.id);
        if (!binding.label) {
            state().bindings.take(label);
        } else if (text) {
            binding.label->showText(binding.id, *text);
            if (binding.onchange) guarded("text", std::to_string(binding.id), [&] { binding.onchange(*text); });
        }
    }
}

/// Labels that only got their text when their screen was made, like those of copied list cells.
void updateOtherLabels() {
    engine::World& world = engine::World::instance();
    for (const engine::Node* root : {&world.sceneRoot(), &world.survivors()})
        for (engine::Text* label : root->collect<engine::Text>(true)) {
            const auto id = label->textId();
            // A label without a number, or with one that the table lacks, keeps its present text.
            if (const auto text = id ? textOf(*id) : std::nullopt) label->showText(*id, *text);
        }
}

// Steps by code point, not by UTF-16 unit: U+1F600 takes two units but becomes one letter, so
// reversing the letters cannot tear it apart.
std::u32string lettersOf(const std::string& text) {
    const icu::UnicodeString units = icu::UnicodeString::fromUTF8(text);
    std::u32string letters;
    for (std::int32_t at = 0; at < units.length(); at = units.moveIndex32(at, 1))
        letters += static_cast<char32_t>(units.char32At(at));
    return letters;
}

std::string textOf(const std::u32string& letters) {
    icu::UnicodeString units;
    for (const char32_t letter : letters) units.append(static_cast<UChar32>(letter));
    std::string text;
    return units.toUTF8String(text);
}

bool isArabic(char32_t letter) {
    return letter >= 0x600 && letter <= 0x6F0;
}

/// Reverses each run of letters that `belongs` accepts.
void reverseRuns(std::string& text, bool (*belongs)(char32_t letter)) {
    std::u32string letters = lettersOf(text);
    // Each round finds the next run and turns it, so with capitals for accepted letters "abXYZc"
    // becomes "abZYXc". Without a further run both ends meet at the end of the text, nothing is
    // turned and the loop stops.
    for (auto from = letters.begin(); from != letters.end();) {
        from = std::find_if(from, letters.end(), belongs);
        const auto to = std::find_if_not(from, letters.end(), belongs);
        std::reverse(from, to);
        from = to;
    }
    text = textOf(letters);
}

void show(Texts texts) {
    // The table comes first because both updates read it. Bound labels follow the general walk,
    // which may have reached them by their own number, so that the binding has the last word.
    // Listeners are told last and find the new texts.
    state().textdata = std::move(texts);
    updateOtherLabels();
    updateBoundLabels();
    engine::log(engine::LogLevel::Debug, "===============================加载语言完成！！");
    PartMgr::Event(PartEvent::CHANGE_LANGUAGE);
    LanguageLabel::UpdateLabel();
}

}  // namespace

std::string TextManaage::CurType() {
    return CurLan < 0 ? "" : LanType.at(static_cast<std::size_t>(CurLan)).asset;
}

void TextManaage::InitSetLanguage() {
    // Set before any loading, so the engine asks here from the start and gets "" for the time
    // being.
    engine::setTextSource(GetTextInfo);
    engine::log(engine::LogLevel::Debug, "================系统语言：" + AppConst::lang());
    if (engine::Preferences::has("language")) {
        engine::log(engine::LogLevel::Debug, "========================已经设置过语言！");
        return SetLanguage(static_cast<int>(engine::Preferences::integer("language")));
    }
    // Compared with the device column, so "Indonesian" gives row 2. A language without a row falls
    // back to row 0, English.
    const auto own = std::ranges::find(LanType, AppConst::lang(), &Language::device);
    SetLanguage(own == LanType.end() ? 0 : static_cast<int>(own - LanType.begin()));
}

void TextManaage::SetLanguage(int index) {
    // A stored or given index outside the table becomes 0: with five rows, 5 and -1 both mean
    // English.
    const int known = index >= 0 && index < static_cast<int>(LanType.size()) ? index : 0;
    engine::Preferences::set("language", known);
    if (known == CurLan) return;
    CurLan = known;
    // The index is captured by value to recognise late files. If 1 is chosen and then 2, the file
    // for 1 finds CurLan at 2 and is dropped; past that check CurType names the language of this
    // very file.
    const auto loaded = [language = CurLan](const std::shared_ptr<const std::string>& file) {
        if (language != CurLan) return;  // the player has chosen again meanwhile
        Texts texts;
        try {
            // A missing file takes the same way as a broken one: it is logged and show is not
            // reached, so the former texts stay.
            if (!file) throw std::runtime_error("there is no such file");
            texts = readTexts(*file, CurType() == "Arabic");
        } catch (const std::exception& error) {
            Loger::Debug("============== 加载语言失败 =========== ");
            return Loger::Error(CurType() + ": " + error.what());
        }
        show(std::move(texts));
    };
    Manager::ResourceManager::LoadAsset<std::string>("text/language.ab", CurType(), loaded);
}

std::string TextManaage::GetTextInfo(int id) {
    return textOf(id).value_or("");
}

// Binding again replaces number and callback alike. Only a label without a binding gets a destroy
// hook, which holds the key and not the label, since the label is dying when it runs. A changed
// number moves the binding to the end; the same number leaves it in its place.
void TextManaage::SetTextInfo(int id, engine::Text& label, OnChange onchange) {
    const std::uint64_t key = label.identity().value();
    if (const Binding* old = state().bindings.find(key); !old)
        nyFramework::destroyListener::AddListener(label.node(), [key] { state().bindings.take(key); });
    else if (old->id != id)
        state().bindings.moveToEnd(key);
    state().bindings[key] = {label, id, onchange};
    if (const auto text = textOf(id)) label.showText(id, *text);
    // Called at once with what the label now shows, even if the table has no such text yet.
    if (onchange) onchange(std::string(label.text()));
}

// Binds without a callback, so an onchange given earlier for one of these labels is dropped.
void TextManaage::SetPanelTextInfo(engine::Node& panel) {
    for (engine::Text* label : panel.collect<engine::Text>(true))
        if (const auto id = engine::textIdOf(label->node().name())) SetTextInfo(*id, *label);
}

void TextManaage::Cancel(int id, engine::Text& label) {
    const std::uint64_t key = label.identity().value();
    // The number must still match: a cancel for an old number leaves the label's newer binding
    // alone.
    if (const Binding* bound = state().bindings.find(key); bound && bound->id == id) state().bindings.take(key);
}

std::string TextManaage::DealEmoji(const std::string& source) {
    std::string result;
    const std::vector<std::size_t> starts = engine::characterStarts(source);
    // Two neighbouring entries enclose one character, so the loop ends one entry early and counts
    // on the last entry being the end of the text.
    for (std::size_t i = 0; i + 1 < starts.size(); ++i) {
        const std::string character = source.substr(starts[i], starts[i + 1] - starts[i]);
        if (!isWrittenAsCode(character)) {
            result += character;
            continue;
        }
        const std::string code = toUnicode(character);
        engine::log(engine::LogLevel::Debug, "特殊字符:" + character + ",转换后：" + code);
        result += "[" + code + "]";
    }
    return result;
}

void TextManaage::toArabic(std::string& text) {
    reverseRuns(text, isArabic);
}

void TextManaage::toAllAravic(std::string& text) {
    // Spaces belong to the run, so the words change places too: where toArabic turns "AB CD" into
    // "BA DC", this gives "DC BA".
    reverseRuns(text, [](char32_t letter) { return letter == ' ' || isArabic(letter); });
}

std::string TextManaage::toAllAravic1(const std::string& text) {
    std::u32string letters = lettersOf(text);
    // One sign at most is dropped, so "ab" with two spaces behind it becomes " ba".
    if (!letters.empty() && (letters.back() == '\n' || letters.back() == ' ')) letters.pop_back();
    std::ranges::reverse(letters);
    return textOf(letters);
}

std::string TextManaage::toUnicode(const std::string& characters) {
    const icu::UnicodeString units = icu::UnicodeString::fromUTF8(characters);
    std::string code;
    for (int32_t at = 0; at < units.length(); at = units.moveIndex32(at, 1)) {
        const auto sign = static_cast<std::uint32_t>(units.char32At(at));
        // The first number is written even if it is zero, later zeros are skipped. Four digits are
        // the minimum: '#' followed by U+FE0F and U+20E3 gives "0023_fe0f_20e3".
        if (code.empty())
            code = fmt::format("{:04x}", sign);
        else if (sign != 0)
            code += fmt::format("_{:04x}", sign);
    }
    return code;
}
