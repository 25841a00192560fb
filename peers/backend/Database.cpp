#include "peers/backend/Database.h"

#include <sqlite3.h>

#include <memory>
#include <stdexcept>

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

Database::Database(const std::filesystem::path& file)
{
    try {
        if (sqlite3_open(file.c_str(), &m_database) != SQLITE_OK) Fail("open " + file.string());
        sqlite3_busy_timeout(m_database, 5000);
        Run("PRAGMA journal_mode = WAL");
        Run("PRAGMA synchronous = NORMAL");
    } catch (...) {
        sqlite3_close(m_database); // there is one even for a file that can't be opened
        throw;
    }
}

Database::~Database() { sqlite3_close(m_database); }

std::vector<Database::Row> Database::Run(std::string_view sql, const std::vector<Value>& parameters)
{
    sqlite3_stmt* prepared = nullptr;
    if (sqlite3_prepare_v2(m_database, sql.data(), static_cast<int>(sql.size()), &prepared, nullptr) != SQLITE_OK)
        Fail(sql);
    const std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_finalize)> statement(prepared, sqlite3_finalize);

    int place = 0;
    for (const Value& parameter : parameters) {
        ++place;
        if (const auto* integer = std::get_if<int64_t>(&parameter))
            sqlite3_bind_int64(prepared, place, *integer);
        else if (const auto* text = std::get_if<std::string>(&parameter))
            sqlite3_bind_text(prepared, place, text->data(), static_cast<int>(text->size()), SQLITE_TRANSIENT);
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
                const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(prepared, column));
                row.values.emplace_back(std::string(text, sqlite3_column_bytes(prepared, column)));
            }
        }
    }
    if (state != SQLITE_DONE) Fail(sql);
    return rows;
}

int64_t Database::LastId() const { return sqlite3_last_insert_rowid(m_database); }

void Database::Together(const std::function<void()>& changes)
{
    if (!sqlite3_get_autocommit(m_database)) return changes(); // part of what already happens together
    Run("BEGIN IMMEDIATE");
    try {
        changes();
        Run("COMMIT");
    } catch (...) {
        if (!sqlite3_get_autocommit(m_database)) Run("ROLLBACK"); // a full disk has done it already
        throw;
    }
}

void Database::Fail(std::string_view sql) const
{
    throw std::runtime_error(std::string(sqlite3_errmsg(m_database)) + " in: " + std::string(sql));
}
