#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/scene/node.h"

namespace engine {

using Attributes = std::map<std::string, std::string, std::less<>>;

/// A screen as read from its file, ready to be made any number of times.
class Template {
  public:
    /// Throws with line and reason when the text is no template.
    static std::shared_ptr<const Template> read(const std::string& name, const std::string& xml);
    ~Template();

    /// A new copy without parent; sizes and positions are final.
    Ref<Node> make() const;
    /// The same below an existing node, as its children.
    void makeInto(Node& root) const;
    const std::string& name() const { return name_; }

    /// Whether puppets stand in the poses meant for previews.
    static bool showsPoses;
    struct Element;

  private:
    Template(std::string name, std::unique_ptr<Element> root);
    std::string name_;
    std::unique_ptr<Element> root_;
};
using TemplatePtr = std::shared_ptr<const Template>;

/// Higher modules say here what `<part type="NAME" .../>` adds to a node.
void registerPart(const std::string& type, std::function<std::unique_ptr<Component>(const Attributes&)> make);

/// What a label called "Text_002" shows at first; the language code fills it in.
void setTextSource(std::function<std::string(int id)> source);

}  // namespace engine
