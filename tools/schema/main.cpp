// Makes the C++ side of the schema: schema DESCRIPTORS ENUMS_FOLDER OUTPUT_FOLDER
#include <google/protobuf/descriptor.pb.h>

#include <iostream>

#include "Enumerations.h"
#include "Records.h"

int main(int count, char** arguments) try {
  if (count != 4) throw std::runtime_error("usage: schema DESCRIPTORS ENUMS_FOLDER OUTPUT_FOLDER");
  google::protobuf::FileDescriptorSet set;
  std::ifstream in(arguments[1], std::ios::binary);
  if (!set.ParseFromIstream(&in)) throw std::runtime_error(std::string(arguments[1]) + " holds no descriptors");
  google::protobuf::DescriptorPool pool;
  std::vector<const google::protobuf::FileDescriptor*> files;
  for (const auto& description : set.file()) {
    const auto* file = pool.BuildFile(description);
    if (!file) throw std::runtime_error(description.name() + " contradicts itself");
    const bool isRecords = file->package() != "schema" && file->package() != "google.protobuf";
    if (isRecords) files.push_back(file);
  }
  const schema::Output output(arguments[3]);
  schema::writeRecords(files, output);
  schema::writeEnumerations(arguments[2], output);
} catch (const std::exception& error) {
  std::cerr << "schema: " << error.what() << "\n";
  return 1;
}
