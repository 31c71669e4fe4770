#include "engine/base/Error.h"

#include <cxxabi.h>
#include <execinfo.h>

#include <cstdlib>
#include <memory>

#include "engine/base/Containers.h"
#include "engine/base/Ptr.h"

namespace engine {
namespace {

/// "program(_ZN6engine3LogEv+0x12) [0x...]" with its symbol made readable.
std::string readableFrame(const std::string& line) {
  const size_t open = line.find('('), plus = line.find('+', open);
  if (open == std::string::npos || plus == std::string::npos || plus == open + 1) return line;
  return readableName(line.substr(open + 1, plus - open - 1).c_str());
}

}  // namespace

std::string readableName(const char* mangled) {
  int status = 0;
  const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(mangled, nullptr, nullptr, &status),
                                                         &std::free);
  return status == 0 ? name.get() : mangled;
}

Error::Error() noexcept : count_(backtrace(frames_, kDepth)) {}

std::string Error::stack() const {
  const std::unique_ptr<char*, decltype(&std::free)> lines(backtrace_symbols(frames_, count_), &std::free);
  std::string text;
  for (int i = 1; lines && i < count_; ++i) text += readableFrame(lines.get()[i]) + "\n";
  return text;
}

ErrorReport currentError() noexcept {
  try {
    throw;
  } catch (const Error& error) {
    return {error.typeName(), error.message(), error.stack()};
  } catch (const std::exception& error) {
    return {readableName(typeid(error).name()), error.what(), ""};
  } catch (...) {
    return {"unknown", "an error of a foreign kind", ""};
  }
}

void throwNullReference(const char* type) { throw NullReference("there is no " + readableName(type) + " here"); }

void throwIndexOutOfRange(int64_t index, size_t size) {
  throw IndexOutOfRange("index " + std::to_string(index) + " is outside a list of " + std::to_string(size));
}

void throwKeyMissing() { throw KeyMissing("the map holds no such key"); }

}  // namespace engine
