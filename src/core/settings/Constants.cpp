/*
 * Holds the parts of `Constants` that depend on other modules: the start-up component, the
 * lockstep log switch, the device's memory and the hit-effect tuning. Two tables tie tuning fields
 * to ids of the constants table, and `InitConstant` walks through both. `SetGameStart` has to come
 * before anything that asks for the component, and the constants table has to be loaded before
 * `InitConstant`, since missing values read as 0.
 */
#include "core/settings/Constants.h"

#include <fstream>

#include "core/settings/BrApplication.h"
#include "core/settings/ConstantsData.h"
#include "core/time/LockStep.h"

namespace brelm {
namespace {

/// Red, green and blue follow each other in the table, 0 to 255.
struct ColorEntry {
  Color Constants::* field;
  int firstId;
};
// A color takes three ids from its first one. For `m_wpColor` these are 2001500 to 2001502; the
// next two, 2001503 and 2001504, are its scale and power in `kNumbers`.
constexpr ColorEntry kColors[] = {
    {&Constants::m_wpColor, 2001500},
    {&Constants::m_bodyColor, 2001505},
    {&Constants::m_hairColor, 2001510},
    {&Constants::m_kuanbaoColor, 2001515},
    {&Constants::m_combineSkillColor, 2001526},
    {&Constants::m_hitColor, 2001520},
    {&Constants::m_normalHitLightColor, 2001531},
    {&Constants::m_fatalHitLightColor, 2001534},
    {&Constants::m_blockHitLightColor, 2001537},
};

struct NumberEntry {
  float Constants::* field;
  int id;
  // Rows without a factor take the table's number as it is. With `kThousandths` a cell of 250
  // becomes 0.25.
  float scale = 1;
};
constexpr float kThousandths = Constants::VALUE_RATIO;
constexpr NumberEntry kNumbers[] = {
    {&Constants::m_wpScale, 2001503},
    {&Constants::m_wpPower, 2001504},
    {&Constants::m_bodyScale, 2001508},
    {&Constants::m_bodyPower, 2001509},
    {&Constants::m_hairScale, 2001513},
    {&Constants::m_hairPower, 2001514},
    {&Constants::m_kuanbaoScale, 2001518},
    {&Constants::m_kuanbaoPower, 2001519},
    {&Constants::m_combineSkillScale, 2001529},
    {&Constants::m_combineSkillPower, 2001530},
    {&Constants::m_hitEffectTime, 2001525, kThousandths},
    {&Constants::m_hitGlowScale, 2001560},
    {&Constants::m_normalLightFadeTimeScale, 2001540},
    {&Constants::m_fatalLightFadeTimeScale, 2001541},
    {&Constants::m_blockLightFadeTimeScale, 2001542},
    {&Constants::m_normalHitEffectTime, 2001543, kThousandths},
    {&Constants::m_fatalHitEffectTime, 2001544, kThousandths},
    {&Constants::m_blockHitEffectTime, 2001545, kThousandths},
    {&Constants::m_normalHitLightStrenth, 2001546},
    {&Constants::m_fatalHitLightStrenth, 2001547},
    {&Constants::m_blockHitLightStrenth, 2001548},
    {&Constants::m_hitEffectRefreshInterval, 2001549, kThousandths},
    {&Constants::m_attackerHitLightStrenScale, 2001550},
    {&Constants::m_attackerHitLightMaxDist, 2001551},
    {&Constants::m_hitLightAttenLimit, 2001552},
    {&Constants::m_hitLightRadius, 2001553},
    {&Constants::m_hitShowHUDTime, 2181312, kThousandths},
    {&Constants::m_deadShowHUDTime, 2181313, kThousandths},
    {&Constants::m_warningCircleHeight, 5010002, kThousandths},
};

/// The first line reads "MemTotal:  3809440 kB".
int androidMemory() {
  std::string line;
  std::getline(std::ifstream("/proc/meminfo"), line);
  const size_t label = line.find("MemTotal:");
  // A missing label is passed on as npos, so one check below covers a missing label, missing
  // digits and a file that could not be read, which leaves the line empty.
  const size_t digits = label == std::string::npos ? label : line.find_first_of("0123456789", label);
  if (digits == std::string::npos) throw IoError("/proc/meminfo does not tell the memory of the device");
  // The conversion stops at the blank before "kB". 3809440 divided by 1024 gives 3720 whole
  // megabytes.
  return static_cast<int>(std::stoll(line.substr(digits)) / 1024);
}

}  // namespace

const IGameStart& Constants::GameStart_Instance() {
  const IGameStart* start = Shared().m_gameStart;
  if (!start) throwNullReference(typeid(IGameStart).name());
  return *start;
}

void Constants::SetGameStart(const Ptr<Object>& start) {
  // The two fields belong together: `m_gameStart` is a plain pointer that keeps nothing alive, and
  // `m_gameStartOwner` holds the object for as long as the pointer is used.
  Shared().m_gameStart = as<IGameStart>(start);
  Shared().m_gameStartOwner = start;
}

bool Constants::ENABLE_LOCKSTEP_LOG() { return Shared().m_lockStepLog && LockStep::IsOn(); }

int Constants::SYSTEM_MEMORY() {
  int& memory = Shared().m_systemMemory;
  // -1 stands for "not found out yet". If `androidMemory` throws, it stays -1 and the next call
  // tries again.
  if (memory == -1)
    memory = BrApplication::platform() == Platform::Android ? androidMemory() : DeviceFacts::current().systemMemory;
  return memory;
}

void Constants::InitConstant() {
  // The table's 0 to 255 becomes 0 to 1, so 51 gives 0.2. `GetValue` returns a float, which keeps
  // the fraction in the division.
  const auto channel = [](int id) { return ConstantsData::GetValue(id) / 255; };
  for (const auto& [field, id] : kColors) this->*field = Color(channel(id), channel(id + 1), channel(id + 2), 1);
  for (const auto& [field, id, scale] : kNumbers) this->*field = ConstantsData::GetValue(id) * scale;
  // Neither has a row in `kNumbers`, so each call sets them back to 0.
  m_hitScale = m_hitPower = 0;
}

}  // namespace brelm
