#pragma once

#include "helpcentre/BaseElement.h"

#include <vector>

namespace ZelCenterTool {

// The elements of a page, from its top.
class ElementCollection {
public:
    void Add(BaseElement& element) { _list.emplace_back(element); }
    // Destroys their objects, too.
    void Clear();
    // Places them below each other, and returns their total length.
    float Place() const;

private:
    std::vector<Ref<BaseElement>> _list;
};

} // namespace ZelCenterTool
