#pragma once

#include "helpcentre/BaseElement.h"

#include <string>

class TextMesh;

namespace ZelCenterTool {

enum class PreloaderState : int32_t { Hidden = 0, Loading = 1, Error = 2 };

// Says that a page is loading, or that it couldn't be loaded.
class PreloaderElement : public BaseElement {
public:
    void Show(PreloaderState state, const std::string& pageTitle = "");
    void Hide() { Show(PreloaderState::Hidden); }

private:
    Ref<TextMesh> _loadingTextField;
    PUBLISH(PreloaderElement, BaseElement, _loadingTextField)
};

} // namespace ZelCenterTool
