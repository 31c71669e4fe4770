#include "records/Codec.h"

#include <bit>
#include <cstring>
#include <memory>
#include <protozero/pbf_reader.hpp>
#include <ranges>

namespace brelm {
namespace {

using protozero::pbf_reader;
using protozero::pbf_wire_type;
using Kind = RecordField::Kind;
using Rule = RecordField::Rule;

static_assert(std::endian::native == std::endian::little, "numbers of fixed width are copied as they lie in memory");

template <class T>
constexpr pbf_wire_type kWireType = std::is_same_v<T, float>    ? pbf_wire_type::fixed32
                                    : std::is_same_v<T, double> ? pbf_wire_type::fixed64
                                                                : pbf_wire_type::varint;

/// Calls the function with a number of the field's type.
template <class F>
decltype(auto) withNumber(Kind kind, F&& function) {
  switch (kind) {
    case Kind::Int32:
      return function(int32_t());
    case Kind::Int64:
      return function(int64_t());
    case Kind::UInt32:
      return function(uint32_t());
    case Kind::Bool:
      return function(bool());
    case Kind::Float:
      return function(float());
    default:
      return function(double());
  }
}

/// Finds the fields of a record by their tags. They mostly come in order, so the next one is tried first.
class FieldFinder {
 public:
  explicit FieldFinder(std::span<const RecordField> fields) : fields_(fields) {}

