#pragma once

#include "helpcentre/BaseElement.h"

#include <string>

class TextMesh;

namespace ZelCenterTool {

enum class PreloaderState : int32_t { Hidden = 0, Loading = 1, Error = 2 };

// Says that a page is on its way, or that it won't come.
class PreloaderElement : public BaseElement {
public:
    // `what`: the name of what is on its way, if it has one.
    void Show(PreloaderState state, const std::string& what = "");
    void Hide() { Show(PreloaderState::Hidden); }

private:
    Ref<TextMesh> _loadingTextField;
    PUBLISH(PreloaderElement, BaseElement, _loadingTextField)
};

} // namespace ZelCenterTool
