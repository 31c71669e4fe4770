#include "engine/device/ScriptedPlatform.h"

#include "engine/base/Text.h"

namespace engine {
namespace {

std::string textOf(const Value& value) {
  switch (value.kind()) {
    case Value::Kind::None:
      return "none";
    case Value::Kind::Bool:
      return concat(value.boolean());
    case Value::Kind::Integer:
      return numberText(value.integer());
    case Value::Kind::Number:
      return numberText(value.number());
    case Value::Kind::Text:
      return value.text();
    default:
      return "object";
  }
}

}  // namespace

class ScriptedPlatform::Scripted : public NativeObject {
 public:
  Scripted(Ptr<ScriptedPlatform> platform, std::string className)
      : platform_(std::move(platform)), className_(std::move(className)) {}

  Value field(const std::string& name) override { return platform_->ask(concat(className_, ".", name), {}); }

 protected:
  Value invoke(const std::string& method, std::span<const Value> arguments) override {
    const std::string member = concat(className_, ".", method);
    platform_->note(member, arguments);
    return platform_->ask(member, arguments);
  }

 private:
  Ptr<ScriptedPlatform> platform_;
  std::string className_;
};

void ScriptedPlatform::answer(const std::string& member, const Value& value) {
  answerBy(member, [value](std::span<const Value>) { return value; });
}
void ScriptedPlatform::answerBy(const std::string& member, const Answer& answer) { answers_[member] = answer; }

Ptr<NativeObject> ScriptedPlatform::objectOf(const std::string& className) {
  return make<Scripted>(Ptr<ScriptedPlatform>(this), className);
}

Ptr<NativeObject> ScriptedPlatform::findClass(const std::string& name) {
  for (const auto& [member, answer] : answers_) {
    if (member.rfind('.') == name.size() && member.starts_with(name)) return objectOf(name);
  }
  return nullptr;
}

Ptr<NativeObject> ScriptedPlatform::create(const std::string& className, std::span<const Value> arguments) {
  note("new " + className, arguments);
  return findClass(className);
}

Value ScriptedPlatform::ask(const std::string& member, std::span<const Value> arguments) const {
  const Answer* found = answers_.get(member);
  if (!found) throw KeyMissing(concat("there is no native member ", member));
  return (*found)(arguments);
}

void ScriptedPlatform::note(std::string what, std::span<const Value> arguments) {
  std::vector<std::string> texts;
  for (const Value& argument : arguments) texts.push_back(textOf(argument));
  calls_.add(concat(what, "(", joinText(texts, ", "), ")"));
}

}  // namespace engine
