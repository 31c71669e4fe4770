#pragma once
#include <list>
#include <optional>

#include "Ground.h"
#include "engine/base/Threads.h"
#include "engine/device/HttpClient.h"

namespace brelm {

/// A request to the account service. They wait in a queue, of which each frame starts one while fewer than four run,
/// each on a thread of its own. Main thread only, but for the callback.
class CHttp {
 public:
  static constexpr int ThreadLimit = 4, kTimeLimit = 15'000;
  /// What the callback gets in place of a body.
  static constexpr char kFailed[] = "-2", kTimedOut[] = "-3";
  using CallBack = Delegate<void(const std::string& result)>;

  /// The callback comes once, on the request's thread. The limit, in milliseconds, holds for the answer and for each
  /// read. Returns the request's id.
  static int CHttpRequest(const std::string& url, const CallBack& callBack, int timeLimit = kTimeLimit);
  static void Update();
  /// Those that still wait fail; those that run go on.
  static void RemoveHttpByIDs(const List<int>& ids);
  /// The program ends, and nobody waits for an answer.
  static void EndAll() { Shared().CThreadPool.clear(), Shared().CHttpBuffer.clear(); }
  /// Sends a form and waits for the answer, which is empty after a failure.
  static std::string HttpPost(const std::string& url, const std::string& body);

  CHttp(int id, const std::string& url, CallBack callBack, int timeLimit);
  /// Does not wait for the server.
  ~CHttp() { m_client.abort(); }

 private:
  struct State {
    std::list<CHttp> CHttpBuffer, CThreadPool;
    int idCounter = 0;
  };
  static State& Shared() { return processState<State>(); }

  void Start();
  void Main();

  const int m_id;
  const CallBack m_callBack;
  HttpClient m_client;
  /// Last, so that it ends before the rest goes.
  std::optional<Worker> m_thread;
};

}  // namespace brelm
