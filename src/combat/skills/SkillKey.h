#pragma once

namespace brelm {

/// What an actor is asked to cast. Keys are compared as exact texts; monsters use the digits "1" to "7".
struct SkillKey {
  static constexpr char None[] = "";
  /// The chain of normal attacks, and the finisher that ends it.
  static constexpr char SkillKeyA[] = "A", SkillKeyB[] = "B";
  /// A card is called out of the battle, and another one enters.
  static constexpr char CallCard[] = "C", CardEnter[] = "E";
  static constexpr char Peerless[] = "D";
  static constexpr char Passive[] = "F";
  static constexpr char Ride[] = "G";
  static constexpr char Combine[] = "H";
  static constexpr char Assist[] = "I";
  /// The counter after a block.
  static constexpr char AntiSkill[] = "J";
  static constexpr char HorseStamp[] = "K", HorseKick[] = "L", HorsePeerless[] = "M";
  static constexpr char Dodge[] = "N";
  static constexpr char ExSkill[] = "O";
  /// "A" while sprinting, as it travels on lockstep maps.
  static constexpr char RunSkill[] = "P";
  static constexpr char Tactic[] = "Q", Equipment[] = "R";
  static constexpr char CallMinion[] = "U";
};

}  // namespace brelm
