#pragma once

#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/node.h"

namespace nyFramework {

/// Shows a text as a row of pictures, one for each character, centred on its node. The pictures are called after the
/// characters: "num-7", and "num-plus" and "num-minus" for those that a name cannot hold.
class ny_number final : public engine::Component {
  public:
    explicit ny_number(std::string atlas) : atlas_(std::move(atlas)) {}

    const std::string& value() const { return value_; }
    void setValue(const std::string& value);
    std::unique_ptr<engine::Component> copy() const override;
    void relink(const Twin& twin) override;

  private:
    std::string atlas_, value_;
    std::vector<engine::Ref<engine::Node>> iList;
};

}  // namespace nyFramework
