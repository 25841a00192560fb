#pragma once

#include "helpcentre/BaseElement.h"

#include <vector>

namespace ZelCenterTool {

// The elements of a page, from top to bottom.
class ElementCollection {
public:
    void Add(BaseElement& element) { _list.emplace_back(element); }
    // Also destroys the elements' objects.
    void Clear();
    // Places the elements below each other, and returns the length of the page.
    float Place() const;

private:
    std::vector<Ref<BaseElement>> _list;
};

} // namespace ZelCenterTool
