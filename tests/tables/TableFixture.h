/*
 * Gives each table test a package folder of its own to fill with encrypted files in the form the
 * loader reads. The key is set before anything is written, and the script handle, which outlives a
 * test, is cleared.
 */
#pragma once
#include <gtest/gtest.h>

#include "core/files/GlobalCrypto.h"
#include "engine/device/FileStore.h"
#include "engine/testing/TestStage.h"
#include "records/Codec.h"
#include "tables/TableLoader.h"

/// A package whose tables each test writes for itself.
class TableFixture : public testing::Test {
 protected:
  TableFixture() {
    brelm::GlobalCrypto::InitCry("00112233445566778899aabbccddeeff");
    brelm::TableLoader::ForLua().m_luaClearHandle = nullptr;
  }

  void writeFile(const std::string& name, const std::string& plain) {
    engine::FileStore::write(package + "/" + name, brelm::GlobalCrypto::Encrypte(plain));
  }
  template <class Table>
  void writeTable(const std::string& part, std::initializer_list<engine::Ptr<brelm::RowOf<Table>>> rows) {
    const auto table = engine::make<Table>();
    for (const auto& row : rows) table->list.add(row);
    writeFile("Table/" + part + ".bytes", brelm::encode(*table));
  }
  /// {"ResXList": [[1, 9], [10, 19]]} as the file has it.
  void writeRules(const std::string& json) {
    // Rules are compressed first and then encrypted by writeFile; tables are encrypted alone. The
    // loader has to be told to read the rules again.
    writeFile("Json/ConfigRule.bytes", brelm::GlobalCrypto::Compress(json));
    brelm::TableLoader::Instance()->InitConfigRule(true);
  }
  void removeFile(const std::string& name) { engine::FileStore::remove(package + "/" + name); }

  // Declared before package, so the stage stands when the folder is asked for.
  engine::TestStage stage;
  const std::string package = engine::FileStore::folder(engine::FileStore::Folder::Package);
};
