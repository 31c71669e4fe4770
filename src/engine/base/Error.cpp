/*
 * Turns errors and call stacks into readable text. An Error stores bare frame addresses when it is
 * made; symbols are looked up only when its stack is asked for. The functions for the current
 * error rethrow it to learn its type, so they must run while an exception is being handled, or the
 * program terminates.
 */
#include "engine/base/Error.h"

#include <cxxabi.h>
#include <execinfo.h>

#include <algorithm>
#include <cstdlib>
#include <memory>

#include "engine/base/Containers.h"
#include "engine/base/Ptr.h"

namespace engine {
namespace {

/// "program(_ZN6engine3LogEv+0x12) [0x...]" with its symbol made readable.
std::string readableFrame(const std::string& line) {
  const size_t open = line.find('('), plus = line.find('+', open);
  // A frame without a symbol, such as "a(+0x3)", stays whole; "a(_Z1fv+0x3)" has open 1 and plus
  // 7, which cuts out "_Z1fv".
  if (open == std::string::npos || plus == std::string::npos || plus == open + 1) return line;
  return readableName(line.substr(open + 1, plus - open - 1).c_str());
}

std::vector<std::string> readableFrames(void* const* frames, int count) {
  // The array and its strings are one allocation, so a single free releases both; null gives an
  // empty result.
  const std::unique_ptr<char*, decltype(&std::free)> lines(backtrace_symbols(frames, count), &std::free);
  std::vector<std::string> readable;
  for (int i = 0; lines && i < count; ++i) readable.push_back(readableFrame(lines.get()[i]));
  return readable;
}

}  // namespace

std::string readableName(const char* mangled) {
  int status = 0;
  const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(mangled, nullptr, nullptr, &status),
                                                         &std::free);
  // Text that is no mangled name, such as "number", comes back unchanged.
  return status == 0 ? name.get() : mangled;
}

Error::Error() noexcept : count_(backtrace(frames_, kDepth)) {}

std::string Error::stack() const {
  std::string text;
  for (const std::string& frame : readableFrames(frames_ + 1, count_ - 1)) text += frame + "\n";
  return text;
}

std::vector<std::string> callStack(int skip) {
  void* frames[64];
  void** const end = frames + backtrace(frames, 64);
  // Some builds put calls of their own between this function and its caller.
  void** const caller = std::find(frames, end, __builtin_return_address(0));
  // With the caller at 1 of 10 frames, a skip of 2 starts at 3; too large a skip gives an empty
  // stack.
  void** const first = caller + std::min<ptrdiff_t>(skip, end - caller);
  return readableFrames(first, static_cast<int>(end - first));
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

std::string currentErrorMessage() noexcept {
  try {
    throw;
  } catch (const Error& error) {
    return error.message();
  } catch (...) {
    return currentError().message;
  }
}

void throwNullReference(const char* type) { throw NullReference("there is no " + readableName(type) + " here"); }

void throwIndexOutOfRange(int64_t index, size_t size) {
  throw IndexOutOfRange("index " + std::to_string(index) + " is outside a list of " + std::to_string(size));
}

void throwKeyMissing() { throw KeyMissing("the map holds no such key"); }

}  // namespace engine
