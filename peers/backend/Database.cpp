/*
 * Wraps one SQLite connection and throws if opening the file or running a statement fails.
 * Statements go through `Run` to `Execute`, which binds the values and copies all rows out before
 * it finalizes the statement. `Fail` tells damage to the file from other errors and sets the flag
 * for it. `Recreate` then moves the file away, and `Open` begins a new one with the remembered
 * CREATE statements.
 */
#include "peers/backend/Database.h"

#include <sqlite3.h>

#include <memory>
#include <utility>

namespace {

constexpr const char* DamagedSuffix = ".damaged"; // a number follows

} // namespace

int64_t Database::Row::Integer(size_t column) const
{
    const auto* integer = std::get_if<int64_t>(&values.at(column));
    return integer ? *integer : 0;
}

std::string Database::Row::Text(size_t column) const
{
    const auto* text = std::get_if<std::string>(&values.at(column));
    return text ? *text : std::string();
}

Database::Database(const std::filesystem::path& file) : m_file(file) { Open(); }
Database::~Database() { Close(); }

void Database::Open()
{
    try {
        if (sqlite3_open(m_file.c_str(), &m_database) != SQLITE_OK) Fail("open " + m_file.string());
        sqlite3_busy_timeout(m_database, 5000); // milliseconds to wait if another program has locked the file
        // SQLite reads the file's content only now, not in `sqlite3_open`, so a file that isn't a
        // database usually fails here.
        Execute("PRAGMA journal_mode = WAL", {});
        Execute("PRAGMA synchronous = NORMAL", {});
        // Uses `Execute`, since `Run` would add to the list while this loop goes through it.
        for (const std::string& statement : m_createStatements)
            Execute(statement, {});
    } catch (...) {
        Close(); // SQLite makes a handle even if it can't open the file
        throw;
    }
}

// The handle is null afterwards, so a second call does nothing: the destructor can follow a
// `Recreate` that has failed.
void Database::Close() { sqlite3_close(std::exchange(m_database, nullptr)); }

void Database::Recreate()
{
    Close(); // first, or the old connection would later change the files that belong to the new database
    RenameDamagedFile(m_file);
    Open();
    // Reached only if `Open` hasn't thrown. Otherwise the database still counts as damaged.
    m_isDamaged = false;
}

void Database::RenameDamagedFile(const std::filesystem::path& file)
{
    const auto newName = [&](int number) { return file.string() + DamagedSuffix + std::to_string(number); };
    // If "game.db.damaged1" exists, the new name is "game.db.damaged2". Its log becomes
    // "game.db.damaged2-wal", so that SQLite still finds it beside the main file.
    int number = 1;
    while (std::filesystem::exists(newName(number)))
        ++number;
    for (const char* suffix : {"", "-wal", "-shm"}) // SQLite keeps recent changes in two files beside the main one
        if (std::filesystem::exists(file.string() + suffix))
            std::filesystem::rename(file.string() + suffix, newName(number) + suffix);
}

void Database::DeleteDamagedFiles() const
{
    for (const auto& entry : std::filesystem::directory_iterator(std::filesystem::absolute(m_file).parent_path()))
        if (entry.path().filename().string().starts_with(m_file.filename().string() + DamagedSuffix))
            std::filesystem::remove(entry.path());
}

std::vector<Database::Row> Database::Run(std::string_view sql, const std::vector<Value>& parameters)
{
    std::vector<Row> rows = Execute(sql, parameters);
    // Reached only if the statement has worked, so that `Open` doesn't repeat one that fails.
    if (sql.starts_with("CREATE ")) m_createStatements.emplace_back(sql); // for `Recreate`
    return rows;
}

std::vector<Database::Row> Database::Execute(std::string_view sql, const std::vector<Value>& parameters)
{
    sqlite3_stmt* prepared = nullptr;
    if (sqlite3_prepare_v2(m_database, sql.data(), static_cast<int>(sql.size()), &prepared, nullptr) != SQLITE_OK)
        Fail(sql);
    // Finalizes also when `Fail` throws below. SQLite refuses to close a connection that still has
    // statements.
    const std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_finalize)> statement(prepared, sqlite3_finalize);

    int index = 0; // SQLite counts parameters from 1, and those that aren't bound are null
    for (const Value& parameter : parameters) {
        ++index;
        if (const auto* integer = std::get_if<int64_t>(&parameter))
            sqlite3_bind_int64(prepared, index, *integer);
        else if (const auto* text = std::get_if<std::string>(&parameter))
            sqlite3_bind_text(prepared, index, text->data(), static_cast<int>(text->size()), SQLITE_TRANSIENT);
    }

    std::vector<Row> rows;
    int state = 0;
    while ((state = sqlite3_step(prepared)) == SQLITE_ROW) {
        Row& row = rows.emplace_back();
        for (int column = 0; column < sqlite3_column_count(prepared); ++column) {
            if (sqlite3_column_type(prepared, column) == SQLITE_NULL)
                row.values.emplace_back(nullptr);
            else if (sqlite3_column_type(prepared, column) == SQLITE_INTEGER)
                row.values.emplace_back(static_cast<int64_t>(sqlite3_column_int64(prepared, column)));
            else {
                // Must come before `sqlite3_column_bytes`, which then counts the bytes of the
                // converted text. Numbers with a fraction end up here, too.
                const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(prepared, column));
                row.values.emplace_back(std::string(text, sqlite3_column_bytes(prepared, column)));
            }
        }
    }
    if (state != SQLITE_DONE) Fail(sql);
    return rows;
}

int64_t Database::LastId() const { return sqlite3_last_insert_rowid(m_database); }

void Database::RunInTransaction(const std::function<void()>& changes)
{
    // An inner call neither commits nor rolls back: that is left to the outermost one.
    if (IsInTransaction()) return changes();
    // Takes the write lock at once, so that a wait for another program happens before `changes`
    // has begun.
    Run("BEGIN IMMEDIATE");
    try {
        changes();
        Run("COMMIT");
    } catch (...) {
        if (IsInTransaction()) Run("ROLLBACK"); // after some errors, such as a full disk, SQLite has already done it
        throw;
    }
}

bool Database::IsInTransaction() const { return m_database && !sqlite3_get_autocommit(m_database); }

void Database::Fail(std::string_view sql)
{
    const int error = sqlite3_errcode(m_database);
    const std::string message = std::string(sqlite3_errmsg(m_database)) + " in: " + std::string(sql);
    // Only these two codes mean that the file itself is bad. A locked file or a full disk, for
    // example, leaves `m_isDamaged` as it is.
    if (error != SQLITE_CORRUPT && error != SQLITE_NOTADB) throw std::runtime_error(message);
    m_isDamaged = true;
    throw DatabaseDamage(message);
}
