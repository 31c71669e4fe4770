/*
 * Collects the names of a scene tree by recursion into one text and pushes it as a single entry,
 * skipping the walk when the file log is off.
 */
#include "core/logging/FileLogEx.h"

#include "core/logging/FileLog.h"
#include "engine/scene/SceneObject.h"

namespace brelm {
namespace {

void appendTree(std::string& text, const Transform& node, std::string indent) {
  indent += '\t';
  text += "\n" + indent + node.object()->name();
  for (const Ptr<Transform>& child : node.children()) appendTree(text, *child, indent);
}

}  // namespace

void FileLogEx::LogTree(const Ptr<Transform>& root) {
  if (!FileLog::Enable()) return;
  std::string text;
  appendTree(text, *root, "");
  FileLog::Push(text);
}

}  // namespace brelm
