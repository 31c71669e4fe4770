#include "battle/idle/IdleBattleSceneManager.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/equipment/WeaponAttach.h"
#include "actors/presentation/model/ActorTransformCacher.h"
#include "battle/idle/IdleBattleConfig.h"
#include "battle/idle/IdleBattleEnemyController.h"
#include "battle/idle/IdleBattlePlayerController.h"
#include "core/settings/ConstantsData.h"
#include "core/settings/LayerConstants.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/device/DeviceFacts.h"
#include "engine/physics/CharacterController.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/Scene.h"
#include "engine/ui/widgets/UiTexture.h"
#include "map/AdditiveSceneMgr.h"
#include "resources/loaders/TextureLoaderManager.h"
#include "resources/merging/CMergeRessSys.h"
#include "schema/tables/cards.h"
#include "schema/tables/models.h"
#include "schema/tables/monsters.h"
#include "tables/TableHelper.h"
#include "tables/TableLoader.h"
#include "ui/BrelmWindowMgr.h"
#include "ui/models/BrelmModelShowUtil.h"
#include "view/quality/QualitySys.h"
#include "view/shadows/Shadows.h"

namespace brelm {

namespace {

constexpr char kIdleBackground[] = "Assets/Morva/Resources/BrelmUI/Texture/background/BgImg/bg_guajizhandou.png";
constexpr int kBackgroundScaleX = 2182613, kBackgroundScaleY = 2182614, kBackgroundOffsetX = 2182615,
              kBackgroundOffsetY = 2182616;
constexpr float SoundPosOffset = 6;

/// Of the variant for the present quality; empty without a model.
std::string fighterModelPath(const ResMonster& monster) {
  const auto model = TableLoader::Instance()->GetEntry<ResMonsterModelResourcesList>(monster.monsterModelResourcesID);
  if (!model) return {};
  const std::string path = model->isMergedModel == 1
                               ? CMergeRessSys::GetMergedMonsterResPath(*model, monster.weaponID)
                               : ResourceMgr::GetAssetPathByType(RessType::RT_MonsterPrefab) + model->modelPath.str();
  return QualitySys::ModifyPlayerResourceWithoutSuffixPathByQualitySet(
      QualitySys::GetQualityLevelByType(QualityType::PlayerQuality), path, QualityType::PlayerQuality,
      QualityLevel::Num);
}

void dressForIdleBattle(const Ptr<SceneObject>& model) {
  BrelmModelShowUtil::ToggleModelUIShader(model, /*isUI=*/false, /*isShadow=*/false, /*setCharacterLight=*/true,
                                          /*bTraverseSubNode=*/false);
  BrelmModelShowUtil::EnableModelSprings(model, false);
  const auto nodes = ActorTransformCacher::Of(model);
  for (const Ptr<Transform>& node : {nodes->plane, nodes->Root_node, nodes->CachedMeshRendererTrans()})
    BrelmTools::SetActive(node, true);
  if (const Ptr<Transform>& body = nodes->CachedMeshRendererTrans())
    body->object()->setLayer(LayerConstants::Timeline());
  BrelmTools::DisableComponent<CharacterController>(model);
  model->setLayer(LayerConstants::Timeline());
}

template <class Fighter>
void dismissFighter(const Ptr<Fighter>& fighter) {
  if (!fighter) return;
  const Ptr<SceneObject> model = fighter->object();
  fighter->Release();
  ResourceMgr::RecycleInstances(model);
}

}  // namespace

// ---- Life

void IdleBattleSceneManager::Init() {
  m_idleBattleBGScale = {ConstantsData::GetValue(kBackgroundScaleX), ConstantsData::GetValue(kBackgroundScaleY)};
  m_idleBattleBGOffset = {ConstantsData::GetValue(kBackgroundOffsetX), ConstantsData::GetValue(kBackgroundOffsetY)};
}

void IdleBattleSceneManager::Update() {
  if (!m_renderTexture) return;
  if (!bgZhanDou) bgZhanDou = TextureLoaderManager::Instance()->LoadTexture(kIdleBackground);
  if (bgZhanDou) Graphics::blit(bgZhanDou, m_renderTexture, m_idleBattleBGScale, m_idleBattleBGOffset);
}

void IdleBattleSceneManager::Release() {
  Clear();
  if (const auto& scenes = AdditiveSceneMgr::InstanceIfExists())
    scenes->CloseAdditiveScene(SceneName, /*releaseScene=*/true);
  m_isOpen = false;
  m_sceneLoadedCallBack = nullptr;
}

void IdleBattleSceneObserveMono::onDestroy() {
  if (const auto& battle = IdleBattleSceneManager::InstanceIfExists()) battle->OnSceneRelease();
}

// ---- The scene

void IdleBattleSceneManager::OpenScene(const Delegate<void()>& callback) {
  // It lies on the stack of scenes once, however often it is opened.
  AdditiveSceneMgr::Instance()->CloseAdditiveScene(SceneName, /*releaseScene=*/false);
  m_sceneLoadedCallBack = callback;
  m_isOpen = true;
  const SceneActor* hero = GameActorMgr::Instance()->GetHero();
  SoundPlayerPos = hero && hero->moveComponent ? hero->GetPosition() + Vector3::up * SoundPosOffset : Vector3::zero;
  AdditiveSceneMgr::Instance()->EnterAdditiveScene(SceneName,
                                                   weakly(this, &IdleBattleSceneManager::OnBattleSceneLoaded));
}

void IdleBattleSceneManager::OnBattleSceneLoaded() {
  if (const Ptr<Scene> scene = SceneSet::find(SceneName)) {
    m_rootTrans = nullptr;
    for (const auto& root : scene->roots()) {
      if (!m_rootTrans && root->name() == SceneRootNodeName) m_rootTrans = root->transform();
    }
    if (m_rootTrans && !m_isLoaded) Build();
    BindTexture();
    BrelmTools::SetActive(m_rootTrans, m_isOpen);
  }
  if (const auto callback = std::exchange(m_sceneLoadedCallBack, nullptr)) callback();
}

void IdleBattleSceneManager::Build() {
  m_isLoaded = true;
  if (const Ptr<Transform> camera = m_rootTrans->find(CameraNodeName))
    m_sceneCamera = BrelmTools::GetOrAddComponent<Camera>(camera->object());
  m_config = BrelmTools::GetOrAddComponent<IdleBattleConfig>(m_rootTrans->object());
  ChangeCard();
  for (int i = 0; i < m_config->m_enemyConfigList.count(); ++i)
    LoadMonsterModel(m_config->m_enemyConfigList[i]->m_monsterID, /*cardID=*/0, i);
}

void IdleBattleSceneManager::Close() {
  AdditiveSceneMgr::Instance()->CloseAdditiveScene(SceneName, /*releaseScene=*/false);
  m_isOpen = false;
  BrelmTools::SetActive(m_rootTrans, false);
  BindTexture();
}

void IdleBattleSceneManager::OnSceneRelease() {
  if (m_isLoaded) Clear();
}

void IdleBattleSceneManager::OnMapLeft() {
  Clear();
  m_isOpen = false;
  m_sceneLoadedCallBack = nullptr;
}

void IdleBattleSceneManager::Clear() {
  m_isLoaded = false;
  for (const auto& arrival : std::exchange(m_arrivals, {})) arrival->Cancel();
  for (const auto& hero : std::exchange(m_playerList, {})) dismissFighter(hero);
  for (const auto& enemy : std::exchange(m_enemyList, {})) dismissFighter(enemy);
  m_cardIDList.clear();
  const Ptr<RenderTexture> texture = std::exchange(m_renderTexture, nullptr);
  BindTexture();
  m_rootTrans = nullptr;
  m_sceneCamera = nullptr;
  m_config = nullptr;
  if (!texture) return;
  texture->release();
  RenderTexture::giveBack(texture);
}

// ---- The picture

void IdleBattleSceneManager::SetCardsAndRT(const List<int>& cards, const Ptr<Transform>& widget) {
  if (!m_isOpen) return;
  ShowIn(widget);
  BindTexture();
  m_cardIDList = cards;
  if (m_isLoaded) ChangeCard();
}

void IdleBattleSceneManager::ShowIn(const Ptr<Transform>& widget) {
  const Ptr<UiTexture> picture = widget ? widget->object()->component<UiTexture>() : nullptr;
  if (!picture) return;
  if (!m_renderTexture) {
    picture->updateAnchors();
    const float factor = static_cast<float>(DeviceFacts::current().screenHeight) /
                         static_cast<float>(std::max(BrelmWindowMgr::Instance()->GetScreenHeight(), 1));
    const auto pixels = [factor](int size) { return std::max(truncateTo<int>(factor * static_cast<float>(size)), 1); };
    m_renderTexture = RenderTexture::temporary(pixels(picture->width()), pixels(picture->height()), /*depthBits=*/24);
    m_renderTexture->setName(CameraNodeName);
    m_renderTexture->wrap = Texture::Wrap::Mirror;
  }
  picture->setMainTexture(m_renderTexture);
}

void IdleBattleSceneManager::BindTexture() const {
  if (!m_sceneCamera) return;
  const Ptr<RenderTexture>& target = m_sceneCamera->target = m_isOpen ? m_renderTexture : nullptr;
  // Without one it would draw over the screen.
  m_sceneCamera->setEnabled(target != nullptr);
  if (target) m_sceneCamera->setAspect(static_cast<float>(target->width()) / static_cast<float>(target->height()));
}

// ---- The fighters

void IdleBattleSceneManager::ChangeCard() {
  // The cards of the places that nobody has yet.
  List<int> wanted = m_cardIDList;
  wanted.resize(m_config->m_playerConfigList.size());
  for (int i = m_playerList.count() - 1; i >= 0; --i) {
    const Ptr<IdleBattlePlayerController> hero = m_playerList[i];
    if (const int place = hero ? wanted.indexOf(hero->m_cardID) : -1; place >= 0) {
      hero->ResetConfig(m_config->m_playerConfigList[place]);
      wanted[place] = 0;
    } else {
      m_playerList.removeAt(i);
      dismissFighter(hero);
    }
  }
  m_arrivals.removeIf([&](const Ptr<Arrival>& arrival) {
    if (arrival->cardID == 0) return false;
    if (wanted[arrival->index] != arrival->cardID) return arrival->Cancel(), true;
    wanted[arrival->index] = 0;
    return false;
  });
  for (int place = 0; place < wanted.count(); ++place) {
    const auto card = wanted[place] > 0 ? TableLoader::Instance()->GetEntry<ResCardStateList>(wanted[place]) : nullptr;
    if (card) LoadMonsterModel(card->monsterID, wanted[place], place);
  }
}

void IdleBattleSceneManager::LoadMonsterModel(int monsterID, int cardID, int index) {
  const auto monster = TableHelper::GetResMonster(monsterID);
  const std::string path = monster ? fighterModelPath(*monster) : "";
  if (path.empty()) return;
  const auto arrival = make<Arrival>();
  arrival->cardID = cardID;
  arrival->index = index;
  m_arrivals.add(arrival);

  const auto arm = [this, arrival = arrival.raw(), weaponID = monster->weaponID](const Ptr<SceneObject>& model) {
    // Until it is armed it waits out of sight, and goes with the battle.
    BrelmTools::SetParent(model->transform(), m_rootTrans);
    model->setActive(false);
    const bool isCard = arrival->cardID > 0;
    if (const auto body = isCard ? model->componentInChildren<Renderer>(true) : nullptr)
      destroyNow(body->object()->component<Shadows>());
    const auto weapon = arrival->weapon = make<MonsterWeaponAttch>();
    weapon->AttachWeapon(model, {.m_weaponId = weaponID}, /*isHightPriotry=*/false, /*isUI=*/false,
                         weakly(arrival, [this, arrival](int) { OnMonsterLoadFinish(arrival); }), /*Async=*/true,
                         isCard ? MonsterAnimType::InIdleFight : MonsterAnimType::InFight, isCard,
                         /*needMonsterCtrl=*/true);
  };
  arrival->model.Request(
      path, arm, [this, arrival = arrival.raw()] { m_arrivals.remove(arrival); }, RessStorgeType::RST_Use);
}

void IdleBattleSceneManager::Arrival::Cancel() {
  endLife();
  if (const auto attachment = std::exchange(weapon, nullptr)) attachment->Release();
  model.Release();
}

void IdleBattleSceneManager::OnMonsterLoadFinish(const Ptr<Arrival>& arrival) {
  arrival->endLife();
  m_arrivals.remove(arrival);
  const Ptr<SceneObject> model = arrival->model.Take();
  const auto weapon = std::exchange(arrival->weapon, nullptr);
  if (!model) return weapon->Release();
  model->setActive(true);
  dressForIdleBattle(model);
  if (arrival->cardID > 0) {
    m_playerList.add(BrelmTools::GetOrAddComponent<IdleBattlePlayerController>(model));
    m_playerList.back()->Init(weapon, arrival->cardID, m_config->m_playerConfigList[arrival->index]);
  } else {
    m_enemyList.add(BrelmTools::GetOrAddComponent<IdleBattleEnemyController>(model));
    m_enemyList.back()->Init(weapon, m_config->m_enemyConfigList[arrival->index]);
  }
}

}  // namespace brelm
