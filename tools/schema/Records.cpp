#include "Records.h"

#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/unknown_field_set.h>

#include <algorithm>
#include <map>
#include <set>
#include <stdexcept>

namespace schema {
namespace {

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::FileDescriptor;
using google::protobuf::SourceLocation;
using google::protobuf::UnknownField;
using google::protobuf::UnknownFieldSet;

// Tags of the custom options in schema/options.proto.
constexpr int kInclude = 50000, kHashWeight = 50000, kLocal = 50000, kFromValues = 50001;

struct Kind {
  const char* name;
  const char* type;
  const char* initial;
  int width;
};

const Kind& kindOf(const FieldDescriptor& field) {
  static const std::map<int, Kind> kinds{
      {FieldDescriptor::TYPE_INT32, {"Int32", "int32_t", " = 0", 4}},
      {FieldDescriptor::TYPE_INT64, {"Int64", "int64_t", " = 0", 8}},
      {FieldDescriptor::TYPE_UINT32, {"UInt32", "uint32_t", " = 0", 4}},
      {FieldDescriptor::TYPE_BOOL, {"Bool", "bool", " = false", 1}},
      {FieldDescriptor::TYPE_FLOAT, {"Float", "float", " = 0", 4}},
      {FieldDescriptor::TYPE_DOUBLE, {"Double", "double", " = 0", 8}},
      {FieldDescriptor::TYPE_STRING, {"Text", "MaybeText", "", 8}},
      {FieldDescriptor::TYPE_BYTES, {"Bytes", "MaybeText", "", 8}},
      {FieldDescriptor::TYPE_MESSAGE, {"Record", "", "", 8}},
  };
  const auto found = kinds.find(field.type());
  if (found == kinds.end()) throw std::runtime_error(field.full_name() + ": records have no fields of this type");
  return found->second;
}

std::string spaceOf(const FileDescriptor& file) {
  return file.package() == "brelm_resource" ? "brelm_resource" : "brelm";
}
std::string headerOf(const FileDescriptor& file) {
  return "schema/" + file.name().substr(0, file.name().rfind('.')) + ".h";
}

const UnknownField* option(const UnknownFieldSet& options, int tag) {
  for (int i = 0; i < options.field_count(); ++i) {
    if (options.field(i).number() == tag) return &options.field(i);
  }
  return nullptr;
}
std::vector<std::string> texts(const UnknownFieldSet& options, int tag) {
  std::vector<std::string> found;
  for (int i = 0; i < options.field_count(); ++i) {
    if (options.field(i).number() == tag) found.push_back(options.field(i).length_delimited());
  }
  return found;
}
const UnknownField* hashWeight(const FieldDescriptor& field) {
  return option(field.options().unknown_fields(), kHashWeight);
}

struct Fields : std::vector<const FieldDescriptor*> {
  explicit Fields(const Descriptor& record) {
    for (int i = 0; i < record.field_count(); ++i) push_back(record.field(i));
  }
};

bool isKey(const Descriptor& record) { return record.field_count() > 0 && hashWeight(*record.field(0)); }

/// The type of one element of the field. A member that bears the name of a type hides that type in its struct; the
/// full name still reaches it.
std::string elementType(const FieldDescriptor& field) {
  if (field.type() != FieldDescriptor::TYPE_MESSAGE) {
    return field.is_repeated() && field.cpp_type() == FieldDescriptor::CPPTYPE_STRING ? "std::string"
                                                                                      : kindOf(field).type;
  }
  const Descriptor& type = *field.message_type();
  const bool isHidden = field.containing_type()->FindFieldByName(type.name());
  return join({"Ptr<", isHidden ? "::" + spaceOf(*type.file()) + "::" : "", type.name(), ">"});
}
std::string memberType(const FieldDescriptor& field) {
  return field.is_repeated() ? "List<" + elementType(field) + ">" : elementType(field);
}

std::string member(const FieldDescriptor& field) {
  std::string initial = field.is_repeated() ? "" : kindOf(field).initial;
  if (field.has_default_value()) {
    if (field.type() != FieldDescriptor::TYPE_INT32)
      throw std::runtime_error(field.full_name() + ": only an int32 can start at another value");
    initial = " = " + std::to_string(field.default_value_int32());
  }
  SourceLocation source;
  field.GetSourceLocation(&source);
  std::string remark = source.trailing_comments;
  std::replace(remark.begin(), remark.end(), '\n', ' ');
  remark.erase(remark.find_last_not_of(' ') + 1);
  return join({comment(source.leading_comments, "  "), "  ", memberType(field), " ", identifier(field.name()), initial,
               ";", remark.empty() ? "" : "  ///<", remark, "\n"});
}

/// A constructor from the values of all fields, in their order.
std::string creation(const Descriptor& record) {
  std::string parameters, values;
  for (const FieldDescriptor* field : Fields(record)) {
    const std::string name = identifier(field->name());
    parameters += join({parameters.empty() ? "" : ", ", memberType(*field), " ", name, "_"});
    values += join({"    ", name, " = ", name, "_;\n"});
  }
  const std::string name = record.name();
  return join({"  ", name, "() = default;\n  ", record.field_count() == 1 ? "explicit " : "", name, "(", parameters,
               ") {\n", values, "  }\n"});
}

std::string structOf(const Descriptor& record) {
  SourceLocation source;
  record.GetSourceLocation(&source);
  const UnknownFieldSet& options = record.options().unknown_fields();
  std::string text = join({"\n", comment(source.leading_comments, ""), "struct ", record.name(), " : ",
                           isKey(record) ? "KeyRecord" : "Record", " {\n"});
  if (isKey(record) || option(options, kFromValues)) text += creation(record) + "\n";
  // Wide members first: a struct without gaps.
  Fields fields(record);
  const auto width = [](const FieldDescriptor* field) { return field->is_repeated() ? 8 : kindOf(*field).width; };
  std::stable_sort(fields.begin(), fields.end(), [&](auto* a, auto* b) { return width(a) > width(b); });
  for (const FieldDescriptor* field : fields) text += member(*field);
  for (const std::string& line : texts(options, kLocal)) text += join({"  ", line, "\n"});
  return text +
         "\n  static const RecordClass kType;\n  const RecordClass& recordClass() const noexcept override;\n};\n";
}

/// Records of other files, and those that a struct of this file names before their turn, are only declared: a header
/// includes no other.
std::string declarations(const FileDescriptor& file) {
  std::map<std::string, std::set<std::string>> names;
  for (int i = 0; i < file.message_type_count(); ++i) {
    for (const FieldDescriptor* field : Fields(*file.message_type(i))) {
      if (const Descriptor* type = field->message_type()) names[spaceOf(*type->file())].insert(type->name());
    }
  }
  std::string text;
  for (const auto& [space, types] : names) {
    text += join({"\nnamespace ", space, " {\n"});
    for (const std::string& type : types) text += join({"struct ", type, ";\n"});
    text += "}\n";
  }
  return text;
}

std::string header(const FileDescriptor& file) {
  std::string includes;
  for (const std::string& name : texts(file.options().unknown_fields(), kInclude))
    includes += join({"#include \"", name, "\"\n"});
  std::string text =
      join({"// Made from schema/", file.name(), ", which is the place for changes.\n#pragma once\n", includes,
            "#include \"records/Record.h\"\n", declarations(file), "\nnamespace ", spaceOf(file), " {\n"});
  for (int i = 0; i < file.message_type_count(); ++i) text += structOf(*file.message_type(i));
  return text + join({"\n}  // namespace ", spaceOf(file), "\n"});
}

/// The types that occur in lists: only for them the list operations are worth their compile time.
std::set<const Descriptor*> listedTypes(const std::vector<const FileDescriptor*>& files) {
  std::set<const Descriptor*> types;
  for (const FileDescriptor* file : files) {
    for (int i = 0; i < file->message_type_count(); ++i) {
      for (const FieldDescriptor* field : Fields(*file->message_type(i))) {
        if (field->is_repeated()) types.insert(field->message_type());
      }
    }
  }
  return types;
}

std::string tableOf(const Descriptor& record, bool isListed) {
  const std::string type = spaceOf(*record.file()) + "::" + record.name();
  Fields fields(record);
  std::sort(fields.begin(), fields.end(), [](auto* a, auto* b) { return a->number() < b->number(); });
  std::string text, table = "{}";
  if (!fields.empty()) {
    table = "k" + record.name();
    text = join({"static constexpr RecordField ", table, "[] = {\n"});
    for (const FieldDescriptor* field : fields) {
      const UnknownField* weight = hashWeight(*field);
      const Descriptor* element = field->message_type();
      text += join({"    {", literal(field->name()), ", ", std::to_string(field->number()), ", offsetof(", type, ", ",
                    identifier(field->name()), "), Kind::", kindOf(*field).name, ", Rule::",
                    field->is_repeated()   ? "Repeated"
                    : field->is_required() ? "Required"
                                           : "Optional",
                    ", ", field->has_default_value() ? std::to_string(field->default_value_int32()) : "0", ", ",
                    weight ? std::to_string(static_cast<int32_t>(weight->varint())) : "0",
                    element ? ", &" + spaceOf(*element->file()) + "::" + element->name() + "::kType" : "", "},\n"});
    }
    text += "};\n";
  }
  return join({text, "constinit const RecordClass ", type, "::kType{", literal(record.full_name()), ", ", table,
               isListed ? ", listOperationsOf<" : ", operationsOf<", type, ">()};\nconst RecordClass& ", type,
               "::recordClass() const noexcept { return kType; }\n\n"});
}

/// The symbol that holds the types of one schema file.
std::string listOf(const FileDescriptor& file) {
  std::string name = "recordsOf/" + file.name().substr(0, file.name().rfind('.'));
  std::replace(name.begin(), name.end(), '/', '_');
  return name;
}

std::string tables(const FileDescriptor& file, const std::set<const Descriptor*>& listed) {
  std::set<std::string> headers;
  std::string types;
  for (int i = 0; i < file.message_type_count(); ++i) {
    const Descriptor& record = *file.message_type(i);
    types += join({"    &", spaceOf(file), "::", record.name(), "::kType,\n"});
    for (const FieldDescriptor* field : Fields(record)) {
      if (field->message_type()) headers.insert(headerOf(*field->message_type()->file()));
    }
  }
  headers.erase(headerOf(file));
  std::string text = join({"#include \"", headerOf(file), "\"\n\n#include \"records/Operations.h\"\n"});
  for (const std::string& other : headers) text += join({"#include \"", other, "\"\n"});
  text += "\nusing namespace brelm;\nusing Kind = RecordField::Kind;\nusing Rule = RecordField::Rule;\n\n";
  for (int i = 0; i < file.message_type_count(); ++i) {
    text += tableOf(*file.message_type(i), listed.count(file.message_type(i)));
  }
  return text + join({"static constexpr const RecordClass* kAll[] = {\n", types,
                      "};\nextern const std::span<const RecordClass* const> ", listOf(file), "{kAll};\n"});
}

std::string index(const std::vector<const FileDescriptor*>& files) {
  std::string lists, names;
  for (const FileDescriptor* file : files) {
    lists += join({"extern const std::span<const RecordClass* const> ", listOf(*file), ";\n"});
    names += join({"    &", listOf(*file), ",\n"});
  }
  return join({"#include \"records/Operations.h\"\n\nusing brelm::RecordClass;\n\n", lists,
               "\nstatic constexpr const std::span<const RecordClass* const>* kFiles[] = {\n", names,
               "};\nconst std::span<const std::span<const RecordClass* const>* const> brelm::kSchemaFiles{kFiles};\n"});
}

}  // namespace

void writeRecords(const std::vector<const FileDescriptor*>& files, const Output& output) {
  const auto listed = listedTypes(files);
  for (const FileDescriptor* file : files) {
    const std::string name = headerOf(*file);
    output.write(name, header(*file));
    output.write(name.substr(0, name.size() - 1) + "cpp", tables(*file, listed));
  }
  output.write("schema/index.cpp", index(files));
}

}  // namespace schema
