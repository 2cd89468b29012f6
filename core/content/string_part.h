#pragma once

#include <string>
#include <vector>

/// Keeps banned words out of what players write and read. Case does not matter, nor do blanks within a word.
/// Characters are counted in UTF-16 units.
class StringPart {
  public:
    static StringPart& ins();

    /// Loads the words; until they are there everything is allowed.
    void InitData();
    /// Whether the text contains a banned word.
    bool DetectionViolate(const std::string& info) const;
    /// The text with a star for every letter of a banned word.
    std::string EditText(const std::string& info) const;

    /// The longest beginning of the text that is no wider than `count`: ASCII characters count 1, others 2, and those
    /// of two units, like emoji, 4.
    static std::string GetTransCharNum(const std::string& text, int count);
    static int SingleCharTrans(char16_t unit) { return unit < 0x80 ? 1 : 2; }
    /// A star for each unit of the text.
    static std::string starnumber(const std::string& text);
    /// A blank that may stand within a word.
    static bool DetectionChar(char16_t unit) { return unit == ' ' || unit == '\t' || unit == '\n' || unit == '\r'; }

  private:
    /// In the file's order.
    std::vector<std::u16string> ViolateList;
};
