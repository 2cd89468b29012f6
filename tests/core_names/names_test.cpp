#include "core/names/names.h"

#include <gtest/gtest.h>

namespace {

TEST(Names, WhatShowsNothingIsBlank) {
    const std::pair<const char*, bool> cases[] = {
        {"", true},
        {" \t\n", true},
        {"\u3000\u3000", true},        // as wide as a letter
        {"\u200b", true},              // of no width
        {"\u00a0\u2007\u202f", true},  // that no line breaks at
        {"\ufeff\u2060\u200d", true},  // that only join
        {"\u3164\u115f", true},        // letters that only fill
        {"\u2800", true},
        {"\u202e\u00ad\ufe0f", true},
        {"\xff\xc0", true},  // no text at all
        {"a", false},
        {"\u3000\u732b\u3000", false},
        {"\u200b.\u200b", false},
        {"\U0001f468\u200d\U0001f469", false},  // a family, joined
        {"\u0645\u0650", false},
    };
    for (const auto& [name, blank] : cases) EXPECT_EQ(isBlank(name), blank) << '"' << name << '"';
}

}  // namespace
