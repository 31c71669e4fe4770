#include "sdk/ClientLoginData.h"

#include "core/files/FilePathTool.h"
#include "core/files/GlobalCrypto.h"
#include "core/files/HeadUtil.h"
#include "engine/device/FileStore.h"
#include "records/Codec.h"
#include "schema/wire/account.h"

namespace brelm {
namespace {

constexpr int kMostLoginRecords = 10;
std::string loginFile() { return FilePathTool::CachePath() + "/EncryloginEx.bytes"; }

}  // namespace

ClientLoginData::ClientLoginData() : m_stClientData(make<CDLoginData>()) {}

const Ptr<CDLoginData>& ClientLoginData::LoadLoginData() { return m_stClientData = GetLocalLoginData(); }

void ClientLoginData::SaveLoginData() {
  const auto saved = make<CDLoginDataList>();
  saved->accList.add(CloneClientData(*m_stClientData));
  for (const Ptr<CDLoginData>& older : Shared().m_stLoginRecordList) {
    if (older->m_sdkUid != m_stClientData->m_sdkUid && saved->accList.count() < kMostLoginRecords)
      saved->accList.add(CloneClientData(*older));
  }
  Shared().m_stLoginRecordList = saved->accList;
  guard([&] {
    FileStore::write(loginFile(), concat(HeadUtil::head(), GlobalCrypto::Encrypte(encode(*saved)), HeadUtil::head()));
  });
}

Ptr<CDLoginData> ClientLoginData::GetLocalLoginData() {
  try {
    if (!FileStore::isFile(loginFile())) FileStore::write(loginFile(), "");
    const std::string bytes = FileStore::read(loginFile());
    if (int offset = 0, length = 0; HeadUtil::IsContains(bytes, offset, length)) {
      const auto& records = Shared().m_stLoginRecordList =
          decode<CDLoginDataList>(GlobalCrypto::Decrypte(bytes.substr(offset, length)))->accList;
      if (!records.empty()) return CloneClientData(*records[0]);
    }
  } catch (const std::exception& error) {
    Log::error(concat("tttt", error.what()));
  }
  const auto nobody = make<CDLoginData>();
  nobody->zid = -1;
  return nobody;
}

Ptr<CDLoginData> ClientLoginData::CloneClientData(const CDLoginData& source) {
  const auto copy = make<CDLoginData>(source);
  copy->password = "";
  return copy;
}

}  // namespace brelm
