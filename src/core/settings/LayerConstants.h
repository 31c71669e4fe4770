/*
 * Turns layer names written in the code into layer numbers and bit masks. A public getter passes
 * its name as a template argument to `Layer`, which keeps one number for each name in the process
 * state and asks the layer table while that number is -1. Masks are not stored but worked out from
 * the number at each call.
 */
#pragma once
#include "Ground.h"
#include "engine/scene/Layers.h"

namespace brelm {

/// The layers that the program knows by name, and masks of them. The layer table is asked once for each name: battles
/// read these in every frame. A layer that the table lacks is -1, and its mask the sign bit.
class LayerConstants {
  // Carries a text as a template argument, which a string literal cannot be by itself. The
  // characters are copied into the value, so the same name used twice leads to the same stored
  // number.
  template <size_t N>
  struct Name {
    consteval Name(const char (&name)[N]) { std::copy_n(name, N, text); }
    char text[N];
  };
  template <Name name>
  struct Known {
    // The name is not used inside; it makes each `Known` a type of its own, and with that a
    // separate entry in the process state.
    int number = -1;
  };
  template <Name name>
  static int Layer() {
    int& number = processState<Known<name>>().number;
    // -1 means both "not asked yet" and "not in the table", so a name that the table lacks is
    // looked up again at each call.
    if (number == -1) [[unlikely]]
      number = Layers::number(name.text);
    return number;
  }
  // Layer 8 gives 256. The `& 31` keeps the shift within the 32 bits: -1 becomes 31, the sign bit.
  // The shift is done unsigned so that this bit can be reached.
  static int Mask(int layer) { return static_cast<int>(1u << (layer & 31)); }

 public:
  static int Default() { return Layer<"Default">(); }
  static int Player() { return Layer<"Player">(); }
  static int UI() { return Layer<"UI">(); }
  static int Enemy() { return Layer<"Enemy">(); }
  static int OnlineEnemy() { return Layer<"OnlineEnemy">(); }
  static int Item() { return Layer<"Item">(); }
  static int Weapon() { return Layer<"Weapon">(); }
  static int Ground() { return Layer<"Ground">(); }
  static int Building() { return Layer<"Building">(); }
  static int Fx() { return Layer<"Fx">(); }
  static int SkillCaster() { return Layer<"SkillCaster">(); }
  static int Door() { return Layer<"Door">(); }
  static int Pet() { return Layer<"Pet">(); }
  static int SceneTrigger() { return Layer<"SceneTrigger">(); }
  static int SafeArea() { return Layer<"SafeArea">(); }
  // The text in quotes is what the table is asked for, and it can differ from the method's name,
  // as here and in `HideActor` and `HitFloat`.
  static int HeadName() { return Layer<"3DName">(); }
  static int TDName() { return HeadName(); }
  static int Hidden() { return Layer<"Hidden">(); }
  static int HideActor() { return Layer<"HiddenActor">(); }
  static int TransparentFX() { return Layer<"TransparentFX">(); }
  static int IgnoreRaycast() { return Layer<"Ignore Raycast">(); }
  static int NoneIngore() { return Layer<"NoneIngore">(); }
  static int Water() { return Layer<"Water">(); }
  static int HitFloat() { return Layer<"Floating">(); }
  static int BrelmUI() { return Layer<"BrelmUI">(); }
  static int Timeline() { return Layer<"Timeline">(); }
  static int Detail() { return Layer<"Detail">(); }
  static int AirWall() { return Layer<"AirWall">(); }

  static int EnemyLayerMask() { return Mask(Enemy()); }
  static int GroundLayerMask() { return Mask(Ground()); }
  static int BuildingLayerMask() { return Mask(Building()); }
  static int DoorLayerMask() { return Mask(Door()); }
  static int NoneIngoreLayerMask() { return Mask(NoneIngore()); }
  // Joins the bits of both layers: with numbers 9 and 12 it would be 512 | 4096 = 4608.
  static int OverlapSpherMask() { return BuildingLayerMask() | NoneIngoreLayerMask(); }
  static int BuildingNoneIngoreAndDoorLayerMask() { return OverlapSpherMask() | DoorLayerMask(); }
};

}  // namespace brelm
