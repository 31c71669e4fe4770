#include <benchmark/benchmark.h>

#include <cmath>
#include <curl/curl.h>

#include <regex>

#include "engine/data/Cipher.h"
#include "engine/device/FileStore.h"
#include "engine/device/Socket.h"
#include "engine/testing/TestStage.h"
#include "update/downloads/DownloadManager.h"

namespace brelm {
namespace {

constexpr size_t kFileSize = 200'000'000;

/// Serves one file straight from memory, so that it is the clients that are measured.
class FileServer {
 public:
  explicit FileServer(std::string_view content) : m_content(content) {
    m_door.bind({"127.0.0.1", 0});
    m_door.listen();
    m_thread.emplace("file server", [this](const Worker& thread) {
      while (!thread.shouldStop()) {
        if (m_door.waitReadable(std::chrono::milliseconds(5))) Serve(*m_door.accept());
      }
    });
  }
  std::string Url() const { return concat("http://127.0.0.1:", m_door.local().port()); }

 private:
  void Serve(Socket& link) const {
    std::string request(4096, '\0');
    request.resize(link.receive(request.data(), request.size()));
    size_t first = 0, last = m_content.size() - 1;
    std::smatch range;
    if (std::regex_search(request, range, std::regex(R"(bytes=(\d+)-(\d+))")))
      first = std::stoul(range[1]), last = std::stoul(range[2]);
    const std::string status =
        range.empty() ? "200 OK"
                      : concat("206 Partial\r\nContent-Range: bytes ", first, "-", last, "/", m_content.size());
    link.send(concat("HTTP/1.1 ", status, "\r\nConnection: close\r\nContent-Length: ", last + 1 - first, "\r\n\r\n"));
    if (request.starts_with("HEAD")) return;
    for (std::string_view rest = m_content.substr(first, last + 1 - first); !rest.empty();)
      rest.remove_prefix(link.send(rest));
  }

  std::string_view m_content;
  Socket m_door{Socket::Kind::Stream, {"127.0.0.1", 0}};
  std::optional<Worker> m_thread;
};

/// Infinite when the work says that it has failed.
template <class Work>
double secondsToFetch(Work work) {
  const auto start = std::chrono::steady_clock::now();
  return work() ? std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count() : INFINITY;
}

bool fetchWithCurl(const std::string& url, const std::string& path, const std::string& md5) {
  FILE* file = std::fopen(path.c_str(), "wb");
  CURL* curl = curl_easy_init();
  curl_easy_setopt(curl, CURLOPT_URL, url.c_str());
  curl_easy_setopt(curl, CURLOPT_WRITEDATA, file);
  curl_easy_perform(curl);
  curl_easy_cleanup(curl);
  std::fclose(file);
  return Cipher::hex(Cipher::md5OfFile(path)) == md5;
}

/// As the update does it, at 60 frames a second.
bool fetchWithManager(TestStage& stage, const std::string& url, const std::string& folder, const std::string& md5) {
  const Ptr<DownloadManager> downloads = DownloadManager::Instance();
  downloads->SetSavePath(folder);
  downloads->AddDownloadFile({url, "ours", kFileSize, md5});
  downloads->StartDownload(/*needSequence=*/false, 4, /*allowBlock=*/false);
  for (; downloads->m_statusType() == DownloadManager::Status::Downloading; downloads->Update()) {
    stage.frame();
    std::this_thread::sleep_for(std::chrono::milliseconds(16));
  }
  const bool isThere = downloads->m_statusType() == DownloadManager::Status::Finished;
  downloads->Dispose();
  return isThere;
}

/// 200 MB from loopback to the disk, with their digest checked: `ratio` is our time by that of the library alone.
void Download(benchmark::State& state) {
  TestStage stage;
  const std::string content = Cipher::randomBytes(kFileSize), md5 = Cipher::hex(Cipher::md5(content));
  const std::string folder = FileStore::folder(FileStore::Folder::Persistent);
  const FileServer server(content);
  FileStore::makeFolder(folder);
  for ([[maybe_unused]] auto round : state) {
    const double plain = secondsToFetch([&] { return fetchWithCurl(server.Url() + "/plain", folder + "/plain", md5); });
    const double ours = secondsToFetch([&] { return fetchWithManager(stage, server.Url(), folder, md5); });
    state.counters["plain"] = plain;
    state.counters["ours"] = ours;
    state.counters["ratio"] = ours / plain;
  }
  TestStage::takeLog();
}
BENCHMARK(Download)->Iterations(1);

}  // namespace
}  // namespace brelm
