/*
 * Encrypts and decrypts in CBC mode, computes digests, checks signatures, and converts bytes to
 * and from hexadecimal and base 64, mostly through Nettle. Both cipher directions let cipherFor
 * turn algorithm, key and start vector into one Nettle record, then call that record's functions
 * on memory from contextFor, so neither needs to know which cipher runs. The digests set up a
 * state, feed it and let digestOf take the result. Nothing is kept between calls.
 */
#include "engine/data/Cipher.h"

#include <nettle/aes.h>
#include <nettle/base16.h>
#include <nettle/base64.h>
#include <nettle/cbc.h>
#include <nettle/des.h>
#include <nettle/eddsa.h>
#include <nettle/hmac.h>
#include <nettle/md5.h>
#include <nettle/nettle-meta.h>
#include <nettle/sha2.h>
#include <sys/random.h>

#include <fstream>
#include <vector>

#include "engine/base/Error.h"
#include "engine/base/Text.h"

namespace engine {
namespace {

const uint8_t* data(std::string_view bytes) { return reinterpret_cast<const uint8_t*>(bytes.data()); }
uint8_t* data(std::string& bytes) { return reinterpret_cast<uint8_t*>(bytes.data()); }

/// The library describes its block ciphers by this record, all but the oldest of them.
const nettle_cipher kDes = {"des",
                            sizeof(des_ctx),
                            DES_BLOCK_SIZE,
                            DES_KEY_SIZE,
                            [](void* context, const uint8_t* key) { des_set_key(static_cast<des_ctx*>(context), key); },
                            [](void* context, const uint8_t* key) { des_set_key(static_cast<des_ctx*>(context), key); },
                            reinterpret_cast<nettle_cipher_func*>(des_encrypt),
                            reinterpret_cast<nettle_cipher_func*>(des_decrypt)};

// The key length picks among the AES records: with Aes and 24 bytes, kDes falls out by the flag,
// nettle_aes128 by its 16 bytes, and nettle_aes192 fits. The start vector is judged after that, so
// a wrong key is reported first.
const nettle_cipher& cipherFor(Cipher::Algorithm algorithm, std::string_view key, std::string_view start) {
  const bool isDes = algorithm == Cipher::Algorithm::Des;
  for (const nettle_cipher* cipher : {&kDes, &nettle_aes128, &nettle_aes192, &nettle_aes256}) {
    if ((cipher == &kDes) != isDes || cipher->key_size != key.size()) continue;
    if (start.size() == cipher->block_size) return *cipher;
    throw InvalidArgument(concat("a start vector of ", start.size(), " bytes does not fit blocks of ",
                                 static_cast<size_t>(cipher->block_size)));
  }
  throw InvalidArgument(concat("there is no ", isDes ? "DES" : "AES", " with a key of ", key.size(), " bytes"));
}

/// The library's contexts are plain memory that wants the alignment of its widest member.
using Context = std::vector<std::max_align_t>;
// Division rounds down and the added unit covers the rest: with units of 16 bytes, a context of
// 100 bytes gets 7 of them, 112 bytes.
Context contextFor(const nettle_cipher& cipher) { return Context(cipher.context_size / sizeof(std::max_align_t) + 1); }

template <class State>
std::string digestOf(State& state, void (*digest)(State*, size_t, uint8_t*), size_t size) {
  std::string result(size, '\0');
  digest(&state, size, data(result));
  return result;
}

}  // namespace

std::string Cipher::encrypt(Algorithm algorithm, std::string_view plain, std::string_view key, std::string_view start) {
  const nettle_cipher& cipher = cipherFor(algorithm, key, start);
  Context context = contextFor(cipher);
  cipher.set_encrypt_key(context.data(), data(key));
  // The library writes the last cipher block back into the start vector, so it gets a copy to
  // change.
  std::string chain(start), result(plain);
  // Rounds up to whole blocks, and resize fills the new bytes with zero: with blocks of 16, 20
  // bytes become 35 / 16 * 16 = 32, while 16 stay 16 and 0 stay 0. The text is then encrypted in
  // place.
  result.resize((plain.size() + cipher.block_size - 1) / cipher.block_size * cipher.block_size);
  cbc_encrypt(context.data(), cipher.encrypt, cipher.block_size, data(chain), result.size(), data(result),
              data(std::string_view(result)));
  return result;
}

std::string Cipher::decrypt(Algorithm algorithm, std::string_view bytes, std::string_view key, std::string_view start) {
  const nettle_cipher& cipher = cipherFor(algorithm, key, start);
  if (bytes.size() % cipher.block_size != 0) {
    throw FormatError(concat("a cipher text of ", bytes.size(), " bytes is no whole number of blocks"));
  }
  Context context = contextFor(cipher);
  cipher.set_decrypt_key(context.data(), data(key));
  std::string chain(start), result(bytes.size(), '\0');
  cbc_decrypt(context.data(), cipher.decrypt, cipher.block_size, data(chain), bytes.size(), data(result), data(bytes));
  return result;
}

std::string Cipher::md5(std::string_view bytes) {
  md5_ctx state;
  md5_init(&state);
  md5_update(&state, bytes.size(), data(bytes));
  return digestOf(state, md5_digest, MD5_DIGEST_SIZE);
}

std::string Cipher::md5OfFile(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  if (!file) throw IoError(concat("cannot open ", path));
  md5_ctx state;
  md5_init(&state);
  std::string piece(1 << 16, '\0');
  // A short last read sets the fail flag, yet its bytes count, hence gcount. A file of 70000 bytes
  // gives 65536, then 4464 with a failed stream, then 0, which ends the loop.
  while (file.read(piece.data(), static_cast<std::streamsize>(piece.size())) || file.gcount() > 0) {
    md5_update(&state, static_cast<size_t>(file.gcount()), data(piece));
  }
  // The end of the file sets the fail flag as well, so bad is what tells a read error from it.
  if (file.bad()) throw IoError(concat("cannot read ", path));
  return digestOf(state, md5_digest, MD5_DIGEST_SIZE);
}

std::string Cipher::sha256(std::string_view bytes) {
  sha256_ctx state;
  sha256_init(&state);
  sha256_update(&state, bytes.size(), data(bytes));
  return digestOf(state, sha256_digest, SHA256_DIGEST_SIZE);
}

std::string Cipher::hmacSha256(std::string_view key, std::string_view bytes) {
  hmac_sha256_ctx state;
  hmac_sha256_set_key(&state, key.size(), data(key));
  hmac_sha256_update(&state, bytes.size(), data(bytes));
  return digestOf(state, hmac_sha256_digest, SHA256_DIGEST_SIZE);
}

bool Cipher::ed25519Verify(std::string_view publicKey, std::string_view bytes, std::string_view signature) {
  // The library call is given no length for key or signature, so both are checked before it reads
  // them.
  return publicKey.size() == ED25519_KEY_SIZE && signature.size() == ED25519_SIGNATURE_SIZE &&
         ed25519_sha512_verify(data(publicKey), bytes.size(), data(bytes), data(signature));
}

std::string Cipher::randomBytes(size_t count) {
  std::string result(count, '\0');
  // getrandom may give fewer bytes than asked for, or be interrupted by a signal before it gives
  // any; the loop goes on behind what is already filled.
  for (size_t filled = 0; filled < count;) {
    const ssize_t got = getrandom(result.data() + filled, count - filled, 0);
    if (got < 0 && errno != EINTR) throw IoError("the system gives no random bytes");
    if (got > 0) filled += static_cast<size_t>(got);
  }
  return result;
}

std::string Cipher::hex(std::string_view bytes) {
  std::string result(BASE16_ENCODE_LENGTH(bytes.size()), '\0');
  base16_encode_update(result.data(), bytes.size(), data(bytes));
  return result;
}

std::string Cipher::fromHex(std::string_view digits) {
  const auto valueOf = [](char digit) {
    const size_t value = std::string_view("0123456789abcdefABCDEF").find(digit);
    if (value == std::string_view::npos) throw FormatError("a text of hexadecimal digits holds another character");
    // The capitals stand behind the small letters: C is found at 18 and becomes 12, the place
    // where c is found.
    return static_cast<int>(value < 16 ? value : value - 6);
  };
  std::string result;
  for (size_t i = 0; i < digits.size(); i += 2) {
    int value = valueOf(digits[i]);
    // A last digit without a partner is its own value, not the upper half of a byte: abc gives
    // 0xab and 0x0c.
    if (i + 1 < digits.size()) value = value * 16 + valueOf(digits[i + 1]);
    result += static_cast<char>(value);
  }
  return result;
}

std::string Cipher::base64(std::string_view bytes) {
  std::string result(BASE64_ENCODE_RAW_LENGTH(bytes.size()), '\0');
  base64_encode_raw(result.data(), bytes.size(), data(bytes));
  return result;
}

std::string Cipher::fromBase64(std::string_view text) {
  base64_decode_ctx state;
  base64_decode_init(&state);
  std::string result(BASE64_DECODE_LENGTH(text.size()), '\0');
  size_t size = result.size();
  // The update puts the number of bytes really written into size. The final call refuses a text
  // that stops inside a group of four, which the update lets pass.
  if (!base64_decode_update(&state, &size, data(result), text.size(), text.data()) || !base64_decode_final(&state)) {
    throw FormatError("the text is no base 64");
  }
  result.resize(size);
  return result;
}

}  // namespace engine
