#include "engine/data/Yaml.h"

#include <yaml-cpp/eventhandler.h>
#include <yaml-cpp/exceptions.h>
#include <yaml-cpp/parser.h>

#include <sstream>
#include <unordered_set>

#include "engine/base/Error.h"
#include "engine/base/Text.h"

namespace engine {
namespace {

/// Builds the nodes from the parser's events, so that nothing is held twice.
class Builder : public YAML::EventHandler {
 public:
  explicit Builder(const std::string& file) : file_(std::make_shared<std::string>(file)) {}

  TextNode take() { return std::move(root_); }
  std::shared_ptr<const std::string> file() const { return file_; }

  void OnDocumentStart(const YAML::Mark&) override {}
  void OnDocumentEnd() override {}
  void OnNull(const YAML::Mark& mark, YAML::anchor_t) override { add(node(mark, TextNode::Kind::None)); }
  void OnAlias(const YAML::Mark& mark, YAML::anchor_t) override {
    node(mark, TextNode::Kind::None).fail("aliases are not supported");
  }
  void OnScalar(const YAML::Mark& mark, const std::string& tag, YAML::anchor_t, const std::string& text) override {
    TextNode scalar = node(mark, TextNode::Kind::Scalar);
    scalar.text = text;
    scalar.quoted = tag == "!";
    if (!scalar.quoted) refuseTag(scalar, tag);
    add(std::move(scalar));
  }
  void OnSequenceStart(const YAML::Mark& mark, const std::string& tag, YAML::anchor_t,
                       YAML::EmitterStyle::value) override {
    open(node(mark, TextNode::Kind::List), tag);
  }
  void OnSequenceEnd() override { close(); }
  void OnMapStart(const YAML::Mark& mark, const std::string& tag, YAML::anchor_t, YAML::EmitterStyle::value) override {
    open(node(mark, TextNode::Kind::Map), tag);
  }
  void OnMapEnd() override { close(); }

 private:
  struct Level {
    TextNode node;
    std::string name;
    bool hasName = false;
    /// Of the members, once there are so many that comparing with each would take long.
    std::unordered_set<std::string> names;

    bool hasMember(const std::string& member) {
      constexpr size_t kFew = 32;
      if (node.members.size() < kFew) return node.find(member);
      if (names.empty()) {
        for (const TextNode::Member& one : node.members) names.insert(one.name);
      }
      return !names.insert(member).second;
    }
  };

  TextNode node(const YAML::Mark& mark, TextNode::Kind kind) const {
    TextNode result;
    result.kind = kind;
    result.file = file_;
    result.line = mark.line + 1;
    return result;
  }
  static void refuseTag(const TextNode& node, const std::string& tag) {
    if (!tag.empty() && tag != "?") node.fail(concat("tags are not supported: ", tag));
  }
  void open(TextNode node, const std::string& tag) {
    refuseTag(node, tag);
    levels_.push_back({std::move(node), {}, false, {}});
  }
  void close() {
    TextNode done = std::move(levels_.back().node);
    levels_.pop_back();
    add(std::move(done));
  }
  void add(TextNode node) {
    if (levels_.empty()) {
      root_ = std::move(node);
      return;
    }
    Level& level = levels_.back();
    if (level.node.isList()) {
      level.node.items.push_back(std::move(node));
    } else if (!level.hasName) {
      if (!node.isScalar()) node.fail("the name of a member must be a text");
      if (level.hasMember(node.text)) node.fail(concat("\"", node.text, "\" stands here twice"));
      level.name = std::move(node.text);
      level.hasName = true;
    } else {
      level.node.members.push_back({std::move(level.name), std::move(node)});
      level.hasName = false;
    }
  }

  std::shared_ptr<const std::string> file_;
  std::vector<Level> levels_;
  TextNode root_;
};

}  // namespace

TextNode parseYaml(std::string_view text, const std::string& file) {
  Builder builder(file);
  try {
    std::istringstream stream{std::string(text)};
    YAML::Parser parser(stream);
    parser.HandleNextDocument(builder);
    TextNode root = builder.take();
    if (parser.HandleNextDocument(builder)) builder.take().fail("a second document begins here");
    if (!root.file) root.file = builder.file();
    return root;
  } catch (const YAML::Exception& error) {
    throw FormatError(concat(file, ":", error.mark.line + 1, ": ", error.msg));
  }
}

}  // namespace engine
