#pragma once
#include "Ground.h"

namespace brelm {

/// How far a dungeon has come: a stage of the map and a wave within it. Later ones are greater.
///
/// The marker of a running battle moves on in place; whoever wants to remember a moment takes a copy.
class GamePassState : public Object {
 public:
  GamePassState(int pass, int batch) : pass(pass), batch(batch) {}

  Ptr<GamePassState> Copy() const { return make<GamePassState>(pass, batch); }
  Ptr<GamePassState> Copy(const GamePassState& other) {
    pass = other.pass;
    batch = other.batch;
    return this;
  }

  bool Equals(const Object* other) const {
    const auto* state = dynamic_cast<const GamePassState*>(other);
    return state && state->pass == pass && state->batch == batch;
  }
  int32_t GetHashCode() const { return pass * 10000 + batch; }
  int CompareTo(const GamePassState& other) const {
    return GetHashCode() < other.GetHashCode() ? -1 : GetHashCode() > other.GetHashCode();
  }
  friend bool operator==(const GamePassState& a, const GamePassState& b) { return a.Equals(&b); }
  friend bool operator<(const GamePassState& a, const GamePassState& b) { return a.CompareTo(b) < 0; }
  friend bool operator<=(const GamePassState& a, const GamePassState& b) { return a.CompareTo(b) <= 0; }
  friend bool operator>(const GamePassState& a, const GamePassState& b) { return a.CompareTo(b) > 0; }
  friend bool operator>=(const GamePassState& a, const GamePassState& b) { return a.CompareTo(b) >= 0; }

  int pass, batch;
};

}  // namespace brelm
