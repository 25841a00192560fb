#pragma once

#include <cstddef>
#include <vector>

// One value for each square of a board. They are iterated column by column, each from the top.
template <class T>
class Grid {
public:
    Grid() = default;
    Grid(int width, int height) : m_width(width), m_height(height), m_cells(static_cast<size_t>(width) * height) {}

    int Width() const { return m_width; }
    int Height() const { return m_height; }
    bool Contains(int x, int y) const { return x >= 0 && x < m_width && y >= 0 && y < m_height; }

    T& operator()(int x, int y) { return m_cells[static_cast<size_t>(x) * m_height + y]; }
    const T& operator()(int x, int y) const { return m_cells[static_cast<size_t>(x) * m_height + y]; }

    auto begin() { return m_cells.begin(); }
    auto end() { return m_cells.end(); }
    auto begin() const { return m_cells.begin(); }
    auto end() const { return m_cells.end(); }

private:
    int m_width = 0;
    int m_height = 0;
    std::vector<T> m_cells;
};
