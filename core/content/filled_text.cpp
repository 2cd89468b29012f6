/*
 * Puts `what` in place of every "|%|" of a text; the search continues behind the inserted words,
 * so a mark within them stays.
 */
#include "core/content/filled_text.h"

#include <string_view>

#include "core/content/text_manage.h"

std::string filledText(int id, const std::string& what) {
    constexpr std::string_view Place = "|%|";
    std::string text = TextManaage::GetTextInfo(id);
    for (std::size_t at = 0; (at = text.find(Place, at)) != std::string::npos; at += what.size())
        text.replace(at, Place.size(), what);
    return text;
}
