#pragma once
#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/dynamic_message.h>

#include <random>

#include "records/RecordClass.h"

/// The schema as libprotobuf understands it, for comparison.
class Judge {
 public:
  Judge();

  /// An encoded record with random content, in just the form in which this system would write it.
  std::string randomRecord(const brelm::RecordClass& type, std::mt19937& random) const;

 private:
  void fill(google::protobuf::Message& message, std::mt19937& random, int depth) const;

  google::protobuf::DescriptorPool pool_;
  mutable google::protobuf::DynamicMessageFactory factory_;
};
