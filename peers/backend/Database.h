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

// The file is damaged, or isn't a database. Other errors may be temporary.
struct DatabaseDamage : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// A small SQLite database. Values travel as parameters, never inside the SQL. What fails throws.
class Database {
public:
    using Value = std::variant<std::nullptr_t, int64_t, std::string>;
    struct Row {
        std::vector<Value> values;
        int64_t Integer(size_t column) const;
        std::string Text(size_t column) const;
    };

    // ":memory:" keeps it for this run only.
    explicit Database(const std::filesystem::path& file);
    ~Database();
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;

    // Statements that create tables are repeated by `Recreate`.
    std::vector<Row> Run(std::string_view sql, const std::vector<Value>& parameters = {});
    int64_t LastId() const;
    // Rolled back if `changes` throws.
    void RunInTransaction(const std::function<void()>& changes);

    // Whether any statement has thrown a `DatabaseDamage`. Any thread may call it.
    bool IsDamaged() const { return m_isDamaged; }
    // Puts the file aside, and begins a new one with the same tables, but nothing in them.
    void Recreate();
    // Renames the file, without replacing one that was put aside earlier.
    static void RenameDamagedFile(const std::filesystem::path& file);
    // Deletes the files that were put aside, since they still hold what has been deleted here.
    void DeleteDamagedFiles() const;

private:
    void Open();
    void Close();
    std::vector<Row> Execute(std::string_view sql, const std::vector<Value>& parameters);
    bool IsInTransaction() const;
    [[noreturn]] void Fail(std::string_view sql);

    const std::filesystem::path m_file;
    sqlite3* m_database = nullptr;     // null while no new one can be begun
    std::vector<std::string> m_tables; // the statements that have made them
    std::atomic<bool> m_isDamaged = false;
};
