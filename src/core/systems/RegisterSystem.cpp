/*
 * Holds the table that gives each core system its phase and its place in the order of creation,
 * and joins the names in it to real classes. The map starts with names and phases alone. Enter
 * adds the function that creates a system, and both Enter and Find note the type. SystemManager
 * walks the map to create a phase, and BrelmAttributeCache keeps the answers of Find.
 */
#include "core/systems/RegisterSystem.h"

#include "core/systems/BrelmAttributeCache.h"
#include "core/tools/PublicTool.h"

namespace brelm {
namespace {

using enum SysInitOption;

/// Within one phase systems are created in this order. An execute order says when a system runs, not this table.
constexpr std::pair<const char*, SysInitOption> kSystems[] = {
    {"TimeScaleSys", WhenUsing},
    {"CLuaSys", GameInit},
    {"CLuaSystemManager", GameInit},
    {"BrelmUIManager", WhenUsing},
    {"BrelmWindowMgr", WhenUsing},
    {"CMergeRessSys", WhenUsing},
    {"ActorColliderHelper", WhenUsing},
    {"MonsterQueueManager", WhenUsing},
    {"BuffDataMgr", WhenUsing},
    {"CompetePlay", WhenUsing},
    {"BattleContextMgr", GameLoading},
    {"BattleTeamMgr", GameLoading},
    {"FightInput", WhenUsing},
    {"GameActorMgr", GameInit},
    {"GameActorMgrHelper", WhenUsing},
    {"MapDatas", WhenUsing},
    {"AdditiveSceneMgr", WhenUsing},
    {"GameStateMgr", GameInit},
    {"ThirdInputMgr", GameInit},
    {"Brelm3DUIRendererMgr", WhenUsing},
    {"PLIXTrackDataMgr", GameInit},
    {"OverSeaMgr", GameInit},
    {"SkyvaneMgr", GameInit},
    {"AutoBattleSys", GameInit},
    {"ConditionTriggerSys", GameLoading},
    {"EventSys", WhenUsing},
    {"CFightInfoSys", WhenUsing},
    {"CreateHexgonMeshSys", WhenUsing},
    {"FightInfoReportHelper", GameLoading},
    {"HitFxMgr", GameLoading},
    {"LockStepPVPMapCollider", WhenUsing},
    {"LockStepNetMgr", WhenUsing},
    {"LockStepNetMsgLogic", WhenUsing},
    {"LoadingSys", GameInit},
    {"LoginSys", GameInit},
    {"HeadObjectSys", GameInit},
    {"IdleBattleSceneManager", WhenUsing},
    {"ImpostorSys", GameLoading},
    {"AuthSys", GameInit},
    {"MainCitySoundManager", WhenUsing},
    {"MainCityBuildingManager", WhenUsing},
    {"MountSystem", WhenUsing},
    {"CNetSys", GameInit},
    {"CombineSkillMgr", GameLoading},
    {"SkillAdjustorMgr", GameLoading},
    {"SkillSys", WhenUsing},
    {"CAccMgr", GameInit},
    {"DamagePopupMgr", WhenUsing},
    {"PreLoadSys", GameInit},
    {"QualitySys", GameInit},
    {"ShowOptimizeSys", GameInit},
    {"ResourceMgr", GameInit},
    {"ScenarioManager", WhenUsing},
    {"SceneActorShowCtrlSys", WhenUsing},
    {"SixStateSceneManager", WhenUsing},
    {"AudioSys", GameInit},
    {"BattleSoundCtrlSys", GameLoading},
    {"BulletBezierMgr", WhenUsing},
    {"BulletDamageMgr", WhenUsing},
    {"FailLoadBulletMgr", WhenUsing},
    {"SummonItemManager", WhenUsing},
    {"SyncPeerlessSys", GameLoading},
    {"TimerSys", WhenUsing},
    {"VibrateSys", GameInit},
    {"VoiceSys", GameInit},
    {"CWeatherSys", GameLoading},
    {"TexCompressTool", WhenUsing},
    {"GameInitializeMgr", GameInit},
};

// Starts out with m_create null and m_Type as typeid(void) in each entry. Until a class is entered
// its line is passed over when a phase is created, and no system matches its type.
struct Registrations {
  Registrations() {
    for (const auto& [name, phase] : kSystems) all[name] = {name, phase};
  }
  OrderedMap<std::string, RegisterSystemAttribute> all;
};

}  // namespace

const OrderedMap<std::string, RegisterSystemAttribute>& SystemRegistry::All() {
  return processState<Registrations>().all;
}

// Also writes the type into the entry. WhenUsing classes need not be entered by a module, so a
// lookup is what makes their type known to code that later starts from the name. The pointer leads
// into the map itself, and BrelmAttributeCache holds on to it.
const RegisterSystemAttribute* SystemRegistry::Find(std::type_index type) {
  auto* attribute = processState<Registrations>().all.get(PublicTool::GetName(type));
  if (attribute) attribute->m_Type = type;
  return attribute;
}

void SystemRegistry::Enter(std::type_index type, Ptr<ICoreSystem> (*create)(), const SysInitOption* phase) {
  auto& state = processState<Registrations>();
  const std::string name = PublicTool::GetName(type);
  // A given phase makes a new line behind those of the table; without one the class must already
  // have its line, or the check below throws.
  if (phase) state.all.add(name, {name, *phase});
  auto* attribute = state.all.get(name);
  if (!attribute) throw InvalidOperation(name + " has no line in the table of core systems");
  attribute->m_create = create;
  attribute->m_Type = type;
  // The cache remembers misses too. A class asked about before it was entered would keep its null
  // answer and seem unregistered. If there is no cache yet, nothing can be stale, so none is
  // created for this.
  if (const auto& cache = BrelmAttributeCache::InstanceIfExists()) cache->Forget(type);
}

}  // namespace brelm
