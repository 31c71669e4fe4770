// slice <descriptors> <output folder> <record>...
//
// Writes stock.proto with these records and all that they contain, for the classes that libprotobuf itself makes of
// them. Fields are called by their tags: some names of the schema would clash there.
#include <google/protobuf/descriptor.h>
#include <google/protobuf/descriptor.pb.h>

#include <fstream>
#include <set>

using google::protobuf::Descriptor;

namespace {

std::string nameOf(const Descriptor& record) { return record.file()->package().substr(0, 1) + record.name(); }

void add(const Descriptor& record, std::set<const Descriptor*>& known, google::protobuf::FileDescriptorProto& slice) {
  if (!known.insert(&record).second) return;
  google::protobuf::DescriptorProto copy;
  record.CopyTo(&copy);
  copy.set_name(nameOf(record));
  copy.clear_options();
  for (auto& field : *copy.mutable_field()) {
    field.set_name("f" + std::to_string(field.number()));
    field.clear_options();
    const Descriptor* element = record.FindFieldByNumber(field.number())->message_type();
    if (!element) continue;
    field.set_type_name(".stock." + nameOf(*element));
    add(*element, known, slice);
  }
  *slice.add_message_type() = copy;
}

}  // namespace

int main(int count, char** arguments) {
  google::protobuf::FileDescriptorSet set;
  std::ifstream in(arguments[1], std::ios::binary);
  set.ParseFromIstream(&in);
  google::protobuf::DescriptorPool pool, sliced;
  for (const auto& file : set.file()) pool.BuildFile(file);
  google::protobuf::FileDescriptorProto slice;
  slice.set_name("stock.proto");
  slice.set_package("stock");
  std::set<const Descriptor*> known;
  for (int i = 3; i < count; ++i) add(*pool.FindMessageTypeByName(arguments[i]), known, slice);
  std::ofstream(std::string(arguments[2]) + "/stock.proto") << sliced.BuildFile(slice)->DebugString();
}
