#include "engine/data/ZipArchive.h"

#include <zip.h>

#include <fstream>

#include "engine/base/Error.h"
#include "engine/base/Text.h"

namespace engine {
namespace {

/// The first of January 1980, as the format writes it.
constexpr zip_uint16_t kFirstDay = 1 << 5 | 1;

/// An archive of nothing. The library would leave no file at all.
constexpr std::string_view kEmpty("PK\5\6\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0", 22);

struct Close {
  void operator()(zip_t* archive) const { zip_discard(archive); }
  void operator()(zip_file_t* file) const { zip_fclose(file); }
  void operator()(zip_source_t* source) const { zip_source_free(source); }
};
template <class T>
using Handle = std::unique_ptr<T, Close>;

std::string textOf(int code) {
  zip_error_t error;
  zip_error_init_with_code(&error, code);
  std::string text = zip_error_strerror(&error);
  zip_error_fini(&error);
  return text;
}

/// Memory that the library reads an archive from or writes one into.
Handle<zip_source_t> memory(std::string_view bytes) {
  zip_error_t error;
  zip_error_init(&error);
  Handle<zip_source_t> source(zip_source_buffer_create(bytes.data(), bytes.size(), 0, &error));
  if (!source) throw IoError(zip_error_strerror(&error));
  return source;
}

/// The source is kept alive beyond the archive, so that its content can be read afterwards.
Handle<zip_t> openMemory(zip_source_t* source, int flags) {
  zip_error_t error;
  zip_error_init(&error);
  zip_source_keep(source);
  Handle<zip_t> archive(zip_open_from_source(source, flags, &error));
  if (archive) return archive;
  zip_source_free(source);
  throw FormatError(concat("no zip archive: ", zip_error_strerror(&error)));
}

void finish(Handle<zip_t> archive, const std::string& what) {
  if (zip_close(archive.get()) != 0) throw IoError(concat("cannot write ", what, ": ", zip_strerror(archive.get())));
  archive.release();
}

}  // namespace

struct ZipArchive::State {
  std::string bytes;
  Handle<zip_source_t> source;
  Handle<zip_t> archive;
  List<Entry> entries;
  OrderedMap<std::string, int> places;

