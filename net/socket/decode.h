#pragma once

#include <google/protobuf/message.h>

#include <memory>
#include <stdexcept>
#include <string_view>

/// Fills a message from its bytes; throws when they are none. What this client doesn't know is dropped, so that a
/// message sent back carries only what it may.
inline void decodeInto(google::protobuf::Message& message, std::string_view bytes) {
    if (!message.ParseFromArray(bytes.data(), static_cast<int>(bytes.size())))
        throw std::invalid_argument("these bytes are no " + message.GetTypeName());
    message.DiscardUnknownFields();
}

template <class Message>
std::shared_ptr<Message> decode(std::string_view bytes) {
    auto message = std::make_shared<Message>();
    decodeInto(*message, bytes);
    return message;
}
