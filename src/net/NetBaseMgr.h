#pragma once

#include <mutex>
#include <unordered_map>

#include "core/events/CDealerMap.h"
#include "net/CNetDealerCB.h"
#include "net/Command.h"

namespace brelm {

/// What the managers of both links have in common: handlers by command, and the count of who wants a command decoded.
/// Main thread only, but for `CheckUnPackOptions`.
class NetBaseMgr : public Object {
 public:
  void Init() { BaseInit(); }
  void OnApplicationQuit() { HandleApplicationQuit(); }

  void RegisterCSCMD(Command ccmd) { Count(m_registerCSCMDDic, ccmd, +1); }
  void UnregisterCSCMD(Command ccmd) { Count(m_registerCSCMDDic, ccmd, -1); }
  void RegisterMsgHandler(Command cmd, const NetMsgCallBack& dCallBack, bool toLuaPB, bool toCSPB);
  void RemoveMsgHandle(Command cmd, const NetMsgCallBack& dCallBack);

  virtual void BaseInit() {}
  virtual void ConnectServer() {}
  /// `isHandle` is for the log: a failure is being handled, rather than the link rebuilt.
  virtual void DisconnectServer(bool /*isHandle*/) {}
  virtual void Update() { UpdateStateMachine(); }
  virtual void UpdateStateMachine() {}
  virtual void HandleApplicationQuit() {}
  /// Calls the handlers of the command in the order of their registration, whatever those before have thrown.
  virtual void LogicRecvPack(const Ptr<SCPackage>& msg);
  virtual void CheckUnPackOptions(int cmd, int seq, bool& toLuaPB, bool& toCSPB);
  virtual void RemoveHander(const Object* target) { m_mapDealer.RemoveHandleByTarget(target); }
  virtual bool CheckConnected() const { return true; }
  /// The owner is done with the manager. Handlers hold their objects, and those may hold the manager.
  virtual void Release();

 protected:
  using Registrations = std::unordered_map<int, int>;
  /// A command is listed for as long as its count is positive.
  void Count(Registrations& registrations, int cmd, int change);

  /// Held for every change of what `CheckUnPackOptions` reads, and never during a call to the outside.
  std::mutex m_tableLock;
  Registrations m_registerCSCMDDic;
  NetMsgCallBack m_handleLuaSuccessCallBack;

 private:
  CDealerMap<int, CNetDealerCB> m_mapDealer;
};

}  // namespace brelm
