#pragma once

#include "protocol/common/common.pb.h"
#include "ui/look/head_panel.h"

/// Who a player is, as his own profile and his card for others show it: head, name, number, gender and what he has
/// gathered.
class PlayerFacts {
  public:
    explicit PlayerFacts(engine::Node& root);

    void show(const Common::UserInfo& player);
    void showHead(const Common::UserBasicInfo& card) { head_.LoadInterface(&card); }
    void showName(const std::string& name);
    void showGender(int gender);

  private:
    void write(const char* label, const std::string& text);

    engine::Ref<engine::Node> gameObject;
    HeadPanel head_;
};
