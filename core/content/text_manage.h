#pragma once

#include <array>
#include <functional>
#include <string>

namespace engine {
class Node;
class Text;
}  // namespace engine

/// All texts that the player sees, by number, in his language. Labels that are bound to a number change with it.
class TextManaage {
  public:
    struct Language {
        /// As the player reads it, as the file with the texts is called, and as the device calls it.
        const char *display, *asset, *device;
    };
    /// No device calls its language like the last row does: a Chinese one starts in English.
    static constexpr std::array<Language, 5> LanType{{{"English", "English", "English"},
                                                      {"ไทย", "Thai", "Thai"},
                                                      {"Indonesia", "Indonesia", "Indonesian"},
                                                      {"عربى", "Arabic", "Arabic"},
                                                      {"中文", "Chinese", "简体中文"}}};
    /// -1 until there is one.
    static inline int CurLan = -1;
    /// The file's name, as "Arabic".
    static std::string CurType();

    /// The language that the player chose, else the device's.
    static void InitSetLanguage();
    /// Remembers the choice at once; the texts change when they have been loaded.
    static void SetLanguage(int index);

    /// "" when there is no such text.
    static std::string GetTextInfo(int id);

    using OnChange = std::function<void(const std::string& text)>;
    /// Binds the label to a text until it is bound to another one or dies. `onchange` hears each new text.
    static void SetTextInfo(int id, engine::Text& label, OnChange onchange = {});
    /// Binds all labels below, hidden ones too, whose object is called like "Text_12".
    static void SetPanelTextInfo(engine::Node& panel);
    /// Sets the label free.
    static void Cancel(int id, engine::Text& label);

    /// Writes each emoji as its code, like "[1f600]".
    static std::string DealEmoji(const std::string& source);
    /// For drawers that write everything from left to right; ours turns Arabic by itself. Reverses each run of Arabic
    /// letters, and of Arabic letters with the spaces between them.
    static void toArabic(std::string& text);
    static void toAllAravic(std::string& text);
    /// The whole text reversed, without the line break or space at its end.
    static std::string toAllAravic1(const std::string& text);
    /// The numbers of a text's characters, like "2764_fe0f".
    static std::string toUnicode(const std::string& characters);
};
