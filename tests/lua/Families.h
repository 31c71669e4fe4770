/*
 * Runs Lua expressions in a running client and turns their results into test expectations. begin()
 * first puts short globals and helper functions into the script state, and the expressions handed
 * to the other methods rely on them.
 */
#pragma once

#include "client/OnlineStage.h"
#include "engine/script/ScriptTable.h"

namespace brelm {

/// The functions of the scripts' interface, called by scripts in the running game.
struct Families : testing::Test, OnlineStage {
  void begin() {
    // ask writes the type into the table it was given, or into a new one, and hands back what
    // LuaCallCS returns, so a test can read a result straight off the call.
    script(R"(
      W, B, V, rid = classes.WrapSys, classes.BattleWrapSys, classes.Vector3, classes.CAccMgr.Instance.RID
      function thing(name, parent)
        local node = classes.SceneObject.create(name).transform
        if parent then node:setParent(parent) end
        return node
      end
      function near(a, b) return math.abs(a - b) < 0.02 end
      function counted(...) return {count = select('#', ...), data = {...}} end
      function ask(type, request) request = request or {}; request.type = type; return W.LuaCallCS(request) end)");
    name("hero", hero());
  }
  template <class T>
  static void name(const char* global, const T& value) {
    CLuaSys::Instance()->Global()->set(global, value);
  }
  template <class T>
  static Ptr<T> object(const std::string& expression) {
    return as<T>(script("return " + expression).object());
  }
  static bool holds(const char* truth) { return script(concat("return ", truth)) == true; }
  static void expectAll(std::initializer_list<const char*> truths) {
    for (const char* truth : truths) EXPECT_TRUE(holds(truth)) << truth;
  }
  // For truths that a callback makes true some frames later: the client runs on until the
  // expression holds or the limit of 5 has passed.
  void expectSoon(const char* truth) {
    EXPECT_TRUE(runUntil([&] { return holds(truth); }, 5)) << truth;
  }
};

}  // namespace brelm
