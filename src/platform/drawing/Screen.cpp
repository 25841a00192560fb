#include "platform/drawing/Screen.h"

#include "platform/drawing/Gpu.h"
#include "platform/files/Resources.h"
#include "platform/log/Debug.h"
#include "platform/objects/WorldValue.h"

namespace Screen {

namespace {

struct State {
    Vector2 size = Screen::DesignSize;
    Event<> onResizing;
    Event<> onResized;
    std::shared_ptr<Gpu> gpu;
};

const WorldValue<State> s_screen;

// All worlds share this GPU: to open one and load the art takes longer than many tests.
const std::shared_ptr<Gpu>& OffscreenGpu()
{
    static const std::shared_ptr<Gpu> gpu = Gpu::CreateOffscreen();
    return gpu;
}

} // namespace

Vector2 GetSize() { return s_screen->size; }
Event<>& OnResizing() { return s_screen->onResizing; }
Event<>& OnResized() { return s_screen->onResized; }

void SetSize(Vector2 pixels)
{
    if (pixels == s_screen->size || pixels.x < 1 || pixels.y < 1) return;
    s_screen->size = pixels;
    s_screen->onResizing(); // first the cameras adapt, then what is placed by them
    s_screen->onResized();
}

Gpu* GetGpu() { return s_screen->gpu.get(); }
void SetGpu(std::shared_ptr<Gpu> gpu) { s_screen->gpu = std::move(gpu); }
void DrawOffscreen() { SetGpu(OffscreenGpu()); }

std::shared_ptr<Texture> Capture()
{
    Gpu* gpu = GetGpu() ? GetGpu() : OffscreenGpu().get();
    auto picture = std::make_shared<Texture>(static_cast<int>(GetSize().x), static_cast<int>(GetSize().y));
    if (!gpu) return picture;
    gpu->DrawScreen(*picture);
    gpu->ReadPixels(*picture);
    return picture;
}

std::filesystem::path Save(std::string_view name)
{
    // The resources are in build/PRESET/resources, the screens in build/screens.
    const std::filesystem::path folder = Resources::Folder().parent_path().parent_path() / "screens";
    const std::filesystem::path file = folder / (std::string(name) + ".png");
    if (!Capture()->WritePng(file)) Debug::LogError("Can't write " + file.string());
    return file;
}

void Blit(const std::shared_ptr<const Texture>& source, Texture& target, const Material& material)
{
    if (Gpu* gpu = GetGpu(); gpu && source) gpu->Blit(source, target, material);
}

} // namespace Screen
