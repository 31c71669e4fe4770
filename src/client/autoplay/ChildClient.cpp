/*
 * Starts a program as a child process and learns how it ended through Reap, whose answer is kept,
 * so that an ended process is not asked for again.
 */
#include "client/autoplay/ChildClient.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstring>

#include "Ground.h"

namespace brelm {

ChildClient::ChildClient(const std::string& program, const std::vector<std::string>& arguments) {
  std::vector<const char*> words{program.c_str()};
  for (const std::string& argument : arguments) words.push_back(argument.c_str());
  // posix_spawn finds the end of the arguments by this null pointer.
  words.push_back(nullptr);
  const int error = posix_spawn(&m_process, words[0], nullptr, nullptr, const_cast<char**>(words.data()), environ);
  if (error != 0) throw IoError(concat(program, " cannot be started: ", std::strerror(error)));
}

ChildClient::~ChildClient() {
  if (HasSucceeded().has_value()) return;
  kill(m_process, SIGTERM);
  Wait();
}

std::optional<bool> ChildClient::HasSucceeded() {
  if (!m_hasSucceeded) Reap(WNOHANG);
  return m_hasSucceeded;
}

bool ChildClient::Wait() {
  while (!m_hasSucceeded) Reap(0);
  return *m_hasSucceeded;
}

void ChildClient::Reap(int flags) {
  int status = 1;
  const pid_t ended = waitpid(m_process, &status, flags);
  // 0 means that the child still runs, and after an interrupted call the next one asks again. On
  // other errors status is still 1, so the child counts as failed and Wait ends.
  if (ended > 0 || (ended < 0 && errno != EINTR)) m_hasSucceeded = status == 0;
}

}  // namespace brelm
