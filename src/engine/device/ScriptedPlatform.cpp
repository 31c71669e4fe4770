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

/// What the platform and its objects share. An answer may be such an object, so the script ends with the platform.
class ScriptedPlatform::Script : public Object {
 public:
  Value ask(const std::string& member, std::span<const Value> arguments) const {
    const Answer* found = answers.get(member);
    if (!found) throw KeyMissing(concat("there is no native member ", member));
    return (*found)(arguments);
  }
  void note(const std::string& what, std::span<const Value> arguments) {
    std::vector<std::string> texts;
    for (const Value& argument : arguments) texts.push_back(textOf(argument));
    calls.add(concat(what, "(", joinText(texts, ", "), ")"));
  }

  OrderedMap<std::string, Answer> answers;
  List<std::string> calls;
};

class ScriptedPlatform::Scripted : public NativeObject {
 public:
  Scripted(Ptr<Script> script, std::string className) : script_(std::move(script)), className_(std::move(className)) {}

  Value field(const std::string& name) override { return script_->ask(concat(className_, ".", name), {}); }

 protected:
  Value invoke(const std::string& method, std::span<const Value> arguments) override {
    const std::string member = concat(className_, ".", method);
    script_->note(member, arguments);
    return script_->ask(member, arguments);
  }

 private:
  Ptr<Script> script_;
  std::string className_;
};

ScriptedPlatform::ScriptedPlatform() : script_(make<Script>()) {}
ScriptedPlatform::~ScriptedPlatform() { script_->answers.clear(); }

void ScriptedPlatform::answer(const std::string& member, const Value& value) {
  answerBy(member, [value](std::span<const Value>) { return value; });
}
void ScriptedPlatform::answerBy(const std::string& member, const Answer& answer) { script_->answers[member] = answer; }

Ptr<NativeObject> ScriptedPlatform::objectOf(const std::string& className) {
  return make<Scripted>(script_, className);
}

const List<std::string>& ScriptedPlatform::calls() const { return script_->calls; }
void ScriptedPlatform::forgetCalls() { script_->calls.clear(); }

Ptr<NativeObject> ScriptedPlatform::findClass(const std::string& name) {
  for (const auto& [member, answer] : script_->answers) {
    if (member.rfind('.') == name.size() && member.starts_with(name)) return objectOf(name);
  }
  return nullptr;
}

Ptr<NativeObject> ScriptedPlatform::create(const std::string& className, std::span<const Value> arguments) {
  script_->note("new " + className, arguments);
  return findClass(className);
}

}  // namespace engine
