#pragma once

#include "platform/objects/SceneObject.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// Trees of scene objects that are authored in assets/templates/**/NAME.json, read at first use and copied from then on.
//
//     {"name": "tile", "layer": "Board", "position": [0, 40], "rotation": 90, "scale": 0.5, "active": false,
//      "components": [{"type": "ActiveLetterTile", "m_letterTextMesh": "turn/face/letter", "enabled": true}],
//      "children": [{"name": "turn"}, {"template": "lock_mark", "name": "lock", "set": {"icon.scale": 2}}]}
//
// A child is on its parent's layer unless it names another.
//
// A field that is a `Ref` names its target by a path from the template's root, which is ".", or from the scene's top,
// as in "/Board/Hand". It gets the component there that has the field's type.
//
// `set` changes values inside a nested template: "PATH.m_field", "PATH.position" and so on, or "PATH:TypeName.m_field"
// if two components have a field of that name. The nested template's root has the path ".", as in "..m_field".
class Template {
public:
    // Returns the template itself, which never wakes; `SceneObject::Instantiate` copies it. If there is none, logs an
    // error and returns an empty object.
    static const SceneObject& Get(std::string_view name);
    static bool Exists(std::string_view name);
    static std::vector<std::string> Names();
    static std::vector<std::string> SceneNames();
    // The templates that assets/scenes/NAME.json lists: {"templates": ["board", …]}.
    static std::vector<std::string> OfScene(std::string_view scene);

    // The errors in the files that were read so far, each with its file and JSON path. They are also in the log.
    static const std::vector<std::string>& Faults();

private:
    friend class SceneObject;
    friend class SceneTree;
    friend class TemplateFile;

    // References from the scene's top, such as "/Board/Hand", can only be resolved once a copy is in a scene.
    static void CopySceneReferences(const SceneObject& original, SceneObject& copy);
    static void ResolveSceneReferences(SceneObject& object);
};
