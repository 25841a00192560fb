#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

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

    std::vector<Row> Run(std::string_view sql, const std::vector<Value>& parameters = {});
    int64_t LastId() const;
    // All of it happens or, when it throws, nothing.
    void Together(const std::function<void()>& changes);

private:
    [[noreturn]] void Fail(std::string_view sql) const;

    sqlite3* m_database = nullptr;
};
