#include "engine/trees/TreeTemplate.h"

#include <algorithm>

#include "engine/base/TextNode.h"
#include "engine/trees/TreeRuntime.h"

namespace engine {
namespace {

/// Other modules may have a class of the same short name: the task is meant.
const TypeInfo* findTaskType(const std::string& name) {
  const TypeInfo& task = *TypeRegistry::find<TreeTask>();
  const TypeInfo* found = TypeRegistry::find(name);
  if (found && found->isA(task)) return found;
  for (const TypeInfo* type : TypeRegistry::all()) {
    if (type->shortName() == name && type->isA(task)) return type;
  }
  return nullptr;
}

}  // namespace

struct TreeTemplate::Reader {
  TreeTemplate& tree;
  const Loader& loader;
  /// The files that are being read, each referred to by the one before.
  std::vector<std::string> open;

  void readTree(const TextNode& text, int parent) {
    for (const auto& [name, node] : text.members) {
      if (name != "tree" && name != "variables" && name != "root") node.fail(concat("unknown member \"", name, "\""));
    }
    if (const TextNode* variables = text.find("variables")) {
      // What the outer tree says about a variable wins.
      for (const auto& [name, variable] : readVariables(*variables)) tree.variables_.add(name, variable);
    }
    if (!readTask(text.at("root"), parent)) text.at("root").fail("the root is disabled");
  }

  /// Gives false for a disabled task, which leaves no trace.
  bool readTask(const TextNode& text, int parent) {
    static const TextNode kNoParameters;
    if (text.isScalar()) return readTask(text, text.text, kNoParameters, parent);
    if (!text.isMap() || text.members.size() != 1) text.fail("a task is a class name, alone or with its parameters");
    const TextNode& parameters = text.members[0].node;
    if (!parameters.isNone() && !parameters.isMap()) parameters.fail("a task's parameters are a group of members");
    return readTask(text, text.members[0].name, parameters, parent);
  }

  bool readTask(const TextNode& text, const std::string& className, const TextNode& parameters, int parent) {
    if (parameters.get("disabled", false)) return false;
    if (className == "TreeReference") {
      readReference(parameters.isMap() ? parameters.at("tree") : text, parent);
      return true;
    }
    const TypeInfo* type = findTaskType(className);
    if (!type || !type->canCreate()) text.fail(concat("there is no task \"", className, "\""));

    const int id = tree.nodes_.count();
    Node node;
    node.original = as<TreeTask>(type->create());
    node.type = type;
    node.fields = type->fields();
    std::erase_if(node.fields, [](const FieldInfo* field) { return !field->set; });
    node.name = parameters.get("name", type->shortName());
    node.instant = parameters.get("instant", true);
    node.parent = parent;
    node.isConditional = as<TreeConditional>(node.original) != nullptr;
    if (parent >= 0) {
      const Node& above = tree.nodes_[parent];
      node.composite = as<TreeComposite>(above.original) ? parent : above.composite;
    }
    for (const auto& [name, value] : parameters.members) setParameter(node, name, value);
    if (const auto composite = as<TreeComposite>(node.original)) node.abort = composite->abort;
    tree.nodes_.push_back(std::move(node));
    if (parent >= 0) tree.nodes_[parent].children.push_back(id);
    readChildren(text, parameters.find("children"), id);
    tree.nodes_[id].last = tree.nodes_.count() - 1;
    return true;
  }

  void readChildren(const TextNode& text, const TextNode* children, int id) {
    const auto parent = as<TreeParent>(tree.nodes_[id].original);
    if (children) {
      if (!parent) children->fail("this task has no children");
      if (!children->isList()) children->fail("the children are a list");
      for (const TextNode& child : children->items) readTask(child, id);
    }
    if (!parent) return;
    const int count = tree.nodes_[id].children.count();
    if (count == 0) text.fail("this task needs a child that is not disabled");
    if (count > parent->maxChildren()) text.fail("this task has too many children");
  }

  void readReference(const TextNode& path, int parent) {
    const std::string file = path.as<std::string>();
    if (!loader) path.fail("there is nobody to load other trees");
    if (std::find(open.begin(), open.end(), file) != open.end()) path.fail("the tree contains itself");
    open.push_back(file);
    readTree(loader(file), parent);
    open.pop_back();
  }

  void setParameter(Node& node, const std::string& name, const TextNode& value) {
    if (name == "children" || name == "name" || name == "disabled" || name == "instant") return;
    const FieldInfo* field = node.type->field(name);
    if (!field) value.fail(concat(node.type->shortName(), " has no parameter \"", name, "\""));
    if (value.isList() && std::ranges::any_of(value.items, namesVariable)) {
      const auto list = make<ValueList>();
      for (const TextNode& item : value.items)
        list->items.add(namesVariable(item) ? Value(variableNamed(item)) : item.value());
      if (!guardCast([&] { field->set(*node.original, list); })) value.fail(concat("this does not fit \"", name, "\""));
    } else if (!namesVariable(value)) {
      value.assignTo(*node.original, *field);
    } else if (!guardCast([&] { field->set(*node.original, variableNamed(value)); })) {
      value.fail(concat("the variable \"", value.text.substr(1), "\" does not fit \"", name, "\""));
    }
  }

  static bool namesVariable(const TextNode& value) {
    return value.isScalar() && !value.quoted && value.text.starts_with('$');
  }

  Ptr<TreeVariable> variableNamed(const TextNode& value) const {
    const std::string wanted = value.text.substr(1);
    const Ptr<TreeVariable>* variable = tree.variables_.get(wanted);
    if (!variable) variable = TreeRuntime::get().globals().get(wanted);
    if (!variable) value.fail(concat("there is no variable \"", wanted, "\""));
    return *variable;
  }

  template <class F>
  static bool guardCast(F set) {
    try {
      set();
      return true;
    } catch (const InvalidCast&) {
      return false;
    }
  }
};

Ptr<TreeTemplate> TreeTemplate::read(const TextNode& text, const Loader& loader) {
  const auto tree = make<TreeTemplate>();
  tree->name_ = text.at("tree").as<std::string>();
  Reader{*tree, loader, {}}.readTree(text, -1);
  return tree;
}

OrderedMap<std::string, Ptr<TreeVariable>> TreeTemplate::readVariables(const TextNode& text) {
  OrderedMap<std::string, Ptr<TreeVariable>> result;
  for (const auto& [className, group] : text.members) {
    const TypeInfo* type = TypeRegistry::find(className);
    if (!type || !type->isA(*TypeRegistry::find<TreeVariable>()))
      group.fail(concat("there are no variables of type \"", className, "\""));
    for (const auto& [name, value] : group.members) {
      const auto variable = as<TreeVariable>(type->create());
      variable->name = name;
      value.assignTo(*variable, *type->field("value"));
      if (!result.add(name, variable)) value.fail(concat("there are two variables \"", name, "\""));
    }
  }
  return result;
}

}  // namespace engine
