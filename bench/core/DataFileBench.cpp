/*
 * Compares the game's way of opening an encrypted, compressed file with direct calls to nettle and
 * zlib. One file is made from a generated text, and each iteration opens it both ways; only our
 * own time is reported as the benchmark's time. The bare side writes into buffers that are
 * allocated once at their final size, so it pays for no allocation of them.
 */
#include <benchmark/benchmark.h>
#include <nettle/aes.h>
#include <nettle/cbc.h>
#include <zlib.h>

#include <chrono>

#include "core/files/GlobalCrypto.h"

/// Opening a data file against the bare libraries with their best buffers: `ratio` is our time by theirs.
namespace {

using brelm::GlobalCrypto;
using Seconds = std::chrono::duration<double>;

// The text and the bytes below spell the same key and must change together, or the bare side can't
// read the file.
constexpr char kKey[] = "00112233445566778899aabbccddeeff";
constexpr uint8_t kKeyBytes[] = {0x00, 0x11, 0x22, 0x33, 0x44, 0x55, 0x66, 0x77,
                                 0x88, 0x99, 0xaa, 0xbb, 0xcc, 0xdd, 0xee, 0xff};

template <class Work>
Seconds timeOf(Work work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::steady_clock::now() - start;
}

/// A megabyte as compressible as a table of the game.
std::string sample() {
  std::string text;
  for (uint32_t i = 0, noise = 1; text.size() < 1 << 20; ++i) {
    // Unsigned overflow wraps, so the sequence is the same in each run. The shift by 12 leaves 20
    // bits, hence values up to 1,048,575.
    noise = noise * 1664525 + 1013904223;
    text += "{\"ID\": " + std::to_string(i) + ", \"value\": " + std::to_string(noise >> 12) + "}\n";
  }
  return text;
}

void openBare(const std::string& file, std::string& plain, std::string& content) {
  aes128_ctx context;
  aes128_set_decrypt_key(&context, kKeyBytes);
  uint8_t start[16];
  std::copy(std::begin(kKeyBytes), std::end(kKeyBytes), start);
  // The first four bytes of the file are not part of the ciphertext and are skipped. The key also
  // serves as the start vector, in a copy because cbc_decrypt overwrites it.
  cbc_decrypt(&context, reinterpret_cast<nettle_cipher_func*>(aes128_decrypt), 16, start, file.size() - 4,
              reinterpret_cast<uint8_t*>(plain.data()), reinterpret_cast<const uint8_t*>(file.data()) + 4);
  z_stream stream{};
  // 15 asks for the largest window, and the added 16 for a gzip header.
  inflateInit2(&stream, 15 + 16);
  stream.next_in = reinterpret_cast<Bytef*>(plain.data());
  stream.avail_in = static_cast<uInt>(plain.size());
  stream.next_out = reinterpret_cast<Bytef*>(content.data());
  stream.avail_out = static_cast<uInt>(content.size());
  inflate(&stream, Z_FINISH);
  inflateEnd(&stream);
}

void openDataFile(benchmark::State& state) {
  GlobalCrypto::InitCry(kKey);
  const std::string text = sample(), file = GlobalCrypto::Encrypte(GlobalCrypto::Compress(text));
  std::string plain(file.size() - 4, '\0'), content(text.size(), '\0');
  Seconds bare{}, ours{};
  for (auto _ : state) {
    bare += timeOf([&] { openBare(file, plain, content); });
    const Seconds time =
        timeOf([&] { benchmark::DoNotOptimize(GlobalCrypto::Decompress(GlobalCrypto::Decrypte(file))); });
    ours += time;
    state.SetIterationTime(time.count());
  }
  if (content != text) state.SkipWithError("the bare libraries read something else");
  state.counters["ratio"] = ours / bare;
}
BENCHMARK(openDataFile)->UseManualTime();

}  // namespace
