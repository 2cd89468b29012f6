#pragma once

#include <concepts>
#include <cstdint>
#include <memory>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <string>
#include <tuple>

// What the members of a voice room tell each other over its voice channel: a type, and an object with these members.

/// A line of the chat.
struct VoiceChatText {
    static constexpr const char* type = "txt";
    /// Of the server, in nanoseconds.
    std::int64_t time = 0;
    std::int64_t uid = 0;
    std::string info;

    std::int64_t sender() const { return uid; }
    static auto members() {
        return std::tuple(std::pair("time", &VoiceChatText::time), std::pair("uid", &VoiceChatText::uid),
                          std::pair("info", &VoiceChatText::info));
    }
};

/// Somebody asks for a piece of a prop.
struct GiftChatText {
    static constexpr const char* type = "get_prop";
    std::int64_t uid = 0;
    /// The kind of piece.
    std::int32_t giftid = 0;
    /// The server's number of the request.
    std::int64_t seqId = 0;

    std::int64_t sender() const { return uid; }
    static auto members() {
        return std::tuple(std::pair("uid", &GiftChatText::uid), std::pair("giftid", &GiftChatText::giftid),
                          std::pair("seqId", &GiftChatText::seqId));
    }
};

/// Somebody has given him one.
struct InfoChatText {
    static constexpr const char* type = "send_prop";
    std::int64_t fromuid = 0, touid = 0, seqId = 0;
    std::int32_t giftid = 0;

    std::int64_t sender() const { return fromuid; }
    static auto members() {
        return std::tuple(std::pair("fromuid", &InfoChatText::fromuid), std::pair("touid", &InfoChatText::touid),
                          std::pair("seqId", &InfoChatText::seqId), std::pair("giftid", &InfoChatText::giftid));
    }
};

template <class BarrageText>
std::string writeBarrage(const BarrageText& text) {
    nlohmann::ordered_json object;
    const auto write = [&](const auto& member) { object[member.first] = text.*member.second; };
    std::apply([&](const auto&... member) { (write(member), ...); }, BarrageText::members());
    return object.dump(-1, ' ', false, nlohmann::ordered_json::error_handler_t::replace);
}

/// Throws when the text is no such object.
template <class BarrageText>
std::shared_ptr<BarrageText> readBarrage(const std::string& text) {
    const auto object = nlohmann::json::parse(text);
    const auto read = std::make_shared<BarrageText>();
    const auto take = [&](const auto& member) {
        auto& value = (*read).*member.second;
        const nlohmann::json& given = object.at(member.first);
        if constexpr (std::integral<std::remove_reference_t<decltype(value)>>)
            if (!given.is_number_integer()) throw std::invalid_argument("no whole number: " + given.dump());
        given.get_to(value);
    };
    std::apply([&](const auto&... member) { (take(member), ...); }, BarrageText::members());
    return read;
}