  const RecordField* find(uint32_t tag) noexcept {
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

template <class T>
T takeNumber(const char*& at, const char* end) {
  if constexpr (kWireType<T> == pbf_wire_type::varint) {
    const uint64_t number = protozero::decode_varint(&at, end);
    return std::is_same_v<T, bool> ? number != 0 : static_cast<T>(number);
  } else {
    T number;
    if (static_cast<size_t>(end - at) < sizeof number) throw protozero::end_of_buffer_exception();
    std::memcpy(&number, at, sizeof number);
    at += sizeof number;
    return number;
  }
}

template <class T>
T readNumber(pbf_reader& reader) {
  if constexpr (std::is_same_v<T, float>) return reader.get_float();
  if constexpr (std::is_same_v<T, double>) return reader.get_double();
  if constexpr (kWireType<T> == pbf_wire_type::varint) return static_cast<T>(reader.get_uint64());
}

std::string_view readView(pbf_reader& reader) {
  const auto view = reader.get_view();
  return {view.data(), view.size()};
}

void readRecord(Record& record, std::string_view bytes, int depth);

/// Tells whether the field came as the schema has it.
template <class T>
bool readNumbers(pbf_reader& reader, const RecordField& field, Record& owner) {
  if (reader.wire_type() == kWireType<T>) {
    const T number = readNumber<T>(reader);
    field.isRepeated() ? field.in<List<T>>(owner).push_back(number) : void(field.in<T>(owner) = number);
    return true;
  }
  if (!field.isRepeated() || reader.wire_type() != pbf_wire_type::length_delimited) return false;
  const std::string_view packed = readView(reader);
  auto& list = field.in<List<T>>(owner);
  for (const char *at = packed.data(), *end = at + packed.size(); at != end;) list.push_back(takeNumber<T>(at, end));
  return true;
}

void readEmbedded(std::string_view bytes, const RecordField& field, Record& owner, int depth) {
  if (field.isRepeated()) {
    const Ptr<Record> element = field.record->create();
    field.record->operations().add(&field.in<char>(owner), element.raw());
    readRecord(*element.raw(), bytes, depth);
  } else {
    if (!field.in<Object*>(owner)) field.adopt(owner, field.record->create());
    readRecord(*static_cast<Record*>(field.in<Object*>(owner)), bytes, depth);
  }
}

bool readField(pbf_reader& reader, const RecordField& field, Record& owner, int depth) {
  if (field.kind != Kind::Text && field.kind != Kind::Bytes && field.kind != Kind::Record) {
    return withNumber(field.kind, [&](auto sample) { return readNumbers<decltype(sample)>(reader, field, owner); });
  }
  if (reader.wire_type() != pbf_wire_type::length_delimited) return false;
  const std::string_view bytes = readView(reader);
  if (field.kind == Kind::Record) {
    readEmbedded(bytes, field, owner, depth + 1);
  } else if (field.isRepeated()) {
    field.in<List<std::string>>(owner).emplace_back(bytes);
  } else {
    field.in<MaybeText>(owner).edit() = bytes;
  }
  return true;
}

void readRecord(Record& record, std::string_view bytes, int depth) {
  if (depth > kDeepestRecord) throw FormatError("records are embedded too deep");
  FieldFinder fields(record.recordType().fields());
  pbf_reader reader(bytes.data(), bytes.size());
  for (const char* start = bytes.data(); reader.next(); start = reader.data().data()) {
    const RecordField* field = fields.find(reader.tag());
    if (field && readField(reader, *field, record, depth)) continue;
    reader.skip();
    record.GetExtensionObject(true)->append(start, reader.data().data());
  }
}

/// Writes from the end to the beginning: the length of an embedded record is known when it is to be written in front
/// of it, so that nothing has to be measured or moved.
class BackwardWriter {
 public:
  std::string result() const { return std::string(static_cast<const char*>(begin_), end()); }

  void record(const Record& record, int depth) {
    if (depth > kDeepestRecord)
      throw InvalidArgument(concat(record.recordType().name(), ": records are embedded too deep"));
    bytes(record.extension());
    for (const RecordField& each : record.recordType().fields() | std::views::reverse) field(record, each, depth);
  }

 private:
  const char* end() const { return buffer_.get() + size_; }

  void reserve(size_t count) {
    if (static_cast<size_t>(begin_ - buffer_.get()) >= count) [[likely]]
      return;
    const size_t used = static_cast<size_t>(end() - begin_);
    const size_t size = std::max(2 * size_, used + count);
    auto buffer = std::make_unique_for_overwrite<char[]>(size);
    char* begin = buffer.get() + size - used;
    std::memcpy(begin, begin_, used);
    buffer_ = std::move(buffer);
    size_ = size;
    begin_ = begin;
  }
  void bytes(std::string_view bytes) {
    reserve(bytes.size());
    begin_ -= bytes.size();
    std::memcpy(begin_, bytes.data(), bytes.size());
  }
  void varint(uint64_t number) {
    reserve(protozero::max_varint_length);
    begin_ -= protozero::length_of_varint(number);
    protozero::write_varint(begin_, number);
  }
  void key(const RecordField& field, pbf_wire_type type) { varint(field.tag << 3 | static_cast<uint32_t>(type)); }

  template <class T>
  void number(const RecordField& field, T number) {
    if constexpr (kWireType<T> == pbf_wire_type::varint) {
      varint(static_cast<uint64_t>(number));
    } else {
      bytes({reinterpret_cast<const char*>(&number), sizeof number});
    }
    key(field, kWireType<T>);
  }
  void text(const RecordField& field, std::string_view text) {
    bytes(text);
    varint(text.size());
    key(field, pbf_wire_type::length_delimited);
  }
  void embedded(const RecordField& field, const Object* object, int depth) {
    const size_t before = static_cast<size_t>(end() - begin_);
    if (object) record(*static_cast<const Record*>(object), depth + 1);
    varint(static_cast<size_t>(end() - begin_) - before);
    key(field, pbf_wire_type::length_delimited);
  }

  void field(const Record& owner, const RecordField& field, int depth) {
    if (field.isRepeated()) {
      list(owner, field, depth);
    } else if (field.kind == Kind::Record) {
      if (const Object* object = field.in<Object*>(owner)) embedded(field, object, depth);
    } else if (field.kind == Kind::Text || field.kind == Kind::Bytes) {
      const auto& member = field.in<MaybeText>(owner);
      const bool isInitial =
          field.kind == Kind::Text && field.rule == Rule::Optional ? member.empty() : member.isMissing();
      if (!isInitial) text(field, member);
    } else {
      withNumber(field.kind, [&](auto sample) {
        const auto value = field.in<decltype(sample)>(owner);
        if (field.rule == Rule::Required || value != static_cast<decltype(sample)>(field.initial)) number(field, value);
      });
    }
  }
  void list(const Record& owner, const RecordField& field, int depth) {
    if (field.kind == Kind::Record) {
      for (const Object* element : field.elements(owner) | std::views::reverse) embedded(field, element, depth);
    } else if (field.kind == Kind::Text || field.kind == Kind::Bytes) {
      for (const auto& element : field.in<List<std::string>>(owner) | std::views::reverse) text(field, element);
    } else {
      withNumber(field.kind, [&](auto sample) {
        using T = decltype(sample);
        for (const T element : field.in<List<T>>(owner) | std::views::reverse) number(field, element);
      });
    }
  }

  size_t size_ = 256;
  std::unique_ptr<char[]> buffer_ = std::make_unique_for_overwrite<char[]>(size_);
  char* begin_ = buffer_.get() + size_;
};

}  // namespace

std::string encode(const Record& record) {
  BackwardWriter writer;
  writer.record(record, 1);
  return writer.result();
}

Ptr<Record> decode(const RecordType& type, std::string_view bytes) {
  const Ptr<Record> record = type.create();
  try {
    readRecord(*record.raw(), bytes, 1);
  } catch (const protozero::exception& error) {
    throw FormatError(concat(type.name(), ": ", error.what()));
  }
  return record;
}

}  // namespace brelm
