/*
 * Compares the speed and memory of two codecs on identical input. A message is filled at random
 * through libprotobuf's reflection and serialized, and both sides then decode those bytes, or
 * encode what they decoded from them. They take turns within each round, so changes in the
 * machine's load meet both. The reported time is that of this system's codec alone, and the
 * counters hold the quotients, where less than 1 is in its favour.
 */
#include "records/Codec.h"

#include <benchmark/benchmark.h>
#include <malloc.h>
#include <stock.pb.h>

#include <chrono>
#include <random>

#include "schema/tables/monsters.h"
#include "schema/wire/account.h"
#include "schema/wire/battle.h"

/// The codec against the classes that libprotobuf makes of the same schema. Both work on the same bytes in turn; `time`
/// and `memory` are what this system needs by what libprotobuf needs.
namespace {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using Clock = std::chrono::steady_clock;

// Fills the required fields always and the others half the time. From depth 4 on, records that are
// not required are left out, which ends the recursion for types that contain themselves. A
// repeated field that is filled gets three elements.
void fill(Message& message, std::mt19937& random, int depth = 0) {
  const auto& reflection = *message.GetReflection();
  for (int i = 0; i < message.GetDescriptor()->field_count(); ++i) {
    const FieldDescriptor& field = *message.GetDescriptor()->field(i);
    const bool isRecord = field.cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE;
    if (!field.is_required() && (random() % 2 || (isRecord && depth > 3))) continue;
    for (int count = field.is_repeated() ? 3 : 1; count > 0; --count) {
      // Half the numbers lie within 100 and half within 1,000,000, so that varints of one byte and
      // of up to three bytes both occur.
      const int number = 1 + static_cast<int>(random() % (random() % 2 ? 100 : 1000000));
      const bool isList = field.is_repeated();
      switch (field.cpp_type()) {
// VALUE stands in both branches but only one runs, so a random string is drawn once for each
// element.
#define SET(TYPE, NAME, VALUE)                                                                              \
  case FieldDescriptor::CPPTYPE_##TYPE:                                                                     \
    isList ? reflection.Add##NAME(&message, &field, VALUE) : reflection.Set##NAME(&message, &field, VALUE); \
    break;
        SET(INT32, Int32, number)
        SET(INT64, Int64, number)
        SET(UINT32, UInt32, static_cast<uint32_t>(number))
        SET(BOOL, Bool, true)
        SET(FLOAT, Float, static_cast<float>(number))
        SET(DOUBLE, Double, number)
        SET(STRING, String, std::string(4 + random() % 24, 'x'))
#undef SET
        default:
          // Takes the records. Reflection accepts only message fields here, so a schema with enums
          // or uint64 needs its own SET lines first.
          fill(isList ? *reflection.AddMessage(&message, &field) : *reflection.MutableMessage(&message, &field), random,
               depth + 1);
      }
    }
  }
}

// The seed is fixed, so a type yields the same bytes each time. Only the monster list uses `rows`;
// for it each row is filled directly, so the list cannot be skipped by chance.
template <class Stock>
std::string sample(int rows) {
  std::mt19937 random(1);
  Stock message;
  if constexpr (std::is_same_v<Stock, stock::bResMonsterList>) {
    while (--rows >= 0) fill(*message.add_f1(), random);
  } else {
    fill(message, random);
  }
  return message.SerializeAsString();
}

template <class F>
std::chrono::duration<double> timeOf(F work) {
  const auto start = Clock::now();
  work();
  return Clock::now() - start;
}

// Takes the growth of the bytes in use on the heap while the result is still alive. `make` must
// return something that owns its memory, or nothing would be left to count.
template <class F>
double memoryOf(F make) {
  const size_t before = mallinfo2().uordblks;
  const auto kept = make();
  return static_cast<double>(mallinfo2().uordblks - before);
}

template <class Record, class Stock>
void decodeRecord(benchmark::State& state) {
  const std::string bytes = sample<Stock>(3000);
  const auto own = [&] { return brelm::decode<Record>(bytes); };
  const auto stock = [&] {
    // On the heap, so that the message object itself counts in memoryOf too.
    auto message = std::make_unique<Stock>();
    message->ParseFromString(bytes);
    return message;
  };
  std::chrono::duration<double> ownTime{}, stockTime{};
  for (auto _ : state) {
    // The result dies within the timed work, so freeing it is part of the time on both sides.
    stockTime += timeOf([&] { benchmark::DoNotOptimize(stock()); });
    const auto time = timeOf([&] { benchmark::DoNotOptimize(own()); });
    ownTime += time;
    state.SetIterationTime(time.count());
  }
  state.counters["time"] = ownTime / stockTime;
  // Measured after the loop, once for each side, apart from the times.
  state.counters["memory"] = memoryOf(own) / memoryOf(stock);
  state.counters["bytes"] = static_cast<double>(bytes.size());
}

template <class Record, class Stock>
void encodeRecord(benchmark::State& state) {
  const std::string bytes = sample<Stock>(3000);
  // Both sides decode before the loop, so only encoding is timed.
  const auto own = brelm::decode<Record>(bytes);
  Stock stock;
  stock.ParseFromString(bytes);
  std::chrono::duration<double> ownTime{}, stockTime{};
  for (auto _ : state) {
    stockTime += timeOf([&] { benchmark::DoNotOptimize(stock.SerializeAsString()); });
    const auto time = timeOf([&] { benchmark::DoNotOptimize(brelm::encode(*own)); });
    ownTime += time;
    state.SetIterationTime(time.count());
  }
  state.counters["time"] = ownTime / stockTime;
}

// Each pair must name the same record in both systems; the templates accept any two types. With
// manual time, the library also chooses the number of iterations by this codec's time.
BENCHMARK(decodeRecord<brelm::ResMonsterList, stock::bResMonsterList>)->Name("decodeLargeTable")->UseManualTime();
BENCHMARK(decodeRecord<brelm::FrameDataSyncItem, stock::bFrameDataSyncItem>)
    ->Name("decodeBattleFrame")
    ->UseManualTime();
BENCHMARK(decodeRecord<brelm::SCLogicAccInfo, stock::bSCLogicAccInfo>)->Name("decodeAccountReply")->UseManualTime();
BENCHMARK(encodeRecord<brelm::ResMonsterList, stock::bResMonsterList>)->Name("encodeLargeTable")->UseManualTime();
BENCHMARK(encodeRecord<brelm::FrameDataSyncItem, stock::bFrameDataSyncItem>)
    ->Name("encodeBattleFrame")
    ->UseManualTime();
BENCHMARK(encodeRecord<brelm::SCLogicAccInfo, stock::bSCLogicAccInfo>)->Name("encodeAccountReply")->UseManualTime();

}  // namespace
