#pragma once

#include "engine/data/Json.h"
#include "standin/WebServer.h"

namespace standin {

/// The update service and a content server. Until something is offered, every client is up to date.
class UpdateService {
 public:
  using Files = std::map<std::string, std::string>;
  static constexpr char kVersionPath[] = "/version", kContentPath[] = "/content";

  /// `host` is the name by which clients reach all the stand-in's servers.
  UpdateService(WebServer& web, const std::string& host, int webPort, int gamePort);

  /// A version of the resources in which these files have this content, by their paths from the cache: "/Lua/A.lua".
  void Offer(const std::string& resVersion, const Files& files);
  /// Any member of the service's answer.
  void Set(const std::string& member, engine::Json value);

 private:
  WebServer& m_web;
  engine::Json m_answer;
};

}  // namespace standin
