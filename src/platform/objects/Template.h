#pragma once

#include "platform/objects/SceneObject.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// Authored scene objects: assets/templates/**/NAME.json, read at first use and copied from then on.
//
//     {"name": "tile", "layer": "Board", "position": [0, 40], "rotation": 90, "scale": 0.5, "active": false,
//      "components": [{"type": "ActiveLetterTile", "m_letterTextMesh": "turn/face/letter", "enabled": true}],
//      "children": [{"name": "turn"}, {"template": "lock_mark", "name": "lock", "set": {"icon.scale": 2}}]}
//
// A child is on its parent's layer unless it names another.
//
// A reference is a path from the template's root, which is ".", or from the scene's top, as "/Board/Hand". It finds the
// component there that has the field's type. `set` changes values inside a nested template: "PATH.m_field",
// "PATH.position" and so on, or "PATH:TypeName.m_field" if two components have a field of that name. Its own root is
// ".", as in "..m_field".
class Template {
public:
    // Returns the template itself, which never wakes; `SceneObject::Instantiate` copies it. If there is none, logs an
    // error and returns an empty object.
    static const SceneObject& Get(std::string_view name);
    static bool Exists(std::string_view name);
    // All names, and the templates that a scene lists in assets/scenes/NAME.json: {"templates": ["board", …]}.
    static std::vector<std::string> Names();
    static std::vector<std::string> SceneNames();
    static std::vector<std::string> OfScene(std::string_view scene);

    // What was wrong in the files read so far: file, place and fault. Also in the log.
    static const std::vector<std::string>& Faults();

private:
    friend class SceneObject;
    friend class SceneTree;
    friend class TemplateFile;

    // References to the scene's top can only be followed once a copy stands in a scene.
    static void CopySceneReferences(const SceneObject& original, SceneObject& copy);
    static void ResolveSceneReferences(SceneObject& object);
};
