/*
 * Makes the engine's parts and the room's own classes known by name, points the asset store to the
 * content folder and asks for the scene. All names are registered before anything is read from the
 * content.
 */
#include "engine/room/dwellers/Room.h"

#include "HouseRoot.h"
#include "engine/animation/Animation.h"
#include "engine/assets/AssetKind.h"
#include "engine/assets/AssetStore.h"
#include "engine/assets/DataFile.h"
#include "engine/device/Device.h"
#include "engine/device/FileStore.h"
#include "engine/math/Registration.h"
#include "engine/physics/Physics.h"
#include "engine/render/Render.h"
#include "engine/room/dwellers/Door.h"
#include "engine/room/dwellers/LanternMaker.h"
#include "engine/room/dwellers/Portrait.h"
#include "engine/room/dwellers/Scripted.h"
#include "engine/room/dwellers/Walker.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/Engine.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Ui.h"

namespace room {
namespace {

void registerLayer() {
  engine::registerScene();
  engine::registerDevice();
  engine::registerMath();
  engine::registerAssets();
  engine::registerPhysics();
  engine::registerRender();
  engine::registerAnimation();
  engine::registerUi();
}

void registerRoom() {
  // Files that end in "tree" become DataFile, the type of Walker's tree field.
  AssetKind::add<DataFile>({"tree"});
  registerComponent<Door>("Door");
  registerComponent<LanternMaker>("LanternMaker")
      .field("lantern", &LanternMaker::lantern)
      .field("pause", &LanternMaker::pause)
      .field("life", &LanternMaker::life);
  registerComponent<Portrait>("Portrait").field("of", &Portrait::of).field("from", &Portrait::from);
  registerComponent<Scripted>("Scripted").field("script", &Scripted::script);
  // Registers the tree tasks besides the component, which is why it is a function of Walker.cpp,
  // where WalkTo is hidden.
  registerWalker();
}

}  // namespace

void open() {
  // HOUSE_ROOT has to be a string literal, as it is joined with the next one at compile time.
  const std::string content = HOUSE_ROOT "/tests/engine/room/content";
  registerLayer();
  registerRoom();
  Layers::load(FileStore::read(content + "/layers.txt"));
  AssetStore::setBuiltInFolder(content);
  // A false result becomes an IoError with the folder in its text, so a wrong path shows at once.
  if (!SceneSet::open("room")) throw IoError("There is no room in " + content);
}

}  // namespace room
