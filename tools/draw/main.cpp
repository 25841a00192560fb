// Draws a template or a scene of the game into a PNG file, after it has run for SECONDS.

#include "platform/drawing/Camera.h"
#include "platform/drawing/Renderer.h"
#include "platform/drawing/Screen.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/Template.h"
#include "platform/objects/World.h"

#include <algorithm>
#include <cstdlib>
#include <iostream>

namespace {

// Adds a camera that shows all layers in use, for templates that contain none.
void AddCamera()
{
    std::vector<std::string> layers;
    for (const Renderer* renderer : Scenes::FindComponents<Renderer>(IncludeInactive))
        if (std::ranges::find(layers, renderer->GetObject().GetLayer()) == layers.end())
            layers.push_back(renderer->GetObject().GetLayer());
    SceneObject::Create("camera").AddComponent<Camera>().SetLayers(layers);
}

} // namespace

int main(int argc, char** argv)
{
    if (argc < 3 || argc > 6) {
        std::cerr << "usage: draw TEMPLATE-OR-SCENE FILE.png [SECONDS [WIDTH HEIGHT]]\n";
        return 2;
    }
    const std::string name = argv[1];
    World world;
    if (argc == 6) Screen::SetSize({std::atoi(argv[4]), std::atoi(argv[5])});
    Screen::DrawOffscreen();

    if (std::ranges::count(Template::SceneNames(), name))
        Scenes::Load(name);
    else if (Template::Exists(name))
        SceneObject::Instantiate(name);
    else {
        std::cerr << "There is no template or scene \"" << name << "\"\n";
        return 1;
    }
    world.Step();
    if (Camera::All().empty()) AddCamera();
    constexpr double DefaultSeconds = 0.1;
    world.Run(argc > 3 ? std::atof(argv[3]) : DefaultSeconds);
    if (Screen::Capture()->WritePng(argv[2])) return 0;
    std::cerr << "can't write " << argv[2] << '\n';
    return 1;
}
