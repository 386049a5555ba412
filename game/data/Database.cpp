#include "game/data/Database.h"

#include <algorithm>
#include <array>
#include <cerrno>
#include <fstream>
#include <map>
#include <mutex>
#include <optional>
#include <vector>

#include <fmt/format.h>
#include <openssl/rand.h>
#include <openssl/sha.h>

#define SQLITE_HAS_CODEC // declares sqlite3_key
#include <sqlcipher/sqlite3.h>

#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/frame/Runtime.h"
#include "game/core/EventCenter.h"
#include "game/core/GamePlay.h"
#include "game/data/Checkpointer.h"
#include "game/data/DataEvents.h"
#include "game/data/SqlText.h"

namespace game {

namespace {

using Kind = Type::Kind;

constexpr int kLockTimeout = 2000; // milliseconds to wait for another program that locks the file

std::string QuoteName(const std::string& name) {
    std::string quotedName = "\"";
    for (char c : name) quotedName += c == '"' ? std::string("\"\"") : std::string(1, c);
    return quotedName + '"';
}

const Field& KeyColumn(const Type& recordType) {
    return *recordType.record().FindField("ID");
}

std::vector<const Field*> ColumnsOf(const Type& recordType, bool includesKey) {
    std::vector<const Field*> columns;
    for (const Field& field : recordType.record().fields)
        if (includesKey || field.name != "ID") columns.push_back(&field);
    return columns;
}

// Returns a comma-separated list with one item for each column. `format` has "{}" where the name goes.
std::string JoinColumns(const std::vector<const Field*>& columns, const char* format) {
    std::string list;
    for (const Field* column : columns)
        list += (list.empty() ? "" : ", ") + fmt::format(fmt::runtime(format), QuoteName(column->name));
    return list;
}

const char* ColumnType(const Type& type) {
    switch (type.kind) {
    case Kind::Bool:
    case Kind::Int32:
    case Kind::Enum: return "integer";
    case Kind::Int64: return "bigint";
    case Kind::Single:
    case Kind::Double: return "float";
    case Kind::Text:
        if (&type == &TypeOf<SqlText>()) return "varchar";
        throw std::logic_error("text columns are SqlText");
    case Kind::Written: return "datetime";
    default: throw std::logic_error("a table has no columns of type " + type.name);
    }
}

void BindColumn(sqlite3_stmt* statement, int placeholderIndex, const Field& field, const void* row) {
    const void* value = field.In(row);
    auto bindText = [&](const std::string& bytes) {
        sqlite3_bind_text(statement, placeholderIndex, bytes.data(), static_cast<int>(bytes.size()),
                          SQLITE_TRANSIENT);
    };
    switch (field.type->kind) {
    case Kind::Bool: sqlite3_bind_int(statement, placeholderIndex, *static_cast<const bool*>(value)); break;
    case Kind::Single:
        sqlite3_bind_double(statement, placeholderIndex, *static_cast<const float*>(value));
        break;
    case Kind::Double:
        sqlite3_bind_double(statement, placeholderIndex, *static_cast<const double*>(value));
        break;
    case Kind::Text:
        if (const auto& text = *static_cast<const SqlText*>(value); text.IsNull())
            sqlite3_bind_null(statement, placeholderIndex);
        else
            bindText(text);
        break;
    case Kind::Written: bindText(field.type->text->print(value)); break;
    default: sqlite3_bind_int64(statement, placeholderIndex, field.type->Integer(value)); break;
    }
}

void BindColumns(sqlite3_stmt* statement, const std::vector<const Field*>& columns, const void* row) {
    int placeholderIndex = 0;
    for (const Field* column : columns) BindColumn(statement, ++placeholderIndex, *column, row);
}

void ReadColumn(sqlite3_stmt* statement, int columnIndex, const Field& field, void* row) {
    if (sqlite3_column_type(statement, columnIndex) == SQLITE_NULL) return;
    void* value = field.In(row);
    auto readText = [&] {
        const void* bytes = sqlite3_column_text(statement, columnIndex);
        return std::string(static_cast<const char*>(bytes),
                           static_cast<size_t>(sqlite3_column_bytes(statement, columnIndex)));
    };
    switch (field.type->kind) {
    case Kind::Bool: *static_cast<bool*>(value) = sqlite3_column_int(statement, columnIndex) != 0; break;
    case Kind::Single:
        *static_cast<float*>(value) = static_cast<float>(sqlite3_column_double(statement, columnIndex));
        break;
    case Kind::Double: *static_cast<double*>(value) = sqlite3_column_double(statement, columnIndex); break;
    case Kind::Text: *static_cast<SqlText*>(value) = readText(); break;
    case Kind::Written:
        field.type->text->parse(value, readText());
        break; // an unreadable date stays at year 1
    default: field.type->SetInteger(value, sqlite3_column_int64(statement, columnIndex)); break;
    }
}

// PBKDF2 with HMAC and SHA-1. The library's own function takes twice as long, because it allocates memory
// in each round.
std::array<unsigned char, 32> DeriveKey(const std::string& password, const std::string& salt) {
    constexpr size_t kBlockSize = 64, kDigestSize = SHA_DIGEST_LENGTH;
    constexpr int kRounds = 64000;
    std::array<unsigned char, kBlockSize> paddedPassword{};
    if (password.size() > kBlockSize)
        SHA1(reinterpret_cast<const unsigned char*>(password.data()), password.size(), paddedPassword.data());
    else
        std::ranges::copy(password, paddedPassword.begin());
    auto startHash = [&](unsigned char mask) {
        std::array<unsigned char, kBlockSize> maskedPassword = paddedPassword;
        for (unsigned char& byte : maskedPassword) byte ^= mask;
        SHA_CTX context;
        SHA1_Init(&context);
        SHA1_Update(&context, maskedPassword.data(), maskedPassword.size());
        return context;
    };
    const SHA_CTX innerHash = startHash(0x36), outerHash = startHash(0x5c);
    auto computeHmac = [&](const void* data, size_t size, unsigned char* digest) {
        SHA_CTX context = innerHash;
        SHA1_Update(&context, data, size);
        SHA1_Final(digest, &context);
        context = outerHash;
        SHA1_Update(&context, digest, kDigestSize);
        SHA1_Final(digest, &context);
    };
    std::array<unsigned char, 32> key{};
    for (size_t filledSize = 0; filledSize < key.size(); filledSize += kDigestSize) {
        const std::string saltWithBlockNumber =
            salt + std::string(3, 0) + static_cast<char>(filledSize / kDigestSize + 1);
        std::array<unsigned char, kDigestSize> roundDigest{}, combinedDigest{};
        computeHmac(saltWithBlockNumber.data(), saltWithBlockNumber.size(), roundDigest.data());
        combinedDigest = roundDigest;
        for (int i = 1; i < kRounds; ++i) {
            computeHmac(roundDigest.data(), kDigestSize, roundDigest.data());
            for (size_t k = 0; k < kDigestSize; ++k) combinedDigest[k] ^= roundDigest[k];
        }
        std::copy_n(combinedDigest.begin(), std::min(kDigestSize, key.size() - filledSize),
                    key.begin() + static_cast<std::ptrdiff_t>(filledSize));
    }
    return key;
}

// Returns the key of a file, in the form that SQLCipher takes. SQLCipher itself would derive it from the
// password and the salt, which is the file's first 16 bytes, each time that a file is opened. That is slow,
// so the game caches the keys and gives new files the salt of the last one.
const std::string& CipherKey(const std::string& password, const std::string& path) {
    static std::mutex mutex; // a cloud save opens the file on another thread
    static std::map<std::pair<std::string, std::string>, std::string> cachedKeys;
    static std::string salt;
    std::lock_guard lock(mutex);

    std::string fileStart(16, 0);
    if (std::ifstream(path, std::ios::binary).read(fileStart.data(), 16)) salt = fileStart;
    if (salt.empty()) {
        salt = fileStart;
        RAND_bytes(reinterpret_cast<unsigned char*>(salt.data()), 16);
    }
    std::string& key = cachedKeys[{password, salt}];
    if (key.empty()) {
        for (unsigned char byte : DeriveKey(password, salt)) key += fmt::format("{:02x}", byte);
        for (unsigned char byte : salt) key += fmt::format("{:02x}", byte);
        key = "x'" + key + "'";
    }
    return key;
}

} // namespace

Database::Database(const std::string& path, const std::string& password, Mode mode)
    : path_(path), mode_(mode) {
    int flags = mode == Mode::Read ? SQLITE_OPEN_READONLY : SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE;
    auto openFile = [&] {
        if (sqlite3_open_v2(path.c_str(), &connection_, flags, nullptr) != SQLITE_OK)
            ThrowError("can't be opened");
        sqlite3_extended_result_codes(connection_, 1);
        sqlite3_busy_timeout(connection_, kLockTimeout);
        if (!password.empty()) {
            const std::string& key = CipherKey(password, path);
            sqlite3_key(connection_, key.data(), static_cast<int>(key.size()));
            // Keeps the format of SQLCipher 3. The next version, which Debian 13 has, uses another one by
            // default, and neither version can read the other's.
            sqlite3_exec(connection_, "pragma cipher_compatibility = 3", nullptr, nullptr, nullptr);
        }
    };
    try {
        openFile();
        // Reads from the file, which fails if the password is wrong. Switches to a write-ahead log, which
        // needs only one write for each change. SQLite's default, a journal, needs four.
        const std::string checkSql = std::string(mode == Mode::Write ? "pragma journal_mode = wal; " : "") +
                                     "select count(*) from sqlite_master";
        // The connections to a write-ahead log share an index of 32 KB. If there is no room for it, or no
        // memory can be shared, this connection locks the file for itself and waits for the disk at each
        // change.
        const int status = sqlite3_exec(connection_, checkSql.c_str(), nullptr, nullptr, nullptr);
        const bool isExclusive =
            status == SQLITE_IOERR_SHMOPEN || status == SQLITE_IOERR_SHMSIZE || status == SQLITE_IOERR_SHMMAP;
        if (isExclusive) {
            sqlite3_close(std::exchange(connection_, nullptr));
            openFile();
            Run("pragma locking_mode = exclusive");
        }
        Run(checkSql);
        if (mode == Mode::Write && !isExclusive) {
            Run("pragma synchronous = normal"); // changes don't wait for the disk
            checkpointer_ = std::make_unique<Checkpointer>(path, password);
            auto markChanged = [](void* checkpointer, sqlite3*, const char*, int) {
                static_cast<Checkpointer*>(checkpointer)->isChanged = true;
                return SQLITE_OK;
            };
            // Replaces SQLite's automatic checkpoints.
            sqlite3_wal_hook(connection_, markChanged, checkpointer_.get());
        }
    } catch (...) {
        CloseConnection();
        throw;
    }
}

Database::~Database() {
    mode_ = Mode::Build; // with this mode, `ThrowError` no longer raises an event
    if (!pendingChanges_.empty()) Guarded("saving pending changes", nullptr, [this] { Transaction([] {}); });
    CloseConnection();
}

void Database::CloseConnection() {
    for (const auto& [sql, statement] : statementsBySql_) sqlite3_finalize(statement);
    checkpointer_ = nullptr;
    sqlite3_close(connection_);
}

static bool IsGameStarting() {
    const auto gamePlay = GamePlay::Instance();
    return gamePlay && !gamePlay->AllInitComplete;
}

void Database::ThrowError(const std::string& problem) {
    int sqliteError = sqlite3_errcode(connection_) & 0xff,
        systemError = sqliteError == SQLITE_IOERR ? sqlite3_system_errno(connection_) : 0;
    const bool isDamaged = sqliteError == SQLITE_NOTADB || sqliteError == SQLITE_CORRUPT;
    if (mode_ == Mode::Write && Runtime::Exists() && (!isDamaged || !IsGameStarting()))
        EventCenter::Dispatch(ConstKey::Event_NotSaved);
    if (sqliteError == SQLITE_FULL || systemError == ENOSPC || systemError == EDQUOT || systemError == EFBIG)
        throw DatabaseError("there is no room left on the disk for " + path_, false);
    throw DatabaseError("database " + path_ + " " + problem + ": " + sqlite3_errmsg(connection_), isDamaged);
}

void Database::Run(const std::string& sql) {
    if (sqlite3_exec(connection_, sql.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK)
        ThrowError("refuses \"" + sql + "\"");
}

sqlite3_stmt* Database::PrepareStatement(const std::string& sql) {
    sqlite3_stmt*& statement = statementsBySql_[sql];
    if (!statement && sqlite3_prepare_v2(connection_, sql.c_str(), -1, &statement, nullptr) != SQLITE_OK)
        ThrowError("refuses \"" + sql + "\"");
    return statement;
}

void Database::RunStatement(sqlite3_stmt* statement) {
    int status = sqlite3_step(statement);
    if (status != SQLITE_DONE && status != SQLITE_ROW) {
        std::string sql = sqlite3_sql(statement);
        sqlite3_reset(statement);
        ThrowError("refuses \"" + sql + "\"");
    }
    sqlite3_reset(statement);
}

void Database::ForEachResult(sqlite3_stmt* statement, const std::function<void(sqlite3_stmt*)>& onRow) {
    int status;
    while ((status = sqlite3_step(statement)) == SQLITE_ROW) onRow(statement);
    sqlite3_reset(statement);
    if (status != SQLITE_DONE) ThrowError(std::string("can't answer \"") + sqlite3_sql(statement) + "\"");
}

void Database::Transaction(const std::function<void()>& work) {
    if (isInTransaction_) return work();
    // Set if the file can't be written. `work` has to run nevertheless, because it changes the rows in
    // memory.
    std::optional<DatabaseError> beginError;
    try {
        Run("begin immediate");
    } catch (const DatabaseError& error) {
        if (mode_ != Mode::Write || IsGameStarting()) throw;
        beginError.emplace(error);
    }
    sqlite3_busy_timeout(connection_, beginError ? 0 : kLockTimeout); // don't wait for the same lock twice
    isInTransaction_ = true;
    bool isWorkDone = false;
    auto rollBack = [this] {
        isInTransaction_ = false;
        // Fails if it is already rolled back.
        sqlite3_exec(connection_, "rollback", nullptr, nullptr, nullptr);
    };
    try {
        work();
        isWorkDone = true;
        if (beginError) throw *beginError;
        WritePendingChanges();
        Run("commit");
        isInTransaction_ = false;
        pendingChanges_.clear();
    } catch (const DatabaseError& error) {
        rollBack();
        // If a running game can't save, it continues: the changes stay pending, and `ThrowError` has told the
        // player. But while the game starts, the caller has to know about a damaged file, because it can
        // still repair it.
        if (!isWorkDone || mode_ != Mode::Write || (error.isUnreadable && IsGameStarting())) throw;
        Log::Error(error.what());
    } catch (...) {
        rollBack();
        throw;
    }
    // If the file was deleted, or a cloud drive has replaced it, later changes are lost.
    int hasFileMoved = 0;
    sqlite3_file_control(connection_, "main", SQLITE_FCNTL_HAS_MOVED, &hasFileMoved);
    if (hasFileMoved && mode_ == Mode::Write && Runtime::Exists())
        EventCenter::Dispatch(ConstKey::Event_NotSaved);
}

bool Database::IsIntact() {
    bool isIntact = false;
    try {
        ForEachResult(PrepareStatement("pragma quick_check(1)"), [&](sqlite3_stmt* statement) {
            isIntact =
                reinterpret_cast<const char*>(sqlite3_column_text(statement, 0)) == std::string_view("ok");
        });
    } catch (const DatabaseError& error) {
        if (!error.isUnreadable) throw;
    }
    return isIntact;
}

bool Database::CanSave() {
    Transaction([] {}); // writes pending changes
    return pendingChanges_.empty() &&
           Guarded("trying to save", nullptr, [this] { Run("pragma user_version = 0"); });
}

void Database::FlushToDisk() {
    Transaction([] {}); // writes pending changes
    // With "synchronous = full", this change waits until it and all earlier ones are on the disk.
    const char* flushSql = "pragma synchronous = full; pragma user_version = 0";
    const bool isFlushed = pendingChanges_.empty() &&
                           sqlite3_exec(connection_, flushSql, nullptr, nullptr, nullptr) == SQLITE_OK;
    if (checkpointer_) Run("pragma synchronous = normal");
    if (!isFlushed) throw DatabaseError(path_ + " can't be flushed to the disk", false);
}

// A single row needs no explicit transaction.
void Database::WriteRows(std::span<void* const> rows, const std::function<void(void*)>& writeRow) {
    if (rows.size() == 1) return writeRow(rows[0]);
    if (rows.empty()) return;
    Transaction([&] {
        for (void* row : rows) writeRow(row);
    });
}

// ---- Kept rows ----

void Database::Keep(const Type& recordType, Change change, std::span<const KeptRow> rows) {
    for (const KeptRow& row : rows) AddPendingChange({&recordType, change, row});
    if (!isInTransaction_) Transaction([] {});
}

// Skips the update of a row that already has a pending insert or update, because `WritePendingChanges` writes
// the row's latest values.
void Database::AddPendingChange(PendingChange newChange) {
    if (newChange.change == Change::Insert)
        return pendingChanges_.push_back(std::move(newChange)); // a new row
    const bool isDelete = newChange.change == Change::Delete;
    if (newChange.change == Change::DeleteAll)
        std::erase_if(pendingChanges_,
                      [&](const PendingChange& each) { return each.table == newChange.table; });
    auto earlierWrite = std::ranges::find_if(pendingChanges_, [&](const PendingChange& each) {
        return each.row == newChange.row && (each.change == Change::Insert || each.change == Change::Update);
    });
    if (earlierWrite == pendingChanges_.end() || (isDelete && earlierWrite->change == Change::Update))
        pendingChanges_.push_back(std::move(newChange));
    else if (isDelete)
        pendingChanges_.erase(earlierWrite); // the row was never written to the file
}

void Database::WritePendingChanges() {
    std::set<const Type*> createdTables;
    for (const auto& [table, change, row] : pendingChanges_) {
        void* singleRow[] = {row.get()};
        switch (change) {
        case Change::Insert:
            if (createdTables.insert(table).second)
                CreateTable(*table); // `Balance` has none until its first row
            Insert(*table, singleRow);
            break;
        case Change::Update: Update(*table, singleRow); break;
        case Change::Delete: Delete(*table, singleRow); break;
        case Change::DeleteAll:
            if (!ColumnsInFile(*table).empty()) DeleteAll(*table);
            break;
        }
    }
}

// ---- Tables ----

std::set<std::string> Database::ColumnsInFile(const Type& recordType) {
    std::set<std::string> columns;
    ForEachResult(PrepareStatement("pragma table_info(" + QuoteName(recordType.name) + ")"),
                  [&](sqlite3_stmt* statement) {
                      columns.insert(reinterpret_cast<const char*>(sqlite3_column_text(statement, 1)));
                  });
    return columns;
}

bool Database::CreateTable(const Type& recordType) {
    auto columnDeclaration = [](const Field& field) {
        return QuoteName(field.name) + " " +
               (field.name == "ID" ? "integer primary key autoincrement not null" : ColumnType(*field.type));
    };
    const std::string tableName = QuoteName(recordType.name);
    const std::set<std::string> existingColumns = ColumnsInFile(recordType);
    std::string declarations;
    for (const Field& field : recordType.record().fields) {
        declarations += (declarations.empty() ? "" : ", ") + columnDeclaration(field);
        if (!existingColumns.empty() && !existingColumns.contains(field.name))
            Run("alter table " + tableName + " add column " + columnDeclaration(field));
    }
    if (existingColumns.empty()) Run("create table " + tableName + " (" + declarations + ")");
    return existingColumns.empty();
}

void Database::ReadAll(const Type& recordType, const std::function<void*()>& createRow) {
    sqlite3_stmt* statement = PrepareStatement("select * from " + QuoteName(recordType.name));
    std::vector<const Field*> fields; // null for columns without a field
    for (int i = 0; i < sqlite3_column_count(statement); ++i)
        fields.push_back(recordType.record().FindField(sqlite3_column_name(statement, i)));
    ForEachResult(statement, [&](sqlite3_stmt*) {
        void* row = createRow();
        for (size_t i = 0; i < fields.size(); ++i)
            if (fields[i]) ReadColumn(statement, static_cast<int>(i), *fields[i], row);
    });
}

std::vector<Database::KeptRow> Database::ReadAll(const Type& recordType) {
    std::vector<KeptRow> rows;
    ReadAll(recordType, [&] { return rows.emplace_back(recordType.make()).get(); });
    return rows;
}

void Database::Insert(const Type& recordType, std::span<const KeptRow> rows, bool keepIds) {
    std::vector<void*> rowPointers;
    for (const KeptRow& row : rows) rowPointers.push_back(row.get());
    Insert(recordType, rowPointers, keepIds);
}

void Database::Insert(const Type& recordType, std::span<void* const> rows, bool keepIds) {
    const std::vector<const Field*> columns = ColumnsOf(recordType, keepIds);
    const Field& key = KeyColumn(recordType);
    sqlite3_stmt* statement =
        PrepareStatement("insert into " + QuoteName(recordType.name) + " (" + JoinColumns(columns, "{}") +
                         ") values (" + JoinColumns(columns, "?") + ")");
    WriteRows(rows, [&](void* row) {
        BindColumns(statement, columns, row);
        RunStatement(statement);
        key.type->SetInteger(key.In(row), sqlite3_last_insert_rowid(connection_));
    });
}

void Database::Update(const Type& recordType, std::span<void* const> rows) {
    std::vector<const Field*> columns = ColumnsOf(recordType, false);
    sqlite3_stmt* statement = PrepareStatement("update " + QuoteName(recordType.name) + " set " +
                                               JoinColumns(columns, "{} = ?") + " where \"ID\" = ?");
    columns.push_back(&KeyColumn(recordType));
    WriteRows(rows, [&](void* row) {
        BindColumns(statement, columns, row);
        RunStatement(statement);
    });
}

void Database::Delete(const Type& recordType, std::span<void* const> rows) {
    sqlite3_stmt* statement =
        PrepareStatement("delete from " + QuoteName(recordType.name) + " where \"ID\" = ?");
    WriteRows(rows, [&](void* row) {
        BindColumn(statement, 1, KeyColumn(recordType), row);
        RunStatement(statement);
    });
}

void Database::DeleteAll(const Type& recordType) {
    Run("delete from " + QuoteName(recordType.name));
}

} // namespace game
