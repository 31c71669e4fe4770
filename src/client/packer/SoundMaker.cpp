/*
 * Computes sounds from a score and writes each as a WAV file. Make takes one line at a time and
 * splits it into voices; addVoice lays a voice's notes on a grid of steps, and addNote adds each
 * to one buffer of doubles. Since notes are added and the buffer only grows, voices may overlap
 * and differ in length. Levels are not limited until Make squeezes them into 16 bits.
 */
#include "client/packer/SoundMaker.h"

#include <cmath>
#include <numbers>

#include "engine/base/Text.h"
#include "engine/base/TextNode.h"
#include "engine/data/Yaml.h"
#include "engine/device/FileStore.h"
#include "resources/ResourcePathConst.h"
#include "view/audio/wav/WavFile.h"

namespace brelm {

namespace {

constexpr int kSampleRate = 11025;

struct Instrument {
  std::string_view name;
  /// Seconds until a note is loud, and how fast it dies away in each.
  double attack, decay;
  /// An overtone, as a multiple of the note, and its share; the share of noise.
  double overtone, overtoneShare, noiseShare;
};
constexpr Instrument kInstruments[] = {
    {"pluck", 0.004, 4, 2, 0.35, 0},    {"bell", 0.002, 9, 2.76, 0.5, 0}, {"flute", 0.05, 0.4, 3, 0.08, 0.03},
    {"drum", 0.002, 16, 1.6, 0.3, 0.3}, {"hiss", 0.06, 1, 1, 0, 1},
};

/// "A4" is 440, "C#5" a third above it.
double frequencyOf(const std::string& note, const TextNode& line) {
  // The place of the letter in this text is its number of semitones above C.
  const size_t step = std::string_view("C.D.EF.G.A.B").find(note[0]);
  const bool isSharp = note.size() == 3 && note[1] == '#';
  if (step == std::string::npos || note.size() != (isSharp ? 3 : 2) || !std::isdigit(note.back()))
    line.fail(note + " is no note");
  // A is step 9, so A4 has exponent 0 and gives 440; C#5 has (0 + 1 - 9) / 12 + 1 = 1/3 and gives
  // about 554.
  return 440 * std::exp2((static_cast<double>(step) + isSharp - 9) / 12 + (note.back() - '4'));
}

void addNote(std::span<double> sound, const Instrument& instrument, double frequency) {
  constexpr double kRelease = 0.02;
  const double turn = 2 * std::numbers::pi * frequency, length = static_cast<double>(sound.size()) / kSampleRate;
  // Noise is as bright as the note is high, and the same in every packing.
  const double brightness = std::min(turn / kSampleRate, 1.0);
  uint32_t chance = 1;
  double noise = 0, time = 0;
  for (double& sample : sound) {
    // Unsigned overflow wraps by definition; read as signed and divided by 2^30, the number lies
    // between -2 and 2.
    chance = chance * 1664525 + 1013904223;
    noise += (static_cast<int32_t>(chance) / 0x1p30 - noise) * brightness;
    const double tone =
        std::lerp(std::sin(turn * time), std::sin(turn * instrument.overtone * time), instrument.overtoneShare);
    // Starts at zero and sinks towards it again in the last 0.02 seconds, so that notes do not
    // click at their borders.
    const double loudness = std::min({time / instrument.attack, (length - time) / kRelease, 1.0});
    sample += std::lerp(tone, noise, instrument.noiseShare) * loudness * std::exp(-instrument.decay * time);
    time += 1.0 / kSampleRate;
  }
}

void addVoice(std::vector<double>& sound, const std::string& voice, const TextNode& line) {
  const std::vector<std::string> words = splitText(voice, " ", false);
  double seconds = 0;
  if (words.size() < 3 || !parseNumber(words[1], seconds) || !(seconds > 0 && seconds < 60))
    line.fail("a voice is an instrument, the seconds of a step, and notes");
  const Instrument* instrument = std::ranges::find(kInstruments, words[0], &Instrument::name);
  if (instrument == std::end(kInstruments)) line.fail(words[0] + " is no instrument");

  // Counted from the start of the voice, so roundings do not add up: steps of 0.1 seconds have
  // 1103 and 1102 samples in turn.
  const auto sampleOf = [&](size_t word) { return std::lround(static_cast<double>(word - 2) * seconds * kSampleRate); };
  sound.resize(std::max<size_t>(sound.size(), sampleOf(words.size())));
  for (size_t word = 2, end; word < words.size(); word = end) {
    // `C5 - -` at 0.12 seconds becomes one note of 3 * 1323 = 3969 samples. A voice whose first
    // step is "-" fails as no note.
    for (end = word + 1; end < words.size() && words[end] == "-";) ++end;
    if (words[word] != ".")
      addNote({sound.begin() + sampleOf(word), sound.begin() + sampleOf(end)}, *instrument,
              frequencyOf(words[word], line));
  }
}

}  // namespace

void SoundMaker::Make(const std::string& scoreFile, const std::string& bundle) {
  if (!FileStore::isFile(scoreFile)) return;
  const TextNode score = parseYaml(FileStore::read(scoreFile), scoreFile);
  for (const auto& [name, line] : score.members) {
    std::vector<double> sound;
    for (const std::string& voice : splitText(line.text, "|")) addVoice(sound, voice, line);

    std::string samples;
    // tanh stays within -1 and 1, so no sum overflows: a level of 2 becomes tanh(1) * 32767, about
    // 24955.
    for (const double level : sound) {
      // Many voices together are rounded off, not cut.
      const auto sample = static_cast<int>(std::tanh(level / 2) * INT16_MAX);
      // Low byte first, as WAV stores its samples.
      samples += {static_cast<char>(sample), static_cast<char>(sample >> 8)};
    }
    // Clips are known by their content, whatever the client calls their files.
    WavFile(concat(bundle, "/", ResourcePathConst::CovertSoundPath(name, ResourcePathConst::FILE_SUFFIX_OGG)))
        .WriteWavFile({16, 1, kSampleRate}, samples);
  }
}

}  // namespace brelm
