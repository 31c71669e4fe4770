#pragma once

#include <deque>
#include <exception>

#include "Ground.h"

namespace brelm {

/// What a state machine is fed, and what its transitions are keyed by. A plain one matches only itself.
class TransferStateInput : public Object {
 public:
  virtual bool Equals(const TransferStateInput& other) const { return this == &other; }
};

/// Matches every input that carries such a message.
template <class PT>
class TransferStateInputMsg : public TransferStateInput {
 public:
  explicit TransferStateInputMsg(Ptr<PT> msg = nullptr) : m_sMsg(std::move(msg)) {}
  bool Equals(const TransferStateInput& other) const override { return typeid(other) == typeid(*this); }

  const Ptr<PT> m_sMsg;
};

/// Matches every input that carries such a message for the same command.
template <class CT, class PT>
class TransferStateInputCmdMsg : public TransferStateInputMsg<PT> {
 public:
  explicit TransferStateInputCmdMsg(CT cmd, Ptr<PT> msg = nullptr)
      : TransferStateInputMsg<PT>(std::move(msg)), m_eCmd(cmd) {}
  bool Equals(const TransferStateInput& other) const override {
    const auto* same = dynamic_cast<const TransferStateInputCmdMsg*>(&other);
    return same && same->m_eCmd == m_eCmd;
  }

  const CT m_eCmd;
};

class EasyNetPack;
using TransferStateInputData = TransferStateInputMsg<EasyNetPack>;

/// A state machine made of a table. Of the transitions of its state, and then of those for all states, the first fires
/// whose input matches and whose guard agrees. A guard may do work and still refuse; what it feeds to the machine
/// meanwhile is handled afterwards, in its order.
template <class T>
class TransferState {
 public:
  using Input = Ptr<TransferStateInput>;
  using Guard = Delegate<bool(T current, const TransferStateInput& input, T destination)>;

  explicit TransferState(T initial) : m_curState(initial) {}

  /// Without an input all match; without a guard it always fires.
  void AddTransfer(T curState, Input input, T dstState, Guard guard = nullptr) {
    m_map[curState].push_back({std::move(input), dstState, std::move(guard)});
  }
  void AddTransferAll(Input input, T dstState, Guard guard = nullptr) {
    m_allList.push_back({std::move(input), dstState, std::move(guard)});
  }

  /// An error of a guard is passed on, after the inputs that were held back have had their turn.
  void InputData(Input input) {
    m_delayInputs.push_back(std::move(input));
    if (std::exchange(m_inTransfer, true)) return;
    std::exception_ptr failure;
    while (!m_delayInputs.empty()) {
      const Input next = std::move(m_delayInputs.front());
      m_delayInputs.pop_front();
      try {
        const Entries* own = m_map.get(m_curState);
        if (!own || !Fire(*own, *next)) Fire(m_allList, *next);
      } catch (...) {
        if (!failure) failure = std::current_exception();
      }
    }
    m_inTransfer = false;
    if (failure) std::rethrow_exception(failure);
  }
  void clearDelayInput() { m_delayInputs.clear(); }

  T State() const { return m_curState; }
  bool operator==(const TransferState& other) const { return m_curState == other.m_curState; }
  bool operator==(T state) const { return m_curState == state; }

  /// Hears of every transition.
  Delegate<void(T previous, T current)> m_transfer;

 private:
  struct TransferStateEntry {
    Input input;
    T dstState;
    Guard transfer;
  };
  using Entries = std::vector<TransferStateEntry>;

  bool Fire(const Entries& entries, const TransferStateInput& input) {
    for (const TransferStateEntry& entry : entries) {
      if (entry.input && !entry.input->Equals(input)) continue;
      if (entry.transfer && !entry.transfer(m_curState, input, entry.dstState)) continue;
      const T previous = std::exchange(m_curState, entry.dstState);
      if (m_transfer) m_transfer(previous, m_curState);
      return true;
    }
    return false;
  }

  OrderedMap<T, Entries> m_map;
  Entries m_allList;
  T m_curState;
  std::deque<Input> m_delayInputs;
  bool m_inTransfer = false;
};

}  // namespace brelm
