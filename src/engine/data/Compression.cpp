/*
 * Packs and unpacks whole byte strings in memory with zlib. The public methods differ in direction
 * and in the window setting, which selects zlib or gzip framing; compress and decompress set the
 * library up and hand it to pump. That one loop feeds input, grows the output and judges the
 * library's answers for both directions.
 */
#include "engine/data/Compression.h"

#include <zlib.h>

#include <algorithm>

#include "engine/base/Error.h"
#include "engine/base/Text.h"

namespace engine {
namespace {

/// How the library is told the kind of stream.
constexpr int kZlib = MAX_WBITS, kGzip = MAX_WBITS + 16;

/// Works through all bytes with `step`, which is the library's `deflate` or `inflate`, and returns what came out.
template <class Step>
std::string pump(z_stream& stream, std::string_view bytes, size_t limit, Step step) {
  // zlib counts the input and the room of one call in an unsigned int, so neither is offered in
  // larger pieces.
  constexpr size_t kLargestPiece = size_t{1} << 30;
  std::string result;
  size_t given = 0;
  for (int state = Z_OK; state != Z_STREAM_END;) {
    if (result.size() == stream.total_out) {
      if (result.size() > limit) throw FormatError(concat("compressed bytes grow beyond ", limit));
      // At most one byte beyond the limit is allotted: a result of exactly the limit can still
      // reach its end, and a longer one shows itself by filling that byte. Sizes run 4096, 8192,
      // 16384 and so on.
      result.resize(std::min({limit + 1, result.size() + kLargestPiece, std::max<size_t>(result.size() * 2, 4096)}));
    }
    stream.next_out = reinterpret_cast<Bytef*>(result.data()) + stream.total_out;
    stream.avail_out = static_cast<uInt>(result.size() - stream.total_out);
    const size_t piece = std::min(bytes.size() - given, kLargestPiece);
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data())) + given;
    stream.avail_in = static_cast<uInt>(piece);
    state = step(stream, given + piece == bytes.size());
    given += piece - stream.avail_in;
    // With room left, this answer means that the library wants more input and there is none. With
    // the room used up it is no error, and the next round enlarges the result.
    if (state == Z_BUF_ERROR && stream.avail_out > 0) throw FormatError("compressed bytes end too early");
    if (state != Z_OK && state != Z_STREAM_END && state != Z_BUF_ERROR) {
      throw FormatError(concat("damaged compressed bytes: ", stream.msg ? stream.msg : "no known form"));
    }
  }
  if (stream.total_out > limit) throw FormatError(concat("compressed bytes grow beyond ", limit));
  result.resize(stream.total_out);
  return result;
}

std::string compress(std::string_view bytes, int kind) {
  struct Stream : z_stream {
    // Runs also when pump throws, so the library's memory is freed then too.
    ~Stream() { deflateEnd(this); }
  } stream{};
  if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, kind, 8, Z_DEFAULT_STRATEGY) != Z_OK) {
    throw std::bad_alloc();
  }
  // The limit stays one below SIZE_MAX because pump adds one to it.
  return pump(stream, bytes, SIZE_MAX - 1,
              [](z_stream& s, bool isLast) { return ::deflate(&s, isLast ? Z_FINISH : Z_NO_FLUSH); });
}

std::string decompress(std::string_view bytes, int kind, size_t limit) {
  struct Stream : z_stream {
    ~Stream() { inflateEnd(this); }
  } stream{};
  if (inflateInit2(&stream, kind) != Z_OK) throw std::bad_alloc();
  return pump(stream, bytes, limit, [](z_stream& s, bool) { return ::inflate(&s, Z_NO_FLUSH); });
}

}  // namespace

std::string Compression::deflate(std::string_view bytes) { return compress(bytes, kZlib); }
std::string Compression::inflate(std::string_view bytes, size_t limit) { return decompress(bytes, kZlib, limit); }
std::string Compression::gzip(std::string_view bytes) { return compress(bytes, kGzip); }
std::string Compression::gunzip(std::string_view bytes, size_t limit) { return decompress(bytes, kGzip, limit); }

}  // namespace engine
