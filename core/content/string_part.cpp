/*
 * Finds and masks listed words in what players write, and measures and cuts texts. InitData loads
 * the list; DetectionViolate and EditText then compare without the characters that DetectionChar
 * picks out, so that these cannot split a word. Work is done in UTF-16 units, and results go back
 * to UTF-8.
 */
#include "core/content/string_part.h"

#include <unicode/utf16.h>

#include <algorithm>

#include "core/resources/resource_manager.h"
#include "core/tools/strings.h"
#include "core/tools/utf16.h"
#include "engine/base/log.h"

namespace {

std::u16string withoutBlanks(std::u16string text) {
    std::erase_if(text, StringPart::DetectionChar);
    return text;
}

}  // namespace

StringPart& StringPart::ins() {
    static StringPart part;
    return part;
}

void StringPart::InitData() {
    // Until the file has arrived the list is empty: nothing is found and nothing is masked.
    ViolateList.clear();
    Manager::ResourceManager::LoadAsset<std::string>(
        "text/violate.ab", "keyword", [this](const std::shared_ptr<const std::string>& file) {
            if (!file) return;
            std::vector<std::u16string> words;
            for (const std::string& line : split(*file, '\n'))
                if (std::u16string word = withoutBlanks(toUtf16(line)); !word.empty()) words.push_back(std::move(word));
            ViolateList = std::move(words);
            engine::log(engine::LogLevel::Debug,
                        "======================加载违禁词：" + std::to_string(ViolateList.size()));
        });
}

bool StringPart::DetectionViolate(const std::string& info) const {
    const std::u16string letters = withoutBlanks(toUtf16(info)), small = lowerCase(letters);
    const auto found = std::ranges::find_if(
        ViolateList, [&](const std::u16string& word) { return small.find(lowerCase(word)) != std::u16string::npos; });
    if (found == ViolateList.end()) return false;
    engine::log(engine::LogLevel::Debug, "info:" + toUtf8(letters) + ",违禁词：" + toUtf8(*found));
    return true;
}

std::string StringPart::EditText(const std::string& info) const {
    const std::u16string original = toUtf16(info), letters = withoutBlanks(original);
    std::u16string edited = letters;
    // Each word gives way to as many stars as it has units, so the length stays the same and the
    // skipped characters can go back to their old places.
    for (const std::u16string& word : ViolateList)
        edited = ReplaceTextFunc::ReplaceText(std::move(edited), word, std::u16string(word.size(), u'*'), false);
    if (edited == letters) return info;
    // Must run from front to back. With skipped characters at 1 and 3 of five units, the three
    // letters first get the one at 1, which makes 3 the right place for the next.
    for (std::size_t i = 0; i < original.size(); ++i)
        if (DetectionChar(original[i])) edited.insert(i, 1, original[i]);
    return toUtf8(edited);
}

std::string StringPart::starnumber(const std::string& text) {
    // One star for each UTF-16 unit, so an emoji made of a surrogate pair gives two.
    return std::string(toUtf16(text).size(), '*');
}

std::string StringPart::GetTransCharNum(const std::string& text, int count) {
    const std::u16string units = toUtf16(text);
    std::size_t end = 0;
    for (int width = 0; end < units.size();) {
        // The two halves of an emoji stay together.
        const std::size_t next = end + (U16_IS_LEAD(units[end]) && end + 1 < units.size() ? 2 : 1);
        for (std::size_t i = end; i < next; ++i) width += SingleCharTrans(units[i]);
        // Checked before `end` moves, so a character that would exceed `count` is dropped whole.
        // If the first one is already too wide, the result is empty.
        if (width > count) break;
        end = next;
    }
    return toUtf8(std::u16string_view(units).substr(0, end));
}
