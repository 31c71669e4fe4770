#pragma once
#include "actors/creation/CreateActorParam.h"

namespace engine {
class SceneObject;
}

// What is particular to the making of each kind of actors. GameActorMgrHelper is their front, and tells what holds for
// all of them.

namespace brelm {

class BaseSceneActor;
class CardActor;
class CollectionActor;
class DropActor;
class EffectActor;
class MonsterData;
class NPCActor;
struct ActivityViewNotify;
struct AreaDetailInfo;
struct cardItem;
struct petItem;
struct ReqMapItem;
struct RoleInfoSimpleItem;
struct SceneCardData;

class CardCreator {
 public:
  using Points = List<Ptr<ReqMapItem>>;

  static CardActor* CreateCard(const Ptr<CreateCardParam>& param, bool isAssistCard = false);
  /// The card with that index in a player's team, at one of the map's player points.
  static CardActor* InitCardActorByCardItem(const cardItem& info, const AreaDetailInfo& player, const Points& points,
                                            int idx, bool isAssistCard);
  static CardActor* OnCreatePlayer(const SceneCardData& data);

  /// The points are sorted, and at least one.
  static Ptr<ReqMapItem> GetPlayerMapItem(const Points& points, const CreateCardParam& param, int playerIndex, int idx);
  /// Where players fight each other, and in ready areas, the card is born where the server says ("x;y;z;yaw" in
  /// ten-thousandths), else where the tables do. On other maps, or if neither names a place, it keeps its map point.
  static void SetPlayerSpecialBornPos(CreateCardParam& param, std::string posStr);
};

class MonsterCreator {
 public:
  static NPCActor* CreateMonster(const Ptr<CreateMonsterParam>& param, const Ptr<SceneObject>& parentRoot = nullptr,
                                 const Ptr<ReqMapItem>& reqMapItem = nullptr);
  static SceneActor* InitNewMonster(const Ptr<ReqMapItem>& reqMapItem, const Ptr<SceneObject>& parentRoot = nullptr,
                                    const Ptr<MonsterData>& baseMonsterData = nullptr);
  static bool IsOfWave(const ReqMapItem& item, int pass, int batch);
  /// A whole wave at once.
  static void InitNewMonster(int pass, int batch);
  /// At the level and difficulty of the battle.
  static Ptr<MonsterData> InitMonsterData(const Ptr<ReqMapItem>& reqMapItem);
  static NPCActor* InitNewMonsterCommom(const Ptr<MonsterData>& monsterData, const Ptr<ReqMapItem>& reqMapItem,
                                        CampType camp, SceneActor* parent = nullptr, bool isIgnoreDamage = false,
                                        const Ptr<SceneObject>& parentRoot = nullptr);
  /// A player's card, played by its robot.
  static NPCActor* CreateMonsterByNetData(const ActivityViewNotify& info, const RoleInfoSimpleItem& simpleInfo,
                                          bool isEnemy);
  /// It waits far away, hidden.
  static NPCActor* CreatePetMonsterByNetData(const petItem& petInfo, bool isEnemy);
  static int GetPetMonsterID(int petID) { return petID; }
  static NPCActor* InitSoldierMonster(int64_t uid, int monsterId, int level, const Vector3& pos, CampType camp,
                                      int diffcult);
  /// Whether such a monster can never be hurt.
  static bool IgnoresDamage(const MonsterData& data);
  /// Whether an actor can be made of the data; logs when not.
  static bool IsComplete(const Ptr<CreatureData>& data, const ReqMapItem* point = nullptr);
};

class EffectCreator {
 public:
  /// Only at monster and trap points.
  static EffectActor* InitNewEffectActor(const ReqMapItem& reqMapItem, const Ptr<MonsterData>& monsterData);
  static EffectActor* CreateEffectActor(const Ptr<CreateEffectParam>& param);
};

class DropCreator {
 public:
  static DropActor* CreateDrop(const Ptr<CreateMonsterParam>& param);
  /// Lays an item where the actor died, each a little above the one before.
  static void SetDropRoot(const Ptr<SceneObject>& dropItem, SceneActor& actor, const std::string& nameIndex);
  /// The quality of a card, item, weapon or war soul; 1 for anything else.
  static int GetFxToFromId(int itemID);
  static bool IsSoulDrop(int itemID) { return itemID >= 160001 && itemID <= 170000; }
};

class CollectionCreator {
 public:
  /// With `refreshDisplay` it is shown at once, even where models stream in.
  static CollectionActor* CreateCollection(const Ptr<CreateCollectionParam>& param, bool refreshDisplay);
  static CollectionActor* CreateBattleFieldCollection(int collectionID, int seq, const Vector3& position);
};

}  // namespace brelm
