#include "ui/hud/items/MainCityHeadNameItems.h"

#include <optional>
#include <utility>

#include "actors/kinds/CardActor.h"
#include "core/settings/ConstantsData.h"
#include "core/text/TextData.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/ui/text/UiLabel.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/InstanceObject.h"
#include "resources/instances/PrefabLoaderManager.h"
#include "schema/tables/roles.h"
#include "schema/tables/texts.h"
#include "tables/TableHelper.h"
#include "tables/TableLoader.h"
#include "ui/BrelmUITools.h"

namespace brelm {
namespace {

constexpr int kWidestPlayerName = 500;
constexpr float kGapBeforePosition = 5;

struct GuildBadge {
  Ptr<ResGuildsign> picture, colour;
  std::string guildName;
};

/// "picture|colour|name", as another player's client has put it together. The name may have bars of its own.
std::optional<GuildBadge> readBadge(std::string_view text) {
  GuildBadge badge;
  for (Ptr<ResGuildsign>* sign : {&badge.picture, &badge.colour}) {
    const size_t bar = text.find('|');
    int id = 0;
    if (bar == text.npos || !parseNumber(text.substr(0, bar), id)) return std::nullopt;
    *sign = TableLoader::Instance()->GetEntry<ResGuildsignList>(id);
    if (!*sign) return std::nullopt;
    text.remove_prefix(bar + 1);
  }
  badge.guildName = text;
  return badge;
}

}  // namespace

// ---- NPCs

void MainCityNPCHeadNameItem::Init(SceneActor& actor) {
  NewEliteHeadNameItem::Init(actor);
  if (actor.m_isHero()) ShowName(false);
}

void MainCityNPCHeadNameItem::UpdateName() {
  const Ptr<UiLabel> label = NameLabel();
  BrelmUITools::SetLabel(label, m_actor->name);
  m_curNameColor.Apply(label, ConstantsData::GetStringSymbol(kFriendColourConstant));
}

// ---- Players

void MainCityPlayerHeadNameItem::OnCreate(NewHeadItemType type, const Ptr<Transform>& parent) {
  HeadNameItemBase::OnCreate(type, parent);
  m_guildTrans = BrelmUITools::GetTrans(m_name, "Guild_root");
  m_pvpTitleTrans = BrelmUITools::GetTrans(m_name, "PVP_Title");
  m_title = AddExtra("TopNameTitleItem");
}

void MainCityPlayerHeadNameItem::Init(SceneActor& actor) {
  HeadNameItemBase::Init(actor);
  if (actor.m_isHero()) ShowName(false);
  BrelmTools::SetActive(m_pvpTitleTrans, false);
  // The title is not parked with the name: that of the player before must not stand over this one.
  BrelmTools::SetActive(m_title, false);
}

void MainCityPlayerHeadNameItem::Destroy() {
  SetTitleEffect("", nullptr);
  HeadNameItemBase::Destroy();
}

void MainCityPlayerHeadNameItem::UpdateName() {
  const auto* card = dynamic_cast<const CardActor*>(m_actor.get());
  const Ptr<UiLabel> name = NameLabel();
  BrelmUITools::SetLabel(name, m_actor->name);
  if (name) ShowPosition(card, name);
  ShowGuild(card);
  ShowPvpTitle(m_pvpTitleTrans);
  ShowTitle(card);
}

void MainCityPlayerHeadNameItem::ShowPosition(const CardActor* card, const Ptr<UiLabel>& name) const {
  const Node node = BrelmUITools::GetTrans(name->transform(), "positionName");
  const std::string position = card && card->positionID > 0 ? TableHelper::GetPositionName(card->positionID) : "";
  BrelmTools::SetActive(node, !position.empty());
  if (position.empty()) return;
  BrelmUITools::SetLabel(node, position);
  UiTextStyle style = name->style();
  style.maxWidth = kWidestPlayerName;
  if (const float width = UiTextLayout(card->name, style).width(); width > 0)
    BrelmTools::SetLocalPosition(node, width / 2 + kGapBeforePosition, 0, 0);
}

void MainCityPlayerHeadNameItem::ShowGuild(const CardActor* card) const {
  const std::optional<GuildBadge> badge = card ? readBadge(card->guildBadge) : std::nullopt;
  BrelmTools::SetActive(m_guildTrans, badge.has_value());
  const Node logo = BrelmUITools::GetTrans(m_guildTrans, "Guild_logo");
  if (!badge || !logo) return;
  BrelmUITools::LoadUITexture(logo, badge->picture->bg);
  BrelmUITools::SetWidgetColorByStr(logo->object()->component<UiWidget>(), "#" + badge->colour->color);
  BrelmUITools::SetLabel(BrelmUITools::GetTrans(logo, "name"), badge->guildName);
}

void MainCityPlayerHeadNameItem::ShowTitle(const CardActor* card) {
  const Ptr<ResTitle> title =
      card && card->m_titleID > 0 ? TableLoader::Instance()->GetEntry<ResTitleList>(card->m_titleID) : nullptr;
  const Node label = BrelmUITools::GetTrans(m_title, "title_label");
  BrelmTools::SetActive(m_title, title != nullptr);
  SetTitleEffect(title && label ? title->effect.str() : "", label);
  if (!title) return;
  BrelmUITools::SetLabel(label, title->color + TextData::GetText(title->text.str()));
  if (const Node icon = BrelmUITools::GetTrans(m_title, "title_icon"))
    BrelmUITools::LoadUISpriteNew(icon, title->Icon, title->Atlas);
}

void MainCityPlayerHeadNameItem::SetTitleEffect(const std::string& name, const Node& parent) {
  if (std::exchange(m_fxName, name) == name) return;
  PrefabLoaderManager::Instance()->CancelAsyncInstanceCallBack(std::exchange(m_fxLoadID, 0));
  ResourceMgr::DestroyInstance(std::exchange(m_fx, nullptr));
  if (name.empty()) return;
  const auto arrive = [this, parent](const Ptr<InstanceObject>& instance, const Ptr<Object>&) {
    m_fxLoadID = 0;
    if (!parent) return ResourceMgr::DestroyInstance(instance);
    m_fx = instance->m_GameObject;
    BrelmTools::SetParent(m_fx->transform(), parent);
    BrelmTools::SetLayer(m_fx, parent->object()->layer(), /*setChildren=*/true);
    m_fx->setActive(true);
  };
  m_fxLoadID =
      ResourceMgr::CreateInstanceAsync(RessType::RT_Uifx, name, InitializeInstanceCallback(weakly(this, arrive)));
}

}  // namespace brelm
