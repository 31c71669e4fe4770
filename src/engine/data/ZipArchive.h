#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/Containers.h"
#include "engine/base/Delegate.h"

namespace engine {

/// A zip archive that is read. One thread at a time.
class ZipArchive {
 public:
  struct Entry {
    std::string name;
    /// As the archive claims; only reading tells the truth.
    int64_t size = 0;
    bool isFolder = false;
  };

  /// Throws IoError when the file cannot be opened, FormatError when it is no zip archive.
  static ZipArchive open(const std::string& path);
  static ZipArchive fromBytes(std::string bytes);

  ZipArchive(ZipArchive&&) noexcept;
  ZipArchive& operator=(ZipArchive&&) noexcept;
  ~ZipArchive();

  /// In the order of the archive.
  const List<Entry>& entries() const;
  bool has(const std::string& name) const;

  /// The whole entry. Throws KeyMissing when there is none of that name, FormatError when it is damaged or larger than
  /// the limit.
  std::string read(const std::string& name, size_t limit = size_t{256} << 20) const;
  /// Hands the entry over in pieces of at most `pieceSize` bytes until the receiver answers false.
  void read(int index, size_t pieceSize, const Delegate<bool(std::string_view)>& receive) const;

 private:
  struct State;
  explicit ZipArchive(std::unique_ptr<State> state);
  std::unique_ptr<State> state_;
};

/// A zip archive that is written. Entries keep the order in which they were added and carry no time, so that the same
/// content gives the same bytes; errors are IoErrors.
class ZipWriter {
 public:
  /// The level goes from 0 (stored) to 9 (smallest); -1 is a good middle.
  void add(std::string name, std::string bytes, int level = -1);
  /// The file is read when the archive is saved.
  void addFile(std::string name, std::string path, int level = -1);
  void addFolder(std::string name);

  /// Replaces the file in one step; a failure leaves the old one.
  void save(const std::string& path) const;
  std::string bytes() const;

 private:
  struct Entry {
    enum class Kind { Bytes, File, Folder };
    Kind kind;
    std::string name, content;
    int level;
  };
  void fill(void* archive) const;
  List<Entry> entries_;
};

}  // namespace engine
