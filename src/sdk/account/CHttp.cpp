#include "sdk/account/CHttp.h"

#include "sdk/account/BrSDKEncrypte.h"

namespace brelm {

CHttp::CHttp(int id, const std::string& url, CallBack callBack, int timeLimit)
    : m_id(id),
      m_callBack(std::move(callBack)),
      m_client({.url = url,
                .headers = {{"Cache-Control", "no-cache, no-store"}},
                .answerLimit = timeLimit / 1000.0,
                .readLimit = timeLimit / 1000.0,
                .useHttp10 = url.starts_with("https")}) {}

int CHttp::CHttpRequest(const std::string& url, const CallBack& callBack, int timeLimit) {
  return Shared().CHttpBuffer.emplace_back(++Shared().idCounter, url, callBack, timeLimit).m_id;
}

void CHttp::Update() {
  auto& [waiting, running, lastId] = Shared();
  running.remove_if([](const CHttp& request) { return request.m_thread->isDone(); });
  if (waiting.empty() || running.size() >= ThreadLimit) return;
  waiting.front().Start();
  running.splice(running.end(), waiting, waiting.begin());
}

void CHttp::Start() {
  m_thread.emplace("account", [this](const Worker&) { Main(); });
}

void CHttp::Main() {
  std::string result;
  try {
    BrSDKEncrypte::DebugLog("BrSDK HTTP GetResponse");
    m_client.response();
    BrSDKEncrypte::DebugLog("BrSDK HTTP GetBytes ");
    result = m_client.readAll();
    BrSDKEncrypte::DebugLog("BrSDK HTTP WriteBytes Over ");
    BrSDKEncrypte::DebugLog("BrSDK HTTP Reponse Close ");
  } catch (const HttpError& error) {
    // The program ends, and nobody waits any more.
    if (error.kind == HttpError::Kind::Aborted) return;
    const bool isUnreachable = std::string_view(error.what()).find("Network is unreachable") != std::string_view::npos;
    result = error.kind == HttpError::Kind::TimedOut || isUnreachable ? kTimedOut : kFailed;
    Log::error(concat("trans error", error.what()));
  }
  if (m_callBack) m_callBack(result);
}

void CHttp::RemoveHttpByIDs(const List<int>& ids) {
  List<CallBack> failed;
  Shared().CHttpBuffer.remove_if([&](const CHttp& request) {
    if (ids.contains(request.m_id) && request.m_callBack) failed.add(request.m_callBack);
    return ids.contains(request.m_id);
  });
  for (const CallBack& callBack : failed) callBack(kFailed);
}

std::string CHttp::HttpPost(const std::string& url, const std::string& body) {
  try {
    return HttpClient::fetch({.url = url,
                              .method = "POST",
                              .headers = {{"Content-Type", "application/x-www-form-urlencoded"}},
                              .body = body,
                              .useHttp10 = url.starts_with("https")});
  } catch (const HttpError& error) {
    Log::error(concat(url.substr(0, url.find('?')), " : ", error.what()));
    return "";
  }
}

}  // namespace brelm
