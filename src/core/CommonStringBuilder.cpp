/*
 * Keeps the one text that all users of the builder share.
 */
#include "core/CommonStringBuilder.h"

namespace brelm {
namespace {

struct SharedBuilder {
  std::string text;
};

}  // namespace

std::string& CommonStringBuilder::Builder() { return processState<SharedBuilder>().text; }

}  // namespace brelm
