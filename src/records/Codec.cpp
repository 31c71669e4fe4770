/*
 * Turns records into Protocol Buffers bytes and back, led by the field tables of their
 * RecordClass. Decoding goes forward: Reader looks up each tag with FieldFinder, stores the value
 * in the member and keeps whatever does not fit the schema, byte for byte, in the record's
 * extension. Encoding goes backward: BackwardWriter takes the extension, the fields and the list
 * elements in reverse, so that the result reads in the right order. Both pass a depth along that
 * starts at 1 and is checked on entering each record.
 */
#include "records/Codec.h"

#include <bit>
#include <cstring>
#include <memory>
#include <protozero/pbf_reader.hpp>
#include <ranges>

#include "records/FieldNumbers.h"

namespace brelm {
namespace {

using protozero::pbf_wire_type;
using Kind = RecordField::Kind;
using Rule = RecordField::Rule;

static_assert(std::endian::native == std::endian::little, "numbers of fixed width are copied as they lie in memory");

template <class T>
constexpr pbf_wire_type kWireType = std::is_same_v<T, float>    ? pbf_wire_type::fixed32
                                    : std::is_same_v<T, double> ? pbf_wire_type::fixed64
                                                                : pbf_wire_type::varint;

/// Finds the fields of a record by their tags. They mostly come in order, so the next one is tried first.
class FieldFinder {
 public:
  explicit FieldFinder(std::span<const RecordField> fields) : fields_(fields) {}

  // With tags 1, 3 and 5, a first 3 is found by the search and sets next_ to 2; another 3, as in
  // an unpacked list, matches the field before next_, and a 5 matches next_ itself. An unknown tag
  // leaves next_ alone. The search needs the fields in ascending order of their tags.
  const RecordField* find(uint64_t tag) noexcept {
    if (next_ < fields_.size() && fields_[next_].tag == tag) return &fields_[next_++];
    if (next_ > 0 && fields_[next_ - 1].tag == tag) return &fields_[next_ - 1];
    const auto found = std::ranges::lower_bound(fields_, tag, {}, &RecordField::tag);
    if (found == fields_.end() || found->tag != tag) return nullptr;
    next_ = static_cast<size_t>(found - fields_.begin()) + 1;
    return &*found;
  }

 private:
  std::span<const RecordField> fields_;
  size_t next_ = 0;
};

/// Reads records from encoded bytes. `at` is the next byte to read.
class Reader {
 public:
  // Adds to what the record already holds, so an embedded record that comes in two parts is
  // merged.
  static void record(Record& record, const RecordClass& type, std::string_view bytes, int depth) {
    if (depth > kDeepestRecord) throw FormatError(concat(type.name(), ": records are embedded too deep"));
    FieldFinder fields(type.fields());
    const char* const end = bytes.data() + bytes.size();
    for (const char* at = bytes.data(); at != end;) {
      // Kept so that an unknown field can be copied together with its key.
      const char* const start = at;
      const uint64_t key = varint(at, end);
      const RecordField* field = fields.find(key >> 3);
      if (field && Reader::field(at, end, static_cast<pbf_wire_type>(key & 7), *field, record, depth)) continue;
      // Starts again from the key, so it does not matter how far `at` has moved.
      at = afterUnknown(start, end);
      record.GetExtensionObject(true)->append(start, at);
    }
  }

 private:
  static const char* afterUnknown(const char* start, const char* end) {
    // By hand: the library's reader refuses the tags that schemas may not use, but a peer may still send.
    const uint64_t key = varint(start, end);
    // A key of more than 32 bits means a tag of 2^29 or above, which the format does not have.
    if (key >> 3 == 0 || key >> 32) throw protozero::invalid_tag_exception();
    uint64_t size = 0;
    switch (static_cast<pbf_wire_type>(key & 7)) {
      case pbf_wire_type::varint:
        varint(start, end);
        break;
      case pbf_wire_type::fixed64:
        size = 8;
        break;
      case pbf_wire_type::fixed32:
        size = 4;
        break;
      case pbf_wire_type::length_delimited:
        size = varint(start, end);
        break;
      default:
        throw protozero::unknown_pbf_wire_type_exception();
    }
    // Compared with what is left before the pointer moves, so a huge size cannot carry it past the
    // end. A varint is already consumed here and leaves size at 0.
    if (size > static_cast<uint64_t>(end - start)) throw protozero::end_of_buffer_exception();
    return start + size;
  }

