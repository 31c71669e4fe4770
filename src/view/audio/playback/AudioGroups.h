#pragma once

/// The mixer groups that the audio system knows by name. Any other works without special treatment.
namespace brelm::AudioGroups {

inline constexpr char vioce[] = "vioce";
inline constexpr char skill[] = "skill";
inline constexpr char ui[] = "ui";
inline constexpr char hit[] = "hit";
/// The music of views, that of the scene, and the city's ambience: all three wait for the end of a loading.
inline constexpr char sysbgm[] = "sysbgm";
inline constexpr char scenebgm[] = "scenebgm";
inline constexpr char maincity[] = "maincity";
inline constexpr char plotvoice[] = "plotvoice";
inline constexpr char player[] = "player";
inline constexpr char attack[] = "attack";
inline constexpr char uniqueskill[] = "uniqueskill";
/// It has no cap, and its items keep their own volume.
inline constexpr char atmosphere[] = "atmosphere";
inline constexpr char None[] = "None";

}  // namespace brelm::AudioGroups
