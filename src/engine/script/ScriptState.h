#pragma once
#include <memory>
#include <span>
#include <vector>

#include "engine/script/ScriptError.h"

struct lua_State;

namespace engine {

class ClassBinder;

/// One Lua state and what ties it to C++: which C++ object stands for which value of a script, and the other way
/// round. Only the files of this folder see it.
///
/// The environment and all that C++ holds of it share this; the Lua state itself ends with the environment, and
/// `lua` is empty from then on.
class ScriptState : public Object {
 public:
  ScriptState();
  ~ScriptState() override;
  static ScriptState& of(lua_State* lua);

  /// The thread of Lua that runs at this moment, or nullptr once the environment is gone.
  lua_State* lua() const noexcept { return lua_; }

  void push(lua_State* lua, const Value& value);
  Value read(lua_State* lua, int index);
  /// The C++ side of a table or function, or of whatever else only scripts understand.
  Ptr<Object> hold(lua_State* lua, int index);

  /// Calls a held function and returns its first result. An error throws ScriptError.
  Value call(int function, std::span<const Value> arguments);
  /// The same for a function that stands below its arguments on the stack; its results take their place.
  void call(lua_State* lua, int arguments, int results);
  /// Takes what a failure left on the top of the stack.
  ScriptError takeError(lua_State* lua);

  /// Lets go of what C++ no longer holds.
  void releaseUnused();
  /// Ends the Lua state, or has the last visit end it.
  void close();

  ClassBinder& classes() { return *classes_; }

  /// Marks the thread that C++ is called from, so that what C++ calls in turn runs on the same one.
  class Entered {
   public:
    Entered(ScriptState& state, lua_State* lua) : state_(state), before_(state.lua_) {
      state.lua_ = state.closing_ ? nullptr : lua;
    }
    ~Entered() { state_.lua_ = state_.closing_ ? nullptr : before_; }
    Entered(const Entered&) = delete;

   private:
    ScriptState& state_;
    lua_State* before_;
  };

  /// One operation of C++ on the Lua state. It leaves the stack as it was, and keeps the state open: when somebody
  /// closes it meanwhile, the outermost visit ends it.
  class Visit {
   public:
    explicit Visit(ScriptState& state);
    ~Visit();
    Visit(const Visit&) = delete;
    /// False once the environment is gone.
    explicit operator bool() const noexcept { return lua_; }
    operator lua_State*() const noexcept { return lua_; }

   private:
    ScriptState& state_;
    lua_State* lua_;
    int top_;
  };

 private:
  /// A value of a script that C++ holds. The state holds the object as well, and lets both go when nobody else does.
  struct Held {
    Ptr<Object> object;
    int reference;
  };
  void pushObject(lua_State* lua, Object* object);
  /// Makes the object and the value at that place of Lua's registry stand for each other for as long as C++ wants it.
  void tie(lua_State* lua, Ptr<Object> object, int reference);
  /// The message handler of every call: notes where the script was.
  static int noteCalls(lua_State* lua);
  void endVisit() {
    if (--running_ == 0 && closing_) close();
  }

  lua_State* main_;
  lua_State* lua_;
  bool closing_ = false;
  int running_ = 0;
  /// Keeps a closed state until its last visit is over.
  Ptr<ScriptState> self_;
  /// Places in Lua's registry. One table leads from the address of a C++ object to the value that stands for it in
  /// scripts, and forgets it with that value; the other from a value to the address of the object that holds it.
  int objects_, holders_;
  std::string calls_;
  std::vector<Held> held_;
  size_t sweepAt_ = 1024;
  std::unique_ptr<ClassBinder> classes_;
};

}  // namespace engine
