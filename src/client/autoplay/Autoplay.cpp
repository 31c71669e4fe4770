#include "client/autoplay/Autoplay.h"

#include <chrono>
#include <functional>

#include "actors/SceneActor.h"
#include "client/Options.h"
#include "client/autoplay/Arena.h"
#include "client/autoplay/Census.h"
#include "client/autoplay/Looks.h"
#include "client/autoplay/Portrait.h"
#include "client/autoplay/SampleUpdate.h"
#include "engine/base/Random.h"
#include "engine/device/FileStore.h"
#include "engine/device/Input.h"
#include "engine/picture/FramePicture.h"
#include "engine/render/Camera.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Engine.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/script/ScriptEnvironment.h"
#include "engine/ui/touch/UiCamera.h"
#include "lua/CLuaSys.h"
#include "map/collision/MapCollision.h"
#include "standin/StandIn.h"
#include "ui/events/UIBrEventTigger.h"

namespace brelm {
namespace {

Key keyNamed(const std::string& name) {
  constexpr std::pair<const char*, Key> kNamed[] = {
      {"Left", Key::Left},   {"Right", Key::Right},        {"Up", Key::Up},         {"Down", Key::Down},
      {"Tab", Key::Tab},     {"Space", Key::Space},        {"Return", Key::Return}, {"Escape", Key::Escape},
      {"Shift", Key::Shift}, {"Backspace", Key::Backspace}};
  // Counts on from the first of a run, so the letters and the digits must each lie in sequence in
  // Key: C gives Key::A + 2, 7 gives Key::Digit0 + 7. Lower-case letters fall through to the
  // throw.
  const auto after = [&](Key first, char base) { return static_cast<Key>(static_cast<int>(first) + name[0] - base); };
  if (name.size() == 1 && name[0] >= 'A' && name[0] <= 'Z') return after(Key::A, 'A');
  if (name.size() == 1 && name[0] >= '0' && name[0] <= '9') return after(Key::Digit0, '0');
  for (const auto& [known, key] : kNamed) {
    if (name == known) return key;
  }
  throw InvalidArgument("there is no key " + name);
}

double secondsOfTheMachine() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

/// The middle of an active widget on the screen, provided that a finger there would reach it and nothing else.
std::optional<Vector2> placeOf(const Ptr<SceneObject>& widget) {
  for (const Ptr<Camera>& camera : Camera::all()) {
    const Vector2 place = camera->worldToScreen(widget->transform()->position()).xy();
    // The widget itself has to be what the finger hits, through the very camera that projected it.
    // Anything else that takes the touch at its middle, even a child of its own, leaves it without
    // a place.
    if (const UiCamera::Hit hit = UiCamera::hit(place); hit.object == widget && hit.camera == camera) return place;
  }
  return std::nullopt;
}

Value placeOfWidget(const std::string& path) {
  // An empty Value stands for both: nothing found under the path, and something found that cannot
  // be touched at its middle.
  const Ptr<SceneObject> widget = SceneObject::find(path);
  const std::optional<Vector2> place = widget ? placeOf(widget) : std::nullopt;
  return place ? toValue(*place) : Value();
}

List<Vector2> placesOfAllWidgets() {
  List<Vector2> places;
  for (const auto& trigger : SceneObject::findComponents<UIBrEventTigger>()) {
    if (const auto place = placeOf(trigger->object())) places.add(*place);
  }
  return places;
}

/// What a script has in place of hands and eyes.
void offerHost(ScriptTable& host, const std::string& picture, const Autoplay::Say& say) {
  using Text = const std::string&;
  host.set("say", say);
  host.set("press", Delegate<void(Text)>([](Text key) { Input::press(keyNamed(key)); }));
  host.set("release", Delegate<void(Text)>([](Text key) { Input::release(keyNamed(key)); }));
  host.set("touch", Delegate<void(int, TouchPhase, float, float)>(
                        [](int finger, TouchPhase phase, float x, float y) { Input::touch(finger, phase, {x, y}); }));
  host.set("isShown", Delegate<bool(Text)>([](Text path) { return SceneObject::find(path) != nullptr; }));
  host.set("type", Delegate<void(Text)>(&Input::type));
  host.set("placeOf", Delegate<Value(Text)>(&placeOfWidget));
  host.set("touchables", Delegate<List<Vector2>()>(&placesOfAllWidgets));
  host.set("looks", Delegate<List<std::string>()>(&describeLooks));
  // Focus and pause change together, with opposite signs: leave(true) calls focus(false), then
  // pause(true), and leave(false) reverses both.
  host.set("leave", Delegate<void(bool)>([](bool isAway) { Engine::focus(!isAway), Engine::pause(isAway); }));
  host.set("time", Delegate<double()>(&Clock::unscaledTime));
  host.set("machineTime", Delegate<double()>(&secondsOfTheMachine));
  // Runs in the game's own environment, not in the script's. It is looked up at each call and not
  // kept, since a restart may take it away; without one the answer is empty.
  host.set("game", Delegate<Value(Text)>([](Text chunk) {
             const auto& scripts = CLuaSys::InstanceIfExists();
             return scripts ? scripts->DoString(chunk) : Value();
           }));
  host.set("portrait", Delegate<void(const Ptr<SceneActor>&, const Ptr<ScriptTable>&)>([](auto& actor, auto& parts) {
             for (const auto& [name, value] : portraitOf(*actor)) parts->set(name, value);
           }));
  host.set("isWall", Delegate<bool(int, int)>(
                         [](int x, int z) { return MapCollision::Instance()->CheckMapBlock(x, z); }));
  host.set("strayActors", Delegate<std::string()>(&findStrayActors));
  host.set("reseed", Delegate<void(int)>([](int seed) { Random::seed(seed); }));
  // The name goes in before the extension: with out/run.png in the options, the name win saves
  // out/run-win.png. Without a picture in the options nothing is saved.
  host.set("picture", Delegate<void(Text)>([picture](Text name) {
             if (!picture.empty()) FramePicture::save(concat(picture.substr(0, picture.rfind('.')), "-", name, ".png"));
           }));
}

/// A script changes what it likes, and then lets the stand-in offer that as a version, or installs it.
void offerUpdates(ScriptTable& host, const std::string& package, standin::UpdateService& service) {
  using Text = const std::string&;
  // The functions share this one object, so installChanges and offerChanges work with what the
  // others have changed. It lives as long as one of the functions does.
  const auto update = std::make_shared<SampleUpdate>(package);
  host.set("changeScript", Delegate<void(Text, Text)>(std::bind_front(&SampleUpdate::ChangeScript, update)));
  host.set("changeRows", Delegate<void(Text, Text)>(std::bind_front(&SampleUpdate::ChangeRows, update)));
  host.set("changeAsset", Delegate<void(Text, Text, Text, Text)>(std::bind_front(&SampleUpdate::ChangeAsset, update)));
  host.set("addMap", Delegate<void(Text, Text, Text)>(std::bind_front(&SampleUpdate::AddMap, update)));
  host.set("replaceAsset", Delegate<void(Text, Text, Text)>(std::bind_front(&SampleUpdate::ReplaceAsset, update)));
  host.set("installChanges", Delegate<void()>(std::bind_front(&SampleUpdate::Install, update)));
  host.set("offerChanges",
           Delegate<void(Text)>([update, &service](Text version) { service.Offer(version, update->Files()); }));
}

}  // namespace

List<std::string> Autoplay::Names(const std::string& package) {
  List<std::string> names;
  for (const std::string& file : FileStore::list(package + "/Autoplay")) {
    if (file.ends_with(".lua")) names.add(file.substr(0, file.rfind('.')));
  }
  names.sort();
  return names;
}

// m_arena is declared first, so it is made before a script can run and destroyed after m_scripts,
// whose functions point into it.
Autoplay::Autoplay(const Options& options, const Say& say, const Delegate<int()>& errors, standin::StandIn& servers)
    : m_arena(std::make_unique<Arena>(options, servers)), m_scripts(make<ScriptEnvironment>()) {
  const std::string &package = options.package, &name = options.autoplay;
  if (const auto names = Names(package); !names.contains(name))
    throw InvalidArgument(concat("there is no script ", name, ", only ", joinText(names, ", ")));
  // Dots become folders: lib.Player is read from Autoplay/lib/Player.lua in the package. A module
  // whose file cannot be read yields an empty result.
  m_scripts->addLoader([package](const std::string& module) {
    auto text = FileStore::tryRead(concat(package, "/Autoplay/", replaceText(module, ".", "/"), ".lua"));
    return text ? MaybeText(std::move(*text)) : MaybeText();
  });
  const Ptr<ScriptTable> host = m_scripts->newTable();
  offerHost(*host, options.picture, say);
  offerUpdates(*host, package, servers.Updates());
  host->set("census", Delegate<void(const Ptr<ScriptTable>&)>([&servers](const Ptr<ScriptTable>& counts) {
              // It lives in this process, and what it remembers would be counted.
              servers.Game().ForgetThePast();
              for (const auto& [what, count] : takeCensus()) counts->set(what, count);
            }));
  host->set("errors", errors);
  host->set("seed", options.seed);
  host->set("rounds", options.rounds);
  host->set("cutLinks", Delegate<void()>([&servers] { servers.Game().CutLinks(); }));
  m_scripts->globals()->set("host", host);
  const Ptr<ScriptTable> arena = m_scripts->newTable();
  m_arena->Offer(*arena);
  m_scripts->globals()->set("arena", arena);
  // Only now, with host and arena among the globals, may the library load: it and the script can
  // use them from their first line. begin gets the script's name and returns what Step calls.
  const Ptr<ScriptTable> player = Convert<Ptr<ScriptTable>>::from(m_scripts->require("lib.Player"));
  m_step = player->findFunction("begin")->invoke<Ptr<Callable>>(name);
}

// Defined here because the unique_ptr needs the whole Arena to delete it, and the header only
// declares the class.
Autoplay::~Autoplay() = default;

bool Autoplay::Pace(int framesPerSecond) { return m_arena->Pace(framesPerSecond); }

bool Autoplay::Step() {
  m_scripts->tick();
  return m_step->invoke<bool>();
}

}  // namespace brelm
