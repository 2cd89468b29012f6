#pragma once

/// Labels that carry the number of their text as a value: components of the type "LanguageLabel".
struct LanguageLabel {
    static constexpr const char* mType = "LanguageLabel";
    static void Init();
    /// Gives all of them their text again.
    static void UpdateLabel();
};
