#pragma once
#include "engine/script/ScriptError.h"
#include "engine/script/ScriptFunction.h"
#include "engine/script/ScriptTable.h"

struct lua_State;

namespace engine {

/// A world of scripts with globals and modules of its own. There may be several at once. Main thread only, but what
/// C++ holds of it may be let go anywhere.
///
/// Scripts reach the registered classes through the global table `classes`: `classes.Door.open(...)`. They can hold a
/// class like any object. A call of a class makes a new object: its static functions named "new", or the plain
/// constructor. Methods whose names begin with two underscores are the operators of its objects.
class ScriptEnvironment : public Object {
 public:
  ScriptEnvironment();
  /// The scripts end. If one of them is running, it still runs to its end.
  ~ScriptEnvironment() override;

  /// The text of a module file, or a missing text when the loader does not know the module.
  using Loader = Delegate<MaybeText(const std::string& module)>;
  /// `require` asks the loaders one after the other.
  void addLoader(const Loader& loader);
  /// A module made of C++: the first `require` of the name calls the function and keeps what it gives.
  void addModule(const std::string& name, const Delegate<Value()>& open);
  /// The same for one that works on Lua's own C interface. No C++ error may leave its functions.
  void addNativeModule(const std::string& name, int (*open)(lua_State*));

  /// Runs a chunk and returns its first result. Its errors carry the name, which is a file's unless it is empty.
  /// Names that the chunk does not define as local are those of `globals`, if given. Throws ScriptError.
  Value run(std::string_view chunk, const std::string& name, const Ptr<ScriptTable>& globals = nullptr);
  /// What the module gives; it is loaded at most once.
  Value require(const std::string& module);

  Ptr<ScriptTable> globals() const;
  Ptr<ScriptTable> newTable();

  /// Lets go what C++ no longer holds. To be called now and then.
  void tick();
  void collectGarbage();
  /// Bytes that the scripts use.
  int64_t memory() const;

 private:
  Ptr<ScriptState> state_;
};

}  // namespace engine