  void list() {
    const auto count = zip_get_num_entries(archive.get(), 0);
    for (zip_int64_t i = 0; i < count; ++i) {
      zip_stat_t facts;
      if (zip_stat_index(archive.get(), static_cast<zip_uint64_t>(i), 0, &facts) != 0) {
        throw FormatError(concat("damaged zip archive: ", zip_strerror(archive.get())));
      }
      Entry entry{facts.name, static_cast<int64_t>(facts.size), false};
      entry.isFolder = !entry.name.empty() && entry.name.back() == '/';
      places.add(entry.name, static_cast<int>(i));
      entries.add(std::move(entry));
    }
  }
};

ZipArchive::ZipArchive(std::unique_ptr<State> state) : state_(std::move(state)) { state_->list(); }
ZipArchive::ZipArchive(ZipArchive&&) noexcept = default;
ZipArchive& ZipArchive::operator=(ZipArchive&&) noexcept = default;
ZipArchive::~ZipArchive() = default;

ZipArchive ZipArchive::open(const std::string& path) {
  auto state = std::make_unique<State>();
  int code = 0;
  state->archive.reset(zip_open(path.c_str(), ZIP_RDONLY, &code));
  if (state->archive) return ZipArchive(std::move(state));
  const std::string problem = concat("cannot open the archive ", path, ": ", textOf(code));
  if (code == ZIP_ER_NOENT || code == ZIP_ER_OPEN || code == ZIP_ER_READ) throw IoError(problem);
  throw FormatError(problem);
}

ZipArchive ZipArchive::fromBytes(std::string bytes) {
  auto state = std::make_unique<State>();
  state->bytes = std::move(bytes);
  state->source = memory(state->bytes);
  state->archive = openMemory(state->source.get(), ZIP_RDONLY);
  return ZipArchive(std::move(state));
}

const List<ZipArchive::Entry>& ZipArchive::entries() const { return state_->entries; }
bool ZipArchive::has(const std::string& name) const { return state_->places.contains(name); }

std::string ZipArchive::read(const std::string& name, size_t limit) const {
  const int* index = state_->places.get(name);
  if (!index) throw KeyMissing(concat("the archive has no entry ", name));
  std::string content;
  read(*index, size_t{1} << 14, [&](std::string_view piece) {
    if (piece.size() > limit - content.size()) throw FormatError(concat(name, " is larger than ", limit, " bytes"));
    content += piece;
    return true;
  });
  return content;
}

void ZipArchive::read(int index, size_t pieceSize, const Delegate<bool(std::string_view)>& receive) const {
  const std::string& name = state_->entries[index].name;
  zip_t* archive = state_->archive.get();
  const Handle<zip_file_t> file(zip_fopen_index(archive, static_cast<zip_uint64_t>(index), 0));
  if (!file) throw FormatError(concat("cannot read ", name, " in the archive: ", zip_strerror(archive)));
  std::string piece(pieceSize, '\0');
  for (;;) {
    const zip_int64_t got = zip_fread(file.get(), piece.data(), piece.size());
    if (got < 0) throw FormatError(concat("damaged entry ", name, ": ", zip_file_strerror(file.get())));
    if (got == 0 || !receive(std::string_view(piece).substr(0, static_cast<size_t>(got)))) return;
  }
}

void ZipWriter::add(std::string name, std::string bytes, int level) {
  entries_.add({Entry::Kind::Bytes, std::move(name), std::move(bytes), level});
}
void ZipWriter::addFile(std::string name, std::string path, int level) {
  entries_.add({Entry::Kind::File, std::move(name), std::move(path), level});
}
void ZipWriter::addFolder(std::string name) { entries_.add({Entry::Kind::Folder, std::move(name), {}, 0}); }

void ZipWriter::fill(void* target) const {
  auto* archive = static_cast<zip_t*>(target);
  for (const Entry& entry : entries_) {
    zip_int64_t index = -1;
    if (entry.kind == Entry::Kind::Folder) {
      index = zip_dir_add(archive, entry.name.c_str(), ZIP_FL_ENC_UTF_8);
    } else {
      zip_source_t* source = entry.kind == Entry::Kind::File
                                 ? zip_source_file(archive, entry.content.c_str(), 0, -1)
                                 : zip_source_buffer(archive, entry.content.data(), entry.content.size(), 0);
      if (source) index = zip_file_add(archive, entry.name.c_str(), source, ZIP_FL_ENC_UTF_8 | ZIP_FL_OVERWRITE);
      if (source && index < 0) zip_source_free(source);
      if (index >= 0 && entry.level >= 0) {
        zip_set_file_compression(archive, static_cast<zip_uint64_t>(index),
                                 entry.level == 0 ? ZIP_CM_STORE : ZIP_CM_DEFLATE,
                                 static_cast<zip_uint32_t>(entry.level));
      }
    }
    if (index < 0) throw IoError(concat("cannot add ", entry.name, " to the archive: ", zip_strerror(archive)));
    zip_file_set_dostime(archive, static_cast<zip_uint64_t>(index), 0, kFirstDay, 0);
  }
}

void ZipWriter::save(const std::string& path) const {
  if (entries_.empty()) {
    std::ofstream file(path, std::ios::binary);
    if (!file.write(kEmpty.data(), kEmpty.size()).flush()) throw IoError(concat("cannot write ", path));
    return;
  }
  int code = 0;
  Handle<zip_t> archive(zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, &code));
  if (!archive) throw IoError(concat("cannot write ", path, ": ", textOf(code)));
  fill(archive.get());
  finish(std::move(archive), path);
}

std::string ZipWriter::bytes() const {
  if (entries_.empty()) return std::string(kEmpty);
  const Handle<zip_source_t> source = memory({});
  Handle<zip_t> archive = openMemory(source.get(), ZIP_CREATE | ZIP_TRUNCATE);
  fill(archive.get());
  finish(std::move(archive), "an archive");

  zip_stat_t facts;
  std::string result;
  if (zip_source_stat(source.get(), &facts) == 0) result.resize(facts.size);
  if (zip_source_open(source.get()) != 0) throw IoError(zip_error_strerror(zip_source_error(source.get())));
  const zip_int64_t got = zip_source_read(source.get(), result.data(), result.size());
  zip_source_close(source.get());
  if (got != static_cast<zip_int64_t>(result.size())) throw IoError("cannot read back the archive");
  return result;
}

}  // namespace engine
