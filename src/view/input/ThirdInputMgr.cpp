#include "view/input/ThirdInputMgr.h"

#include "actors/GameActorMgr.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/skills/SkillKey.h"
#include "core/events/EventSys.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/touch/UiCamera.h"
#include "lua/CacheLuaVariable.h"
#include "sdk/account/CAccMgr.h"
#include "update/Version.h"
#include "view/input/KeyboardInput.h"
#include "view/input/gamepad/FlydigiHandle.h"

namespace brelm {

void ThirdInputMono::onApplicationFocus(bool focused) {
  if (OnApplication) OnApplication(focused);
}

void ThirdInputMgr::Init() {
  monoGo = SceneObject::create("ThirdInputMono");
  SceneSet::keep(monoGo);
  monoGo->addComponent<ThirdInputMono>()->OnApplication = weakly(this, &ThirdInputMgr::OnApplication);
  for (const EEventType event : {EEventType::PlayerLogin, EEventType::UI_Msg_AgreeUserPrivacy})
    EventSys::AddHandler(event, bind(this, &ThirdInputMgr::ApplicationInit));
}

void ThirdInputMgr::Update() {
  if (const Ptr<ThirdInputBase> device = _currentInput) device->UpdateScan();
}

void ThirdInputMgr::Release() {
  if (monoGo) destroy(std::exchange(monoGo, nullptr));
  if (const Ptr<ThirdInputBase> device = std::exchange(_currentInput, nullptr)) device->Disconnect();
  for (const auto& [type, device] : inputDic) device->InputMgr = nullptr;
  inputDic.clear();
  EventSys::RemoveHander(this);
  TCoreSystem::Release();
}

// ---- Devices

const Ptr<ThirdInputBase>& ThirdInputMgr::CreateInstance(THIRD_INPUT_TYPE type) {
  Ptr<ThirdInputBase>& device = inputDic[type];
  if (device) return device;
  if (type == THIRD_INPUT_TYPE::KEYWORD) {
    device = make<KeyboardInput>();
  } else {
    device = make<FlydigiHandle>();
  }
  device->Init(this);
  return device;
}

void ThirdInputMgr::SwitchInput(THIRD_INPUT_TYPE type) {
  const Ptr<ThirdInputBase> device = CreateInstance(type);
  if (device == _currentInput) return;
  DisconnectInput();
  _currentInput = device;
  device->Connect();
}

void ThirdInputMgr::DisconnectInput() {
  if (!_currentInput) return;
  MoveAxisInput({});
  DragAxisInput({});
  if (m_isBlockHeld) OnPressBlock(false);
  if (const Ptr<ThirdInputBase> device = std::exchange(_currentInput, nullptr)) device->Disconnect();
}

void ThirdInputMgr::OnApplication(bool focus) {
  if (!focus) return DisconnectInput();
  if (!Version::CheckIsPLIX()) SwitchInput(THIRD_INPUT_TYPE::FLYDIGI);
}

// ---- What devices tell

/// A device keeps the screen awake as a finger does.
void ThirdInputMgr::TouchCallback() {
  if (UiCamera::pressNotice()) UiCamera::pressNotice()();
}

void ThirdInputMgr::AxisInputHandle(AXIS_TYPE axis, const Vector2& value) {
  TouchCallback();
  axis == AXIS_TYPE::LEFT ? MoveAxisInput(value) : DragAxisInput(value);
}

void ThirdInputMgr::MoveAxisInput(const Vector2& value) {
  const bool wasHeld = std::exchange(m_KeyBoardDir, value) != Vector2(), isHeld = value != Vector2();
  const WidgetTouchHandle& handler = isHeld ? Shared().On_JoystickMove : Shared().On_JoystickTouchUp;
  if (handler && (isHeld || wasHeld)) handler(isHeld, value);
}

void ThirdInputMgr::DragAxisInput(const Vector2& value) {
  const bool wasHeld = std::exchange(m_DragDir, value) != Vector2(), isHeld = value != Vector2();
  if (isHeld || wasHeld) EventSys::AddEventNow(EEventType::UI_Msg_DragPos, box(value * 10), box(isHeld));
}

void ThirdInputMgr::KeywordInputHandle(KEYWORD_TYPE word, bool pressed) {
  using enum KEYWORD_TYPE;
  TouchCallback();
  if (word == BLOCK) return OnPressBlock(pressed);
  if (!pressed) return;
  if (word == LOCK) return EventSys::AddEventNow(EEventType::UpdateTarget);
  if (word == CHANGE_MOUNT) return EventSys::AddEventNow(EEventType::Handle_Msg_RideBtn);
  if (word >= ROLE_1 && word <= ROLE_4) return ChangeCardPress(word);
  OnPressSkill(word);
}

void ThirdInputMgr::OnPressBlock(bool pressed) {
  m_isBlockHeld = pressed;
  EventSys::AddEventNow(EEventType::UI_Msg_ActorCastBlock, box(pressed));
}

std::string ThirdInputMgr::GetPressKey(KEYWORD_TYPE word) {
  using K = SkillKey;
  // By word: on foot, and riding.
  static constexpr const char* kKeys[][2] = {{K::SkillKeyA, K::SkillKeyA},    {K::SkillKeyB, K::HorseKick},
                                             {K::Peerless, K::HorsePeerless}, {K::Dodge, K::HorseStamp},
                                             {K::ExSkill, K::None},           {K::Combine, K::None}};
  const auto index = static_cast<size_t>(word);
  const SceneActor* hero = GameActorMgr::Instance()->GetHero();
  const bool rides = hero && hero->viewComponent && hero->viewComponent->m_isOnMount();
  return index < std::size(kKeys) ? kKeys[index][rides] : K::None;
}

void ThirdInputMgr::OnPressSkill(KEYWORD_TYPE word) {
  const std::string key = GetPressKey(word);
  if (key.empty()) return;
  EventSys::AddEventNow(EEventType::UI_Msg_Attack, box(false), box(key));
  if (key == SkillKey::Dodge) EventSys::AddEventNow(EEventType::UI_Msg_ActorCastRollUp, box(true));
}

bool ThirdInputMgr::CanChangCardByHandle() {
  const auto is = [](MapKind kind) { return CacheLuaVariable::GetMapTypeState(kind); };
  return !is(MapKind::CARDCOMPETE) && !is(MapKind::MAINCITY) &&
         (!is(MapKind::WORLDBOSS) || CacheLuaVariable::Shared().m_isWorldBossBattleArea);
}

void ThirdInputMgr::ChangeCardPress(KEYWORD_TYPE word) {
  if (!CanChangCardByHandle()) return;
  const int number = static_cast<int>(word) - static_cast<int>(KEYWORD_TYPE::ROLE_1) + 1;
  if (const CardActor* card = BattleTeamMgr::Instance()->GetCardByIdx(number, CAccMgr::Instance()->RID))
    BattleTeamMgr::Instance()->CallCard(card->m_cardID);
}

}  // namespace brelm
