#pragma once
#include <span>
#include <string>

#include "engine/base/Containers.h"
#include "engine/device/NativeBridge.h"

namespace engine {

/// A native platform that a test writes down: it answers what it was told to and notes what it was asked.
///
///   platform->answer("com.some.MainActivity.GetNetWorkType", "Wifi");
///
/// A class is there when it has a member. Every object is of one class and has the members of that class.
class ScriptedPlatform : public NativePlatform {
 public:
  using Answer = Delegate<Value(std::span<const Value>)>;

  ScriptedPlatform();
  ~ScriptedPlatform() override;

  /// Method or field; the later answer counts.
  void answer(const std::string& member, const Value& value);
  void answerBy(const std::string& member, const Answer& answer);
  /// An object to answer with, or to hand in.
  Ptr<NativeObject> objectOf(const std::string& className);

  /// "com.some.MainActivity.Login(guest, 5)"; constructors as "new com.some.View()". Fields are not noted.
  const List<std::string>& calls() const;
  void forgetCalls();

  Ptr<NativeObject> findClass(const std::string& name) override;
  Ptr<NativeObject> create(const std::string& className, std::span<const Value> arguments) override;

 private:
  class Script;
  class Scripted;
  Ptr<Script> script_;
};

}  // namespace engine
