#pragma once

#include <functional>
#include <string>
#include <vector>

#include "desktop/cover.h"
#include "engine/base/signal.h"
#include "engine/scene/component.h"

/// A sheet as phones lay it over a game to ask their user something. It outlives scenes, lies above everything and
/// takes the keys: Return presses the first button, Escape the last.
class Sheet final : public engine::Component {
  public:
    struct Page {
        std::string title, text;
        /// Up to three, the main one first. Without any the user has to wait.
        std::vector<std::string> buttons = {};
        /// What to write into the field; "" for none.
        std::string field = "";
    };
    enum Button { First, Second, Third };
    /// The sheet stays until it is closed or shows something else.
    using Answer = std::function<void(Sheet& sheet, Button button)>;

    /// `begin` shows the first page.
    static void open(std::function<void(Sheet& sheet)> begin);

    void show(const Page& page, Answer answer = {});
    /// What stands in the field.
    std::string written() const;
    void close();

  protected:
    void created() override;

  private:
    void press(std::size_t button);

    const Cover cover_;
    engine::Hearing keys_;
    std::size_t buttons_ = 0;
    Answer answer_;
};
