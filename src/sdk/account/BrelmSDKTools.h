#pragma once
#include <optional>

#include "Ground.h"
#include "engine/data/Json.h"
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

namespace brelm {

enum class GameDataConfig {
  eGameID,
  eType,
  ePackageName,
  eLoginChannel,
  ePayChannel,
  eVersionCode,
  eVersionName,
  Config_Max
};

/// What can be asked of the account service.
enum class HttpType {
  m_nLogin = 1,
  m_nCreateOrder,
  m_nPayInfo,
  m_nBind,
  m_unBind,
  m_productid,
  m_productlist,
  m_getDir,
  m_getFriendList,
  m_getFriendDataList
};

/// One channel, as the package describes it.
struct GameData {
  std::string GameID, type, PackageName, LoginChannelID, PayChannelID, VersionName, VersionCode;
};

/// One parameter of a request.
struct TokenStruct {
  std::string m_strName, m_strValue;
  /// The value is escaped in a query.
  bool m_needCode = true;
};

/// What the client of the account service stands on: the channel configuration, the addresses, the one list of
/// parameters that every request is made of, and what is remembered of the player. It lives on the kept object
/// "BrelmSDKRoot". No line that it logs holds a query. Main thread only.
class BrelmSDKTools : public Component {
 public:
  static constexpr char m_strCallBack[] = "BrelmSDKRoot";
  /// What the engine's web requests answer in place of a body.
  static constexpr char kNoAnswer[] = "-1";
  using ReadWWW = Delegate<void(const std::string& result)>;

  /// Makes the object when there is none.
  static const Ptr<BrelmSDKTools>& Instance();
  static Ptr<SceneObject> GetGameobjectRoot();

  // ---- The channel configuration
  /// None when the file is missing or damaged.
  const List<GameData>& GetBrSDKGameDataList();
  static std::optional<std::string> ReadFile(const std::string& path);
  /// The first for "auto" and the empty key; an empty record for a key that none has.
  GameData GetBrSDKGameDataInfoByType(const std::string& key);
  /// Makes that record the active one.
  void UpdateGameDataConfigByType(const std::string& key);
  std::string GetGameDataConfigByType(GameDataConfig kind) const;
  /// Stands in for the login channel of every record that becomes active from now on.
  void UpdateLoginChannel(const std::string& channel) { m_tempLoginChannel = channel; }
  List<std::string> GetBrSDKChannelLabel();
  /// The type that tells the edition.
  std::string GetBrSDKChannelLabelKey();

  // ---- The parameters. Those without a value are left out of every text.
  void CleanTokenStructData() { m_listTokenData.clear(); }
  void UpdateGameDataInfoToken(const std::string& name, const MaybeText& value, bool needCode = true);
  const List<TokenStruct>& GetCurTokenDataList() const { return m_listTokenData; }
  std::string GetCurTokenDataByKey(const std::string& name) const;
  /// The query. It begins with "&" when the first parameter is left out.
  std::string GetTokenInfo() const;
  std::string GetHttpSplice(const std::string& address) const { return address + GetTokenInfo(); }
  std::string GetTokenInfoValue() const;
  /// Unescaped, each after an "&". Sorting goes by the first letter alone, and stays.
  std::string GetTokenString(bool sort);

  // ---- Addresses
  /// With its "?"; empty for a number that is no kind.
  static std::string GetPath(HttpType kind);
  /// The member's name, or the number.
  static std::string GetName(HttpType kind);
  std::string GetCurHttpInfoByType(HttpType kind, const std::string& loginType) const;
  static std::string GetLoginUrl(const std::string& loginType);
  /// Takes the services' addresses, "key:scheme://host:port;…". Of two with one key the later counts.
  static void UpdateHttps(const std::string& table);

  // ---- Requests. They end with the object.
  /// The callback gets the body or a failure code of CHttp, on the main thread.
  void StartWWWW(const std::string& url, const ReadWWW& callBack);
  static Routine HttpCoroutine(std::string url, ReadWWW callBack);
  /// The same through the engine's web requests; with a form it is a POST.
  static Routine WWWCoroutine(std::string url, ReadWWW callBack, MaybeText form);

  // ---- The player, from run to run
  static void SetPlayerLoginType(const std::string& loginType);
  static std::string GetPlayerLoginType();
  static void ResetPlayerLoginType();
  /// "auto" is the way of the last time.
  static std::string GetPlayerFinishChooseLogin(const std::string& loginType);
  static void SetGuestLoginIDByGuid(const std::string& guestId);

  /// In lower case; the empty text stays empty.
  static std::string GetMD5Hash(const std::string& text);
  /// Throws InvalidCast for anything but an object.
  static bool isJsonDataContainskey(const Json& data, const std::string& key);

  void onFrame() override;

 private:
  struct State {
    Ptr<BrelmSDKTools> _Instance;
  };
  static State& Shared() { return processState<State>(); }

  List<GameData> m_listBrSDKGameDate;
  std::optional<GameData> m_active;
  std::string m_strGameDataConfig, m_tempLoginChannel;
  List<TokenStruct> m_listTokenData;
};

}  // namespace brelm
