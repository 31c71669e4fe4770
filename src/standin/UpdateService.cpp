/*
 * Publishes the version answer and the offered files as contents of the web server. Set changes
 * one member and puts the whole answer again, so the next request sees it.
 */
#include "standin/UpdateService.h"

#include "engine/base/Text.h"
#include "engine/data/Cipher.h"

namespace standin {

UpdateService::UpdateService(WebServer& web, const std::string& host, int webPort, int gamePort) : m_web(web) {
  const std::string address = engine::concat("http://", host, ":", webPort);
  Set("sdkLoginUrl", "default:" + address);
  Set("serverUrl", engine::concat("default:", host, ":", gamePort));
  Set("cdnAddr", address + kContentPath);
}

void UpdateService::Set(const std::string& member, engine::Json value) {
  m_answer.set(member, std::move(value));
  m_web.Put(kVersionPath, m_answer.write());
}

void UpdateService::Offer(const std::string& resVersion, const Files& files) {
  engine::Json list = engine::Json::object();
  for (const auto& [path, content] : files) {
    // Size and MD5 in hex: a file of 5 bytes is listed as "5_" and its digest.
    list.set(path, engine::concat(content.size(), "_", engine::Cipher::hex(engine::Cipher::md5(content))));
    m_web.Put(kContentPath + path, content);
  }
  m_web.Put(engine::concat(kContentPath, "/assets_md5.json"), list.write());
  // Last, so that whoever sees the new version finds its list and files already there.
  Set("resVersion", resVersion);
}

}  // namespace standin