  // ---- Pieces

  static uint64_t varint(const char*& at, const char* end) {
    // Most keys and many numbers have one or two bytes.
    if (end - at >= 2) {
      const uint8_t first = static_cast<uint8_t>(at[0]), second = static_cast<uint8_t>(at[1]);
      if (first < 0x80) return ++at, first;
      // The bytes AC 02 give 0x2C | 2 << 7 = 44 + 256 = 300.
      if (second < 0x80) return at += 2, (first & 0x7f) | second << 7;
    }
    // Takes longer numbers and a last single byte, and throws when the input ends within a number.
    return protozero::decode_varint(&at, end);
  }

  template <class T>
  static T number(const char*& at, const char* end) {
    // Narrowing keeps the low bits: a negative int32 travels as a 64-bit number of ten bytes and
    // comes back unchanged. Any number but 0 is true for a bool.
    if constexpr (kWireType<T> == pbf_wire_type::varint) {
      const uint64_t number = varint(at, end);
      return std::is_same_v<T, bool> ? number != 0 : static_cast<T>(number);
    } else {
      T number;
      if (static_cast<size_t>(end - at) < sizeof number) throw protozero::end_of_buffer_exception();
      std::memcpy(&number, at, sizeof number);
      at += sizeof number;
      return number;
    }
  }

  // The result points into the input and is valid only as long as that is.
  static std::string_view bytes(const char*& at, const char* end) {
    const uint64_t length = varint(at, end);
    if (length > static_cast<size_t>(end - at)) throw protozero::end_of_buffer_exception();
    at += length;
    return {at - length, length};
  }

  // ---- Fields. They tell whether the field came as the schema has it

  template <class T>
  static void add(List<T>& list, T number) {
    // The smallest piece of memory holds four numbers anyway.
    if (list.capacity() == 0) list.reserve(4);
    list.push_back(number);
  }

  // A single member that comes several times keeps the last value. False means that the wire type
  // does not fit, and makes the caller treat the field as unknown.
  template <class T>
  static bool numbers(const char*& at, const char* end, pbf_wire_type type, const RecordField& field, Record& owner) {
    if (type == kWireType<T>) {
      const T value = number<T>(at, end);
      field.isRepeated() ? add(field.in<List<T>>(owner), value) : void(field.in<T>(owner) = value);
      return true;
    }
    if (!field.isRepeated() || type != pbf_wire_type::length_delimited) return false;
    // The packed bytes have an end of their own, so a number cut off there throws even if more
    // input follows. The three bytes 01 AC 02 give 1 and 300.
    const std::string_view packed = bytes(at, end);
    auto& list = field.in<List<T>>(owner);
    for (const char *next = packed.data(), *last = next + packed.size(); next != last;)
      list.push_back(number<T>(next, last));
    return true;
  }

  static bool field(const char*& at, const char* end, pbf_wire_type type, const RecordField& field, Record& owner,
                    int depth) {
    if (field.kind != Kind::Text && field.kind != Kind::Bytes && field.kind != Kind::Record) {
      // The sample is only there for its type; its value is not used.
      return withNumber(field.kind,
                        [&](auto sample) { return numbers<decltype(sample)>(at, end, type, field, owner); });
    }
    if (type != pbf_wire_type::length_delimited) return false;
    const std::string_view content = bytes(at, end);
    if (field.kind == Kind::Record) {
      record(embedded(field, owner), *field.record, content, depth + 1);
    } else if (field.isRepeated()) {
      field.in<List<std::string>>(owner).emplace_back(content);
    } else {
      field.in<MaybeText>(owner).edit() = content;
    }
    return true;
  }

