#pragma once

#include <google/protobuf/message_lite.h>

#include <string>

#include "protocol/socket/sys_notify.pb.h"

/// A notice about a hall room, as its voice channel brings it: in hexadecimal text.
inline std::string hallNotice(int biz, int classify, const std::string& content = "") {
    Proto::SysNotify::SingleSysNotify told;
    told.set_biz(static_cast<std::uint32_t>(biz));
    told.set_classify(static_cast<std::uint32_t>(classify));
    told.set_content(content);
    constexpr char Digits[] = "0123456789abcdef";
    std::string hex;
    for (const char byte : told.SerializeAsString()) hex += {Digits[byte >> 4 & 15], Digits[byte & 15], ' '};
    return hex;
}
