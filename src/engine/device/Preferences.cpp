#include "engine/device/Preferences.h"

#include "engine/base/Log.h"
#include "engine/base/ProcessState.h"
#include "engine/base/SharedLogic.h"
#include "engine/base/Text.h"
#include "engine/data/Json.h"
#include "engine/device/FileStore.h"

namespace engine {
namespace {

struct Stored {
  std::string path;
  Json values = Json::object();

  void load() {
    values = Json::object();
    if (!FileStore::isFile(path)) return;
    const bool isGood = guard([&] {
      Json read = Json::parse(FileStore::read(path), path);
      read.members();
      values = std::move(read);
    });
    // The next write would end what could still be saved by hand.
    if (!isGood) guard([&] { FileStore::move(path, path + ".broken"); });
  }
  void save() const {
    guard([&] { FileStore::write(path, values.write(1)); });
  }
};

Stored& stored() {
  auto& state = processState<Stored>();
  const std::string path = FileStore::folder(FileStore::Folder::Persistent) + "/preferences.json";
  if (state.path != path) {
    state.path = path;
    state.load();
  }
  return state;
}

const Json* find(const std::string& key, Json::Kind kind) {
  SharedLogic::check("what is set on this device");
  const Json* value = stored().values.find(key);
  return value && value->kind() == kind ? value : nullptr;
}

void put(const std::string& key, Json value) {
  stored().values.set(key, std::move(value));
  stored().save();
}

}  // namespace

int Preferences::integer(const std::string& key, int other) {
  const Json* value = find(key, Json::Kind::Integer);
  return value ? static_cast<int>(value->integer()) : other;
}

float Preferences::number(const std::string& key, float other) {
  const Json* value = find(key, Json::Kind::Number);
  return value ? static_cast<float>(value->number()) : other;
}

std::string Preferences::text(const std::string& key, const std::string& other) {
  const Json* value = find(key, Json::Kind::Text);
  return value ? value->text() : other;
}

void Preferences::set(const std::string& key, int value) { put(key, value); }
void Preferences::set(const std::string& key, float value) { put(key, static_cast<double>(value)); }
void Preferences::set(const std::string& key, const std::string& value) { put(key, value); }

bool Preferences::has(const std::string& key) { return stored().values.has(key); }

void Preferences::remove(const std::string& key) {
  if (stored().values.members().remove(key)) stored().save();
}

}  // namespace engine
