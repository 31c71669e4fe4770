#include "core/files/GlobalCrypto.h"

#include <istream>
#include <iterator>

#include "core/files/FilePathTool.h"
#include "core/files/NetCrypte.h"
#include "engine/data/Compression.h"

namespace brelm {
namespace {

struct DataCipher {
  NetCrypte m_netCrypte;
  bool hasKey = false;
};

const NetCrypte& cipher() {
  const auto& state = processState<DataCipher>();
  if (!state.hasKey) throw InvalidOperation("The package has no key for its data files");
  return state.m_netCrypte;
}

uint32_t bigEndian(std::string_view bytes) {
  uint32_t value = 0;
  for (const char byte : bytes) value = value << 8 | static_cast<uint8_t>(byte);
  return value;
}

}  // namespace

void GlobalCrypto::InitCry() {
  const auto setting = FilePathTool::ReadFile(FilePathTool::StreamPath() + "/DATA_KEY");
  try {
    InitCry(trimText(setting.value_or("")));
  } catch (const FormatError&) {
    Log::error("The package's file DATA_KEY must hold 32 hexadecimal digits");
  }
}

void GlobalCrypto::InitCry(std::string_view hexKey) {
  auto& state = processState<DataCipher>();
  state.hasKey = false;
  state.m_netCrypte.pkgLen = 4;
  state.m_netCrypte.InitAes();
  state.m_netCrypte.setIV(hexKey);
  state.m_netCrypte.setKey(hexKey);
  state.hasKey = true;
}

std::string GlobalCrypto::Encrypte(std::string_view plain) { return cipher().Encrypte(plain); }
std::string GlobalCrypto::Decrypte(std::string_view enciphered) { return cipher().Decrypte(enciphered); }
std::string GlobalCrypto::Compress(std::string_view bytes) { return Compression::gzip(bytes); }
std::string GlobalCrypto::Decompress(std::string_view gzipped) { return Compression::gunzip(gzipped); }

std::optional<std::string> GlobalCrypto::LoadDLL(std::istream* stream) {
  if (!stream) return {};
  const std::string bytes{std::istreambuf_iterator<char>(*stream), {}};
  if (bytes.size() < 8) throw FormatError("An enciphered stream without its lengths");
  const std::string_view all = bytes;
  const uint32_t whole = bigEndian(all.substr(0, 4)), packed = bigEndian(all.substr(4, 4));
  const std::string plain = cipher().DecryptBlocks(all.substr(8));
  if (packed > plain.size()) throw FormatError("An enciphered stream that ends too early");
  std::string content = Compression::inflate(std::string_view(plain).substr(0, packed), whole);
  if (content.size() != whole) throw FormatError("An enciphered stream that is shorter than it says");
  return content;
}

}  // namespace brelm
