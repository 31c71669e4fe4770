#pragma once
#include <initializer_list>
#include <span>
#include <string>

#include "engine/base/Value.h"

namespace engine {

/// A class or object of the platform, outside the program: its members are reached by name, with numbers, bools, texts
/// and other native objects. A member that is not there throws KeyMissing.
class NativeObject : public Object {
 public:
  template <class... A>
  Value call(const std::string& method, const A&... arguments) {
    return invoke(method, std::initializer_list<Value>{Value(arguments)...});
  }
  virtual Value field(const std::string& name) = 0;

 protected:
  virtual Value invoke(const std::string& method, std::span<const Value> arguments) = 0;
};

/// The platform's own world of classes, as whoever starts the program has it.
class NativePlatform : public Object {
 public:
  /// The class itself, with its static members. None when there is no such class.
  virtual Ptr<NativeObject> findClass(const std::string& name) = 0;
  /// None when there is no such class.
  virtual Ptr<NativeObject> create(const std::string& className, std::span<const Value> arguments) = 0;
};

/// The way from the program to the platform and to the SDKs that live there, and back. On a desktop machine there is
/// nothing on the other side.
class NativeBridge {
 public:
  /// Throws KeyMissing when there is no such class.
  static Ptr<NativeObject> classOf(const std::string& name);
  template <class... A>
  static Ptr<NativeObject> create(const std::string& className, const A&... arguments) {
    return createWith(className, std::initializer_list<Value>{Value(arguments)...});
  }

  /// What the platform answers later: the named scene object's method is called with the text at the beginning of the
  /// next frame. From any thread.
  static void sendMessage(const std::string& object, const std::string& method, const std::string& text = "");

  static void setPlatform(const Ptr<NativePlatform>& platform);

 private:
  static Ptr<NativeObject> createWith(const std::string& className, std::span<const Value> arguments);
};

}  // namespace engine
