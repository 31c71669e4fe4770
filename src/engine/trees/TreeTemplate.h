#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/trees/TreeTask.h"
#include "engine/trees/TreeVariable.h"

namespace engine {

class TextNode;

/// A behaviour tree as a file describes it:
///
///   tree: guard
///   variables:
///     SharedFloat: {NoticeRadius: 12, pause: 0.5}
///   root:
///     Selector:
///       children:
///         - Sequence: {abort: Both, children: [HasTarget, {Wait: {waitTime: $pause}}]}
///         - Idle
///
/// A task is its class name alone or with its parameters. Every task also knows `name` (for logs and other tasks),
/// `disabled` (it is left out) and `instant: false` (the tree goes on only in the next tick).
/// `TreeReference: {tree: path}` stands for the tree of another file.
class TreeTemplate : public Object {
 public:
  /// Gives the text of the tree that a file refers to.
  using Loader = Delegate<TextNode(const std::string& path)>;

  /// Throws FormatError with file, line and cause.
  static Ptr<TreeTemplate> read(const TextNode& text, const Loader& loader = nullptr);
  /// The variables of a group like the one above.
  static OrderedMap<std::string, Ptr<TreeVariable>> readVariables(const TextNode& text);

  const std::string& name() const { return name_; }
  const OrderedMap<std::string, Ptr<TreeVariable>>& variables() const { return variables_; }
  /// The value of a variable, or nullptr when there is none of that name and type.
  template <class T>
  const T* value(const std::string& variable) const {
    const Ptr<TreeVariable>* found = variables_.get(variable);
    const auto* typed = found ? dynamic_cast<const TreeVariableOf<T>*>(found->get()) : nullptr;
    return typed ? &typed->value : nullptr;
  }

  struct Node {
    Ptr<TreeTask> original;
    const TypeInfo* type = nullptr;
    std::vector<const FieldInfo*> fields;
    std::string name;
    bool instant = true;
    int parent = -1;
    List<int> children;
    /// The last task below this one, or this one.
    int last = 0;
    /// The nearest composite above, or -1.
    int composite = -1;
    bool isConditional = false;
    AbortType abort = AbortType::None;
  };
  /// Depth first, the root in front.
  const List<Node>& nodes() const { return nodes_; }

 private:
  struct Reader;
  std::string name_;
  OrderedMap<std::string, Ptr<TreeVariable>> variables_;
  List<Node> nodes_;
};

}  // namespace engine
