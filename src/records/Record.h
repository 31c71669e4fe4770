#pragma once
#include "Ground.h"

namespace brelm {

class RecordClass;

/// The base of everything that is exchanged, loaded from tables or kept in map files. The structs themselves are made
/// from the schema: `schema/wire/chat.proto` becomes "schema/wire/chat.h", and so on.
///
/// Members bear the names of the schema; one that would be a C++ keyword or macro gets an underscore at its end. A
/// record or text that is not there is none; see "records/Codec.h" for what travels when.
class Record : public Object {
 public:
  virtual const RecordClass& recordClass() const noexcept = 0;

  /// The encoded fields that the schema does not know, in the order in which they came: a newer server or file may
  /// send more than this client knows, and gets it back. None while there are none, unless they are to be made.
  std::string* GetExtensionObject(bool create) {
    return extension_.isMissing() && !create ? nullptr : &extension_.edit();
  }
  const std::string& extension() const noexcept { return extension_; }

 private:
  MaybeText extension_;
};

/// The `ID` of a table row that consists of several numbers. Two keys are equal when they are of one type and all
/// their members are equal.
class KeyRecord : public Record {
 public:
  bool Equals(const Object* other) const;
  /// The weighted sum of the members. Split tables are split by it, so it never changes.
  int32_t GetHashCode() const;
};

}  // namespace brelm

/// Rows of the data tables have a namespace of their own, since some of them bear the names of messages. The game sees
/// them without it; where a name means both, the message wins.
namespace brelm_resource {
using brelm::KeyRecord;
using brelm::Record;
using brelm::RecordClass;
using engine::List;
using engine::MaybeText;
using engine::Object;
using engine::Ptr;
}  // namespace brelm_resource
namespace brelm {
using namespace brelm_resource;
}
