#include <csignal>
#include <cstdio>

#include "client/Session.h"
#include "client/autoplay/ChildClient.h"
#include "sdk/account/CHttp.h"
#include "update/downloads/DownloadManager.h"
#include "view/video/MediaExpandTools.h"
#include "view/video/VideoDownloads.h"

using namespace brelm;

namespace {

/// Each script gets a process of its own, as it has when it is run alone.
int playAll(const Options& options) {
  List<std::string> failed;
  for (const std::string& name : Autoplay::Names(options.package)) {
    std::printf("==== %s\n", name.c_str());
    std::fflush(stdout);
    ChildClient play("/proc/self/exe",
                     {"--package", options.package, "--autoplay", name, "--seed", concat(options.seed), "--rounds",
                      concat(options.rounds), "--battle", concat(options.battleFrames), "--seeds",
                      concat(options.seeds), "--log", options.log, "--data", options.data});
    if (!play.Wait()) failed.add(name);
  }
  std::puts(failed.empty() ? "All scripts have come to their end."
                           : concat("Failed: ", joinText(failed, ", ")).c_str());
  return failed.empty() ? 0 : 1;
}

int run(const Options& options) {
  if (options.help) return std::fputs(Options::kHelp, stdout), 0;
  if (options.autoplay == "list") return std::puts(joinText(Autoplay::Names(options.package), "\n").c_str()), 0;
  if (options.autoplay == "all") return playAll(options);
  for (const int signal : {SIGINT, SIGTERM, SIGHUP}) std::signal(signal, [](int) { Session::Interrupt(); });
  Session session(options);
  const int code = session.Run();
  // These go on without scenes. Their threads must end before the program takes apart what they use, and before the
  // session's stand-in, or they would call it again and again.
  if (const Ptr<DownloadManager> downloads = DownloadManager::InstanceIfExists()) downloads->Dispose();
  CHttp::EndAll();
  MediaExpandTools::Downloads().End();
  return code;
}

}  // namespace

int main(int count, char** arguments) {
  try {
    return run(Options::Read({arguments + 1, static_cast<size_t>(count - 1)}));
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
