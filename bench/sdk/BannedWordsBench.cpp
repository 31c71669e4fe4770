#include <benchmark/benchmark.h>

#include <chrono>
#include <random>

#include "engine/testing/TestStage.h"
#include "sdk/text/BannedWordChecker.h"

namespace brelm {
namespace {

/// Letters, or the most common Chinese characters.
std::string randomText(std::mt19937& chance, int length, bool isChinese) {
  std::u16string text;
  while (length-- > 0) text += static_cast<char16_t>(isChinese ? 0x4E00 + chance() % 3000 : 'a' + chance() % 26);
  return toUtf8(text);
}

/// For the same lines of chat, with so many words: half of them Chinese, the others of all three kinds.
double secondsToFilter(int words) {
  std::mt19937 chance(1);
  List<std::string> lines;
  for (int line = 0; line < 20'000; ++line) {
    std::string& text = lines.emplace_back(randomText(chance, 20, true));
    for (int word = 0; word < 6; ++word) text += " " + randomText(chance, 2 + static_cast<int>(chance() % 6), false);
  }
  BannedWordChecker::ClearHandler();
  for (int word = 0; word < words; word += 2) {
    BannedWordChecker::AddBannedWord(randomText(chance, 2 + word % 3, true), true);
    BannedWordChecker::AddBannedWord(
        concat(word % 6 == 2 ? "*" : "", randomText(chance, 4 + word % 5, false), word % 6 == 4 ? "*" : ""), false);
  }
  const auto start = std::chrono::steady_clock::now();
  for (const std::string& line : lines) benchmark::DoNotOptimize(BannedWordChecker::ReplaceBannedWord(line, u'*'));
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

/// `ratio` is the cost with 10,000 words by that with 100.
void BannedWords(benchmark::State& state) {
  const TestStage stage;
  for ([[maybe_unused]] auto round : state) {
    const double few = secondsToFilter(100), many = secondsToFilter(10'000);
    state.counters["ratio"] = many / few;
  }
}
BENCHMARK(BannedWords)->Iterations(1);

}  // namespace
}  // namespace brelm
