#include "Judge.h"

#include <google/protobuf/unknown_field_set.h>

#include <fstream>
#include <memory>
#include <stdexcept>

#include "HouseRoot.h"

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::Reflection;

Judge::Judge() {
  google::protobuf::FileDescriptorSet set;
  std::ifstream in(HOUSE_BUILD "/generated/schema/records.pb", std::ios::binary);
  if (!set.ParseFromIstream(&in)) throw std::runtime_error("the build has left no descriptors");
  for (const auto& file : set.file()) pool_.BuildFile(file);
}

std::string Judge::randomRecord(const brelm::RecordClass& type, std::mt19937& random) const {
  const auto* descriptor = pool_.FindMessageTypeByName(type.fullName());
  if (!descriptor) throw std::runtime_error(std::string("no schema for ") + type.fullName());
  const std::unique_ptr<Message> message(factory_.GetPrototype(descriptor)->New());
  fill(*message, random, 0);
  return message->SerializePartialAsString();
}

namespace {

void setOne(Message& message, const Reflection& reflection, const FieldDescriptor& field, std::mt19937& random) {
  // Never 0: an optional number that has its initial value is not written by this system.
  const int64_t number = static_cast<int64_t>(random()) * (random() % 2 ? 1 : -1) / (1 << random() % 31) | 1;
  const std::string text(random() % 4 ? random() % 9 + 1 : 200, static_cast<char>('a' + random() % 26));
  const bool isList = field.is_repeated();
  switch (field.cpp_type()) {
#define SET(TYPE, NAME, VALUE)          \
  case FieldDescriptor::CPPTYPE_##TYPE: \
    return isList ? reflection.Add##NAME(&message, &field, VALUE) : reflection.Set##NAME(&message, &field, VALUE);
    SET(INT32, Int32, static_cast<int32_t>(number) - 2)
    SET(INT64, Int64, number * 123456789)
    SET(UINT32, UInt32, static_cast<uint32_t>(number))
    SET(BOOL, Bool, true)
    SET(FLOAT, Float, static_cast<float>(number) / 8)
    SET(DOUBLE, Double, static_cast<double>(number) / 8)
    SET(STRING, String, text)
#undef SET
    default:
      throw std::runtime_error(field.full_name() + ": unexpected type");
  }
}

}  // namespace

void Judge::fill(Message& message, std::mt19937& random, int depth) const {
  const Reflection& reflection = *message.GetReflection();
  const int chance = message.GetDescriptor()->field_count() > 100 ? 100 : 2 + depth;
  for (int i = 0; i < message.GetDescriptor()->field_count(); ++i) {
    const FieldDescriptor& field = *message.GetDescriptor()->field(i);
    const bool isRecord = field.cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE;
    const bool isAlwaysWritten =
        field.is_required() && !isRecord && field.cpp_type() != FieldDescriptor::CPPTYPE_STRING;
    if (!isAlwaysWritten && (random() % chance || depth > 5)) continue;
    for (int count = field.is_repeated() ? static_cast<int>(random() % 4) : 1; count > 0; --count) {
      if (!isRecord) {
        setOne(message, reflection, field, random);
      } else {
        fill(field.is_repeated() ? *reflection.AddMessage(&message, &field)
                                 : *reflection.MutableMessage(&message, &field),
             random, depth + 1);
      }
    }
  }
  // Fields of a newer schema, out of order.
  if (random() % 4 == 0) {
    reflection.MutableUnknownFields(&message)->AddVarint(20001, random());
    reflection.MutableUnknownFields(&message)->AddLengthDelimited(20000, "newer");
  }
}
