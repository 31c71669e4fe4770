#pragma once
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// What every error of the house can tell about itself besides its message. Each kind is also a standard exception,
/// so `catch (const std::exception&)` catches them all.
class Error {
 public:
  virtual ~Error() = default;
  /// The kind, as logs name it: "NullReference".
  virtual const char* typeName() const noexcept = 0;
  virtual const char* message() const noexcept = 0;
  /// One line for each call that led to the throw. Names are looked up only when this is called.
  virtual std::string stack() const;

 protected:
  Error() noexcept;

 private:
  static constexpr int kDepth = 24;
  void* frames_[kDepth];
  int count_;
};

#define ENGINE_ERROR(NAME, STANDARD)                                 \
  class NAME : public STANDARD, public Error {                       \
   public:                                                           \
    explicit NAME(const std::string& message) : STANDARD(message) {} \
    const char* typeName() const noexcept override { return #NAME; } \
    const char* message() const noexcept override { return what(); } \
  };

/// Something was asked of an object that is not there.
ENGINE_ERROR(NullReference, std::runtime_error)
/// An index lies outside its list.
ENGINE_ERROR(IndexOutOfRange, std::out_of_range)
/// A map was asked for a key that it does not hold.
ENGINE_ERROR(KeyMissing, std::out_of_range)
/// A value or object is not of the wanted type.
ENGINE_ERROR(InvalidCast, std::runtime_error)
/// An argument that the operation cannot work with.
ENGINE_ERROR(InvalidArgument, std::invalid_argument)
/// The operation is not possible in the present state.
ENGINE_ERROR(InvalidOperation, std::logic_error)
/// A file or connection failed.
ENGINE_ERROR(IoError, std::runtime_error)
/// Data from outside is not what it should be.
ENGINE_ERROR(FormatError, std::runtime_error)

#undef ENGINE_ERROR

/// The name of a C++ type as its author wrote it, from `typeid(...).name()`.
std::string readableName(const char* typeName);

/// One line for each call that led here. The first is the caller of this function, or so many calls further out.
std::vector<std::string> callStack(int skip = 0);

/// Type name, message and, where known, the calls that led to the error.
struct ErrorReport {
  std::string type, message, stack;
};
/// Reports the exception that is being handled; call it inside a catch block.
ErrorReport currentError() noexcept;
/// Its message alone: looking up the calls takes milliseconds.
std::string currentErrorMessage() noexcept;

}  // namespace engine