  /// A new element of the list; the record that is there already, if any, of a single one.
  static Record& embedded(const RecordField& field, Record& owner) {
    const auto& operations = field.record->operations();
    if (field.isRepeated()) {
      Record* element = operations.create();
      // The type of the list is not known here, so only its address is passed on. The element is
      // added before it is filled, so the list owns it even if reading its content throws.
      operations.add(&field.in<char>(owner), element);
      return *element;
    }
    if (!field.in<Object*>(owner)) field.adopt(owner, operations.create());
    return *static_cast<Record*>(field.in<Object*>(owner));
  }
};

/// Writes from the end to the beginning: the length of an embedded record is known when it is to be written in front
/// of it, so that nothing has to be measured or moved.
///
/// `at` is the first byte written so far. It travels as a value: in a member it would be read and stored anew for every
/// byte.
class BackwardWriter {
 public:
  // The current buffer holds the beginning of the message and the first full chunk its end, hence
  // the reverse order.
  std::string write(const Record& whole) {
    char* at = record(end_, whole, whole.recordClass(), 1);
    std::string result;
    result.reserve(written(at));
    result.append(at, end_);
    for (const Chunk& chunk : full_ | std::views::reverse) result.append(chunk.at, chunk.end);
    return result;
  }

 private:
  // Room for a key and a number or length, each of at most ten bytes.
  static constexpr size_t kChunk = 32768, kTwoVarints = 2 * protozero::max_varint_length;
  struct Chunk {
    char *at, *end;
    std::unique_ptr<char[]> memory;
  };

  // Counts over all chunks, so the difference of two results is right even if a new chunk was
  // begun in between.
  size_t written(const char* at) const { return full_size_ + static_cast<size_t>(end_ - at); }

  /// Makes sure that so many bytes fit in front of the others.
  char* reserve(char* at, size_t count) {
    if (static_cast<size_t>(at - begin_) >= count) [[likely]]
      return at;
    // Must come before end_ changes, since written() uses it. The free bytes in front of `at` stay
    // unused, because the chunk records where its content starts. For first_ the stored memory is
    // null, as it belongs to the writer itself.
    full_size_ = written(at);
    full_.push_back({at, end_, std::move(memory_)});
    // A text longer than 32768 bytes gets a chunk of just its size, so it never has to be split.
    const size_t size = std::max(kChunk, count);
    memory_ = std::make_unique_for_overwrite<char[]>(size);
    begin_ = memory_.get();
    return end_ = begin_ + size;
  }

  // ---- Pieces

  static char* varint(char* at, uint64_t number) {
    // Does not check for room; callers reserve it first. The number 300 stores 02 and then AC in
    // front of it.
    if (number < 0x80) {
      *--at = static_cast<char>(number);
    } else if (number < 0x4000) {
      // Most keys and many numbers.
      *--at = static_cast<char>(number >> 7);
      *--at = static_cast<char>(number | 0x80);
    } else {
      // Bits by 7, rounded up, without a division.
      at -= (std::bit_width(number) * 9 + 64) / 64;
      // For 300000, which has 19 bits, (19 * 9 + 64) / 64 gives 3 bytes; for 64 bits it gives 10.
      // The bytes are filled in forward, and `at` has to stay on the first.
      protozero::write_varint(at, number);
    }
    return at;
  }
  static char* key(char* at, const RecordField& field, pbf_wire_type type) {
    return varint(at, field.tag << 3 | static_cast<uint32_t>(type));
  }
  char* bytes(char* at, std::string_view bytes) {
    at = reserve(at, bytes.size()) - bytes.size();
    std::memcpy(at, bytes.data(), bytes.size());
    return at;
  }

  // ---- Fields

