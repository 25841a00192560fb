#pragma once

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

// Thrown if the file is damaged, or isn't a database. Errors of any other type may be temporary.
struct DatabaseDamage : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// An SQLite database. Pass values as parameters, never within the SQL. Every function throws if it fails.
class Database {
public:
    using Value = std::variant<std::nullptr_t, int64_t, std::string>;
    struct Row {
        std::vector<Value> values;
        int64_t Integer(size_t column) const;  // 0 if the value is null or a text
        std::string Text(size_t column) const; // empty if the value is null or a number
    };

    // With the name ":memory:" there is no file, and the data is lost with this object.
    explicit Database(const std::filesystem::path& file);
    ~Database();
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;

    // Runs one statement. Those that begin with "CREATE " are remembered: `Recreate` runs them again.
    std::vector<Row> Run(std::string_view sql, const std::vector<Value>& parameters = {});
    // The id of the row that was inserted last.
    int64_t LastId() const;
    // If `changes` throws, everything that it has done is rolled back. Within another transaction, the changes become a
    // part of that.
    void RunInTransaction(const std::function<void()>& changes);

    // Whether any statement has thrown a `DatabaseDamage`. Any thread may call it.
    bool IsDamaged() const { return m_isDamaged; }
    // Renames the damaged file, and begins a new one with the same tables, all empty.
    void Recreate();
    // Adds ".damaged" and a free number to the file's name.
    static void RenameDamagedFile(const std::filesystem::path& file);
    // Deletes the renamed files: they still hold the data of players who are deleted here.
    void DeleteDamagedFiles() const;

private:
    void Open();
    void Close();
    std::vector<Row> Execute(std::string_view sql, const std::vector<Value>& parameters);
    bool IsInTransaction() const;
    [[noreturn]] void Fail(std::string_view sql); // throws SQLite's latest error

    const std::filesystem::path m_file;
    sqlite3* m_database = nullptr; // null after `Recreate` has failed
    std::vector<std::string> m_createStatements;
    std::atomic<bool> m_isDamaged = false;
};
