/*
 * Reads numbers and text out of untyped objects: boxOf finds the box or throws, and the box's own
 * virtual method converts the value.
 */
#include "engine/base/Box.h"

namespace engine {

namespace {

const Box& boxOf(const Ptr<Object>& object, const char* wanted) {
  if (!object.raw()) throwNullReference(typeid(Box).name());
  const auto* box = dynamic_cast<const Box*>(object.raw());
  if (!box) throwWrongBox(wanted, object.raw());
  return *box;
}

}  // namespace

void throwWrongBox(const char* wanted, const Object* found) {
  const auto* box = dynamic_cast<const Box*>(found);
  // A box goes by the type of its content, so a boxed int is reported as int; other objects go by
  // their dynamic class.
  throw InvalidCast(concat("wanted ", readableName(wanted), ", found ",
                           readableName(box     ? box->type().name()
                                        : found ? typeid(*found).name()
                                                : "nothing")));
}

int64_t toInt64(const Ptr<Object>& object) { return boxOf(object, "number").toInt64(); }
double toDouble(const Ptr<Object>& object) { return boxOf(object, "number").toDouble(); }
std::string toText(const Ptr<Object>& object) { return object.raw() ? boxOf(object, "text").toText() : std::string(); }

}  // namespace engine
