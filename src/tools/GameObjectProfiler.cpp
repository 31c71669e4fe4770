/*
 * Turns the object trees of the open scenes into one block of bytes and sends it over a fresh TCP
 * connection. The block is complete before the connection is opened, and the call returns or
 * throws only when the sending has ended.
 */
#include "tools/GameObjectProfiler.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstring>

#include "core/tools/PublicTool.h"
#include "engine/data/Json.h"
#include "engine/device/HostNames.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"

namespace brelm {
namespace {

// A node's name carries its facts, parted by ##: an active "Hero" at 1, 2, 3 becomes
// Hero##1##1,2,3. The position is relative to the parent.
Json treeOf(const Transform& node) {
  const Vector3 at = node.localPosition();
  Json children = Json::list();
  for (int i = 0; i < node.childCount(); ++i) children.items().add(treeOf(*node.child(i)));
  const std::string name =
      concat(node.object()->name(), "##", node.object()->isActive() ? 1 : 0, "##", at.x, ",", at.y, ",", at.z);
  return Json::object({{"name", name}, {"childs", children}});
}

std::string framedScenes() {
  std::string bytes;
  for (const Ptr<Scene>& scene : SceneSet::all()) {
    for (const Ptr<SceneObject>& root : scene->roots()) {
      const std::string text = treeOf(*root->transform()).write();
      // In network byte order, and without its own four bytes: a text of 300 bytes is announced as
      // 0, 0, 1, 44.
      const uint32_t length = htonl(static_cast<uint32_t>(text.size()));
      bytes.append(reinterpret_cast<const char*>(&length), sizeof length).append(text);
    }
  }
  return bytes;
}

}  // namespace

void GameObjectProfiler::Send(const std::string& ip, int port) {
  const std::string host = HostNames::isIPv4(ip) ? ip : PublicTool::GetLocalIP(), bytes = framedScenes();
  sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(static_cast<uint16_t>(port))};
  inet_pton(AF_INET, host.c_str(), &address.sin_addr);
  const int link = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  // The frame waits for this; a tool that does not listen must not stop the game for good.
  const timeval patience{.tv_sec = 3};
  setsockopt(link, SOL_SOCKET, SO_SNDTIMEO, &patience, sizeof patience);
  // MSG_NOSIGNAL turns a connection closed by the other side into an error; otherwise SIGPIPE
  // would end the process.
  const bool isSent = connect(link, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0 &&
                      send(link, bytes.data(), bytes.size(), MSG_NOSIGNAL) == static_cast<ssize_t>(bytes.size());
  // Kept before close, which may set errno itself.
  const int problem = errno;
  close(link);
  if (!isSent) throw IoError(concat("the scenes cannot be sent to ", host, ": ", std::strerror(problem)));
}

}  // namespace brelm
