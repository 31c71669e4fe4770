#include <gtest/gtest.h>

#include "records/EnumerationTypes.h"
#include "records/RecordClass.h"
#include "schema/enums/CS_CMD.h"
#include "schema/enums/ConstString.h"
#include "schema/enums/GVGStage.h"
#include "schema/tables/activities.h"
#include "schema/tables/damage.h"
#include "schema/wire/envelope.h"
#include "schema/wire/shared_cards.h"
#include "schema/wire/shared_items.h"

using namespace brelm;

namespace {

TEST(KeyRecord, ComparesAndHashesItsMembers) {
  const ResBeHitDirID key(3, 1002), twin(3, 1002), collides(4, 2);
  EXPECT_TRUE(key.Equals(&twin));
  EXPECT_EQ(key.GetHashCode(), 4002);
  EXPECT_EQ(collides.GetHashCode(), 4002);
  EXPECT_FALSE(key.Equals(&collides));
  EXPECT_FALSE(key.Equals(nullptr));
  EXPECT_FALSE(key.Equals(make<BuffItem>(3, 1002).get()));
}

TEST(RecordField, ReachesMembersByTheNameOfTheSchema) {
  const RecordClass* type = RecordClass::find("brelm.Mount");
  ASSERT_EQ(type, &Mount::kType);
  const Ptr<Record> mount = type->create();
  type->field("new")->put(*mount, true);
  type->field("score")->put(*mount, 7);
  type->field("child")->put(*mount, make<Mount>());
  type->field("all_genes")->put(*mount, make<MountGene>());
  EXPECT_TRUE(as<Mount>(mount)->new_);
  EXPECT_EQ(type->field("score")->get(*mount).integer(), 7);
  EXPECT_EQ(as<ValueList>(type->field("all_genes")->get(*mount).object())->items.count(), 1);
  EXPECT_EQ(type->field("name")->get(*mount).text(), "") << "an optional text is never none";
  EXPECT_THROW(type->field("child")->put(*mount, make<MountGene>()), InvalidCast);
  EXPECT_THROW(type->field("score")->put(*mount, int64_t{1} << 40), InvalidCast);
  EXPECT_EQ(type->field("nothing"), nullptr);
}

TEST(Enumeration, KnowsItsNames) {
  EXPECT_EQ(nameOf(CS_CMD::CS_PROXY_SELECT_SERVER), "CS_PROXY_SELECT_SERVER");
  EXPECT_EQ(nameOf(CS_CMD(-5)), "-5");
  EXPECT_EQ(enumerationOf(GVGStage()).members()[0].name, "IDLE") << "in order of declaration";
  EXPECT_EQ(enumerationOf(GVGStage()).find("PLAYOFFS")->value, 4);
  registerEnumerations();
  EXPECT_EQ(TypeRegistry::find("OS_TYPE")->constants().at("ENGINE").integer(), -1);
}

}  // namespace
