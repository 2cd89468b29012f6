#pragma once

// Numbers of contents that the code itself names, written like 122_text. The packer of the assets finds them by these
// endings and reports every number that a table or a language lacks.

constexpr int operator""_text(unsigned long long id) {
    return static_cast<int>(id);
}
/// A row of 08_Sound.
constexpr int operator""_sound(unsigned long long id) {
    return static_cast<int>(id);
}
/// A row of 00_define.
constexpr int operator""_define(unsigned long long id) {
    return static_cast<int>(id);
}
/// A row of 00_All.
constexpr int operator""_item(unsigned long long id) {
    return static_cast<int>(id);
}
