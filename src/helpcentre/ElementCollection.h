#pragma once

#include "helpcentre/BaseElement.h"

#include <vector>

namespace ZelCenterTool {

// The elements of a page, from its top.
class ElementCollection {
public:
    void Add(BaseElement& element) { _list.emplace_back(element); }
    // Their objects are gone, too.
    void Clear();
    // Below each other. Returns the length of them all.
    float Place() const;

private:
    std::vector<Ref<BaseElement>> _list;
};

} // namespace ZelCenterTool
