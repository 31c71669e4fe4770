/*
 * Reads and writes sounds whose samples follow a header of fixed size. The getters call Read when
 * their value is missing, and Read fills in only what has not been set, so a format or samples
 * given beforehand win over the source. Writing builds a fresh header from the format and the
 * number of samples.
 */
#include "view/audio/wav/WavFile.h"

#include "engine/base/Error.h"
#include "engine/base/Text.h"
#include "engine/device/FileStore.h"

namespace brelm {

namespace {

constexpr size_t kWavHeader = 44;

// Starts at the last byte, the highest: 44 AC 00 00 in hexadecimal gives 44100.
int64_t littleEndian(std::string_view bytes, size_t place, size_t size) {
  int64_t number = 0;
  while (size-- > 0) number = number << 8 | static_cast<uint8_t>(bytes[place + size]);
  return number;
}

std::string littleEndianBytes(int64_t number, size_t size) {
  std::string bytes;
  for (; bytes.size() < size; number >>= 8) bytes += static_cast<char>(number);
  return bytes;
}

WavFormat formatOfHeader(std::string_view file) {
  // Must come first, since the reads below use fixed places without checking the length.
  if (file.size() < kWavHeader) throw FormatError("the WAV file is shorter than its header");
  if (!file.starts_with("RIFF") || file.substr(8, 4) != "WAVE") throw FormatError("this is no WAV file");
  // A recorder that does not know the length yet writes the largest.
  if (const int64_t rest = littleEndian(file, 4, 4); rest != UINT32_MAX && rest + 8 > std::ssize(file))
    throw FormatError("the WAV file is cut off");

  const WavFormat format{static_cast<int>(littleEndian(file, 34, 2)), static_cast<int>(littleEndian(file, 22, 2)),
                         static_cast<int>(littleEndian(file, 24, 4)), littleEndian(file, 28, 4)};
  // Eight bits or more keep the sample width in whole bytes above zero, which the step of a fade
  // relies on.
  if (format.BitsPerSample < 8 || format.Channels < 1 || format.SampleRate < 1)
    throw FormatError("the WAV file does not say how its samples are stored");
  return format;
}

}  // namespace

WavFile WavFile::FromBytes(std::string wavData) {
  WavFile file;
  file.m_wavData = std::move(wavData);
  return file;
}

void WavFile::Read() {
  const std::string file = m_wavData ? *m_wavData : FileStore::read(m_filePath);
  // Throws before any member is changed, so a failed read can be tried again.
  const WavFormat format = formatOfHeader(file);
  if (!m_wavFormat) m_wavFormat = format;
  if (!m_audioData) m_audioData = file.substr(kWavHeader);
  if (!m_wavData) m_fileLength = std::ssize(file);
}

const WavFormat& WavFile::GetWavFormat() {
  if (!m_wavFormat) Read();
  return *m_wavFormat;
}

std::string& WavFile::AudioDataBytes() {
  if (!m_audioData) Read();
  return *m_audioData;
}

int64_t WavFile::FileLength() {
  // Called for its side effect, as reading sets the length. If a format was set beforehand nothing
  // is read here.
  GetWavFormat();
  return m_fileLength;
}

int64_t WavFile::PlayTime() {
  // A format set by hand from bits, channels and rate has a byte rate of 0, hence the check.
  // Otherwise 441000 bytes at 176400 a second give 2.
  const int64_t byteRate = GetWavFormat().ByteRate;
  return byteRate == 0 ? 0 : std::ssize(AudioDataBytes()) / byteRate;
}

void WavFile::WriteWavFile(const WavFormat& format, std::string_view samples) const {
  constexpr int kFormatBlock = 16, kPlainSamples = 1;
  const auto two = [](int64_t number) { return littleEndianBytes(number, 2); };
  const auto four = [](int64_t number) { return littleEndianBytes(number, 4); };
  // For 16 bits and 2 channels a frame is 4 bytes, so 44100 frames make 176400 bytes a second. The
  // 36 added below is the header without its first 8 bytes.
  const int64_t frame = int64_t{format.BitsPerSample} * format.Channels / 8, size = std::ssize(samples);
  FileStore::write(m_filePath, concat("RIFF", four(size + 36), "WAVE", "fmt ", four(kFormatBlock), two(kPlainSamples),
                                      two(format.Channels), four(format.SampleRate), four(format.SampleRate * frame),
                                      two(frame), two(format.BitsPerSample), "data", four(size), samples));
}

}  // namespace brelm