  template <class T>
  char* number(char* at, const RecordField& field, T number) {
    // Covers the key as well, which is written after the value and so stands in front of it.
    at = reserve(at, kTwoVarints);
    if constexpr (kWireType<T> == pbf_wire_type::varint) {
      at = varint(at, static_cast<uint64_t>(number));
    } else {
      at -= sizeof number;
      std::memcpy(at, &number, sizeof number);
    }
    return key(at, field, kWireType<T>);
  }
  char* lengthAndKey(char* at, const RecordField& field, size_t length) {
    return key(varint(reserve(at, kTwoVarints), length), field, pbf_wire_type::length_delimited);
  }
  char* text(char* at, const RecordField& field, std::string_view text) {
    return lengthAndKey(bytes(at, text), field, text.size());
  }
  char* embedded(char* at, const RecordField& field, const Object* object, int depth) {
    // If 40 bytes were written before the record and 52 after it, its length is 12. A null element
    // of a list gets length 0 and is read back as an empty record.
    const size_t before = written(at);
    if (object) at = record(at, *static_cast<const Record*>(object), *field.record, depth + 1);
    return lengthAndKey(at, field, written(at) - before);
  }

  char* record(char* at, const Record& record, const RecordClass& type, int depth) {
    // Also ends the recursion for a record that contains itself.
    if (depth > kDeepestRecord) throw InvalidArgument(concat(type.name(), ": records are embedded too deep"));
    // Written first, and therefore last in the message.
    if (!record.extension().empty()) at = bytes(at, record.extension());
    for (const RecordField& field : type.fields() | std::views::reverse)
      at = field.isRepeated() ? list(at, record, field, depth) : single(at, record, field, depth);
    return at;
  }

  char* single(char* at, const Record& owner, const RecordField& field, int depth) {
    if (field.kind == Kind::Record) {
      const Object* object = field.in<Object*>(owner);
      return object ? embedded(at, field, object, depth) : at;
    }
    if (field.kind == Kind::Text || field.kind == Kind::Bytes) {
      const auto& member = field.in<MaybeText>(owner);
      // Only an optional text treats empty like missing. A byte array or required text that is
      // empty but there is written with length 0.
      const bool startsEmpty = field.kind == Kind::Text && field.rule == Rule::Optional;
      return (startsEmpty ? member.empty() : member.isMissing()) ? at : text(at, field, member);
    }
    return withNumber(field.kind, [&](auto sample) {
      const auto value = field.in<decltype(sample)>(owner);
      // Compared as numbers: a negative zero equals an initial 0 and is left out, while NaN equals
      // nothing and is written.
      const bool isInitial = value == static_cast<decltype(sample)>(field.initial);
      return isInitial && field.rule != Rule::Required ? at : number(at, field, value);
    });
  }

  char* list(char* at, const Record& owner, const RecordField& field, int depth) {
    if (field.kind == Kind::Record) {
      for (const Object* element : field.elements(owner) | std::views::reverse)
        at = embedded(at, field, element, depth);
      return at;
    }
    if (field.kind == Kind::Text || field.kind == Kind::Bytes) {
      for (const auto& element : field.in<List<std::string>>(owner) | std::views::reverse)
        at = text(at, field, element);
      return at;
    }
    // Each element gets its own key and is written even if it is 0, since leaving it out would
    // shift the others.
    return withNumber(field.kind, [&](auto sample) {
      using T = decltype(sample);
      for (const T element : field.in<List<T>>(owner) | std::views::reverse) at = number(at, field, element);
      return at;
    });
  }

  // Short messages fit in here and need no chunk from the heap. begin_ and end_ point into the
  // object, so a writer must not be copied or moved.
  char first_[1024];
  char *begin_ = first_, *end_ = first_ + sizeof first_;
  std::unique_ptr<char[]> memory_;
  std::vector<Chunk> full_;
  size_t full_size_ = 0;
};

}  // namespace

std::string encode(const Record& record) {
  // With a name, its buffer is not cleared first.
  BackwardWriter writer;
  return writer.write(record);
}

Ptr<Record> decode(const RecordClass& type, std::string_view bytes) {
  const Ptr<Record> record = type.create();
  // An error of the library within an embedded record also bears the name of the outermost type.
  // The FormatError for too deep records passes through with the name of the embedded one. Empty
  // input gives the record as it was created.
  try {
    Reader::record(*record.raw(), type, bytes, 1);
  } catch (const protozero::exception& error) {
    throw FormatError(concat(type.name(), ": ", error.what()));
  }
  return record;
}

}  // namespace brelm
