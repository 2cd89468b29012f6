#pragma once

#include <map>
#include <memory>
#include <string>

#include "desktop/sheet.h"
#include "engine/host/host_bridge.h"
#include "protocol/phone/phone.pb.h"

/// The phone's store. The server knows what it sells, and credits what was bought.
class Store {
  public:
    using Values = engine::HostBridge::Values;

    /// Lists for the game what can be bought with its credential.
    void init(const Values& values);
    void buy(const Values& values);

  private:
    /// The first button sends the order; when it is sent again, it keeps its number.
    void offer(Sheet& sheet, const Phone::OrderReq& order, const Sheet::Page& page);
    void order(Sheet& sheet, const Phone::OrderReq& order);

    std::shared_ptr<const std::string> credential_;
    std::map<std::string, Phone::Goods> goods_;
};
