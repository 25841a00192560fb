#include "platform/objects/Template.h"

#include "platform/files/Resources.h"
#include "platform/log/Debug.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/WorldValue.h"

#include <algorithm>
#include <map>
#include <set>

namespace {

// A field with a path from the scene's top, such as "/Board/Hand". It can only be read once its tree is in a scene.
struct SceneReference {
    std::string_view file; // for messages about errors
    Ref<SceneObject> root; // of the field's tree; paths without a "/" in front begin there
    Ref<Component> component;
    const PublishedField* field;
    JsonValue json;
};

// The templates that a world has read.
struct TemplateLibrary {
    std::map<std::string, std::unique_ptr<SceneObject>, std::less<>> templates;
    std::set<const SceneObject*> unfinished;               // templates that are being read
    std::map<std::string, std::string, std::less<>> files; // paths by the template's name
    // By the root of the template, or of a copy that isn't in a scene yet.
    std::map<const SceneObject*, std::vector<SceneReference>> sceneReferences;
    std::vector<std::string> faults;

    TemplateLibrary()
    {
        for (const std::filesystem::path& path : Resources::List("templates", ".json")) {
            const auto [other, isNew] = files.emplace(path.stem(), path);
            if (!isNew) AddFault(path.string() + ": there is another template of that name, " + other->second);
        }
    }

    void AddFault(std::string fault)
    {
        Debug::LogError(fault);
        faults.push_back(std::move(fault));
    }
};

const WorldValue<TemplateLibrary> s_library;

ReferenceFinder::Found FindAt(SceneObject* object, const JsonValue& json, TypeKey type)
{
    if (!object) throw JsonError(json, "there is no object \"" + std::string(json.AsText()) + "\"");
    if (type == KeyOf<SceneObject>()) return {object->Life(), object};
    Component* component = nullptr;
    void* target = object->FindComponent(type, &component);
    if (!target) throw JsonError(json, "\"" + std::string(json.AsText()) + "\" has no component of the wanted type");
    return {component->Life(), target};
}

struct NotInScene {}; // thrown for a path from the scene's top if the tree isn't in a scene

// Finds the objects and components that the references in one tree of objects name.
class TreeReferenceFinder : public ReferenceFinder {
public:
    enum class Place { InTemplate, InScene };
    TreeReferenceFinder(SceneObject& root, Place place) : m_root(root), m_place(place) {}

    Found FindReference(const JsonValue& json, TypeKey type) override
    {
        const std::string_view path = json.AsText();
        if (path.empty()) throw JsonError(json, "expects a path");
        if (path[0] == '/') {
            if (m_place != Place::InScene) throw NotInScene();
            return FindAt(Scenes::Find(path.substr(1)), json, type);
        }
        constexpr std::string_view TemplatePrefix = "template:";
        if (path.starts_with(TemplatePrefix)) {
            const std::string_view name = path.substr(TemplatePrefix.size());
            if (!Template::Exists(name)) throw JsonError(json, "there is no template " + std::string(name));
            return FindAt(const_cast<SceneObject*>(&Template::Get(name)), json, type);
        }
        return FindAt(path == "." ? &m_root : m_root.Find(path), json, type);
    }

private:
    SceneObject& m_root;
    Place m_place; // of the tree
};

} // namespace

// Builds one template from its file: first all objects and components, then their fields, so that references can point
// anywhere in the tree.
class TemplateFile {
public:
    TemplateFile(TemplateLibrary& library, std::string_view path, SceneObject& root)
        : m_library(library), m_path(path), m_root(root)
    {
    }

    void Build(const JsonValue& json)
    {
        Attempt([&] {
            for (const char* name : {"template", "set"})
                if (json.Has(name)) throw JsonError(json[name], "is only allowed in a child, not in the root");
        });
        BuildObject(m_root, json);
        for (const Assignment& assignment : m_assignments)
            Attempt([&] { Assign(assignment); });
    }

private:
    struct Assignment {
        Component* component;
        const PublishedField* field;
        JsonValue json;
    };

    // Calls the function. If it throws a JsonError, reports that, and reading the file goes on.
    template <class Function>
    void Attempt(Function&& function)
    {
        try {
            function();
        } catch (const JsonError& error) {
            m_library.AddFault(std::string(m_path) + ": " + error.what());
        }
    }

    void BuildObject(SceneObject& object, const JsonValue& json)
    {
        Attempt([&] {
            if (!json.IsObject()) throw JsonError(json, "expects an object");
            // "components" and "children" are read below, "template" and "set" in `BuildChild`. "about" is a comment.
            for (size_t i = 0; i < json.Size(); ++i)
                if (const std::string_view name = json.Name(i); name != "components" && name != "children" &&
                                                                name != "template" && name != "set" && name != "about")
                    SetOwnValue(object, name, json[i]);
        });
        ForEach(json["components"], [&](const JsonValue& component) { BuildComponent(object, component); });
        ForEach(json["children"], [&](const JsonValue& child) { BuildChild(object, child); });
    }

    template <class Function>
    void ForEach(const JsonValue& list, Function&& build)
    {
        Attempt([&] {
            if (list.Exists() && !list.IsArray()) throw JsonError(list, "expects a list");
        });
        for (size_t i = 0; list.IsArray() && i < list.Size(); ++i)
            Attempt([&] { build(list[i]); });
    }

    void BuildChild(SceneObject& parent, const JsonValue& json)
    {
        std::unique_ptr<SceneObject> made;
        if (json.Has("template")) {
            made = CopyNested(json["template"]);
        } else {
            made.reset(new SceneObject("object")); // the name, unless the file gives another
            made->m_prototype = true;
        }
        SceneObject& child = parent.Adopt(std::move(made));
        InheritLayer(child, json["layer"].AsText(parent.GetLayer())); // also for the objects of a nested template
        BuildObject(child, json);
        for (size_t i = 0; i + 1 < parent.GetChildCount(); ++i)
            if (parent.GetChild(i).GetName() == child.GetName())
                throw JsonError(json, "a sibling is named " + child.GetName() + " too");
        const JsonValue set = json["set"];
        if (set.Exists() && !set.IsObject()) throw JsonError(set, "expects {\"PATH.m_field\": value}");
        for (size_t i = 0; i < set.Size(); ++i)
            Attempt([&] { SetNested(child, set.Name(i), set[i]); });
    }

    std::unique_ptr<SceneObject> CopyNested(const JsonValue& json)
    {
        std::string name;
        ReadValue(json, name);
        if (!Template::Exists(name)) throw JsonError(json, "there is no template " + name);
        const SceneObject& nested = Template::Get(name);
        if (m_library.unfinished.contains(&nested)) throw JsonError(json, name + " would contain itself");
        std::unique_ptr<SceneObject> copy = nested.Copy(/*asPrototype=*/true);
        // The copy becomes part of this template, and so do its references from the scene's top.
        if (auto inner = m_library.sceneReferences.extract(copy.get()))
            std::ranges::move(inner.mapped(), std::back_inserter(m_library.sceneReferences[&m_root]));
        return copy;
    }

    // Sets the layer of all objects in the tree that are still on the layer "Default".
    static void InheritLayer(SceneObject& object, std::string_view layer)
    {
        if (object.GetLayer() == "Default") object.SetLayer(layer);
        for (size_t i = 0; i < object.GetChildCount(); ++i)
            InheritLayer(object.GetChild(i), layer);
    }

    void BuildComponent(SceneObject& object, const JsonValue& json)
    {
        const std::string name(json["type"].AsText());
        const ComponentType* type = ComponentType::Find(name);
        if (!type) throw JsonError(json, "there is no component class \"" + name + "\"");
        if (type->IsAbstract()) throw JsonError(json, name + " is an abstract class");
        Component* component = object.AddComponent(*type);
        for (size_t i = 0; i < json.Size(); ++i)
            if (json.Name(i) != "type") Attempt([&] { SetField(*component, json.Name(i), json[i]); });
    }

    void SetField(Component& component, std::string_view name, const JsonValue& json)
    {
        if (name == "enabled") {
            ReadValue(json, component.m_enabled);
            return;
        }
        const PublishedField* field = component.GetType().FindField(name);
        if (!field) throw JsonError(json, std::string(component.GetType().name) + " publishes no " + std::string(name));
        m_assignments.push_back({&component, field, json});
    }

    static void SetOwnValue(SceneObject& object, std::string_view name, const JsonValue& json)
    {
        Transform& transform = object.GetTransform();
        if (name == "name") {
            ReadValue(json, object.m_name);
        } else if (name == "tag") {
            ReadValue(json, object.m_tag);
        } else if (name == "layer") {
            ReadValue(json, object.m_layer);
        } else if (name == "active") {
            ReadValue(json, object.m_activeSelf);
        } else if (name == "position") {
            Vector3 position(0);
            ReadValue(json, position);
            transform.SetLocalPosition(position);
        } else if (name == "rotation") { // a single number is the angle in the plane of the screen
            Vector3 degrees(0);
            json.IsNumber() ? ReadValue(json, degrees.z) : ReadValue(json, degrees);
            transform.SetLocalEulerAngles(degrees);
        } else if (name == "scale") {
            Vector3 scale(1);
            if (json.IsNumber())
                scale = Vector3(static_cast<float>(json.AsNumber()));
            else
                ReadValue(json, scale);
            transform.SetLocalScale(scale);
        } else {
            throw JsonError(json, "an object has no \"" + std::string(name) + "\"");
        }
    }

    // `key` is a path with a field or value, such as "icon/plus:Sprite.m_color".
    void SetNested(SceneObject& nested, std::string_view key, const JsonValue& json)
    {
        const size_t dot = key.rfind('.');
        if (dot == std::string_view::npos) throw JsonError(json, "expects \"PATH.m_field\"");
        const std::string_view name = key.substr(dot + 1);
        std::string_view path = key.substr(0, dot);
        std::string_view typeName;
        if (const size_t colon = path.find(':'); colon != std::string_view::npos) {
            typeName = path.substr(colon + 1);
            path = path.substr(0, colon);
        }
        SceneObject* object = path.empty() || path == "." ? &nested : nested.Find(path);
        if (!object) throw JsonError(json, "there is no object " + std::string(path));
        // Looks for a component of the wanted type, or of any type if the key names none, that has the field. "enabled"
        // needs a type, since all components have that value.
        for (const auto& component : object->Components())
            if ((typeName.empty() || component->GetType().name == typeName) &&
                (component->GetType().FindField(name) || (name == "enabled" && !typeName.empty())))
                return SetField(*component, name, json);
        if (!typeName.empty())
            throw JsonError(json, "there is no " + std::string(typeName) + " with a field " + std::string(name));
        SetOwnValue(*object, name, json);
    }

    void Assign(const Assignment& assignment)
    {
        const auto& [component, field, json] = assignment;
        // The assigned value replaces a path from the scene's top that a nested template has given to the same field.
        if (const auto known = m_library.sceneReferences.find(&m_root); known != m_library.sceneReferences.end())
            std::erase_if(known->second, [&](const SceneReference& other) {
                return other.component == component && other.field == field;
            });
        try {
            TreeReferenceFinder finder(m_root, TreeReferenceFinder::Place::InTemplate);
            field->read(finder, json, field->address(*component));
        } catch (const NotInScene&) {
            m_library.sceneReferences[&m_root].push_back({m_path, m_root, component, field, json});
        }
    }

    TemplateLibrary& m_library;
    std::string_view m_path;
    SceneObject& m_root;
    std::vector<Assignment> m_assignments;
};

const SceneObject& Template::Get(std::string_view name)
{
    TemplateLibrary& library = *s_library;
    if (const auto known = library.templates.find(name); known != library.templates.end()) return *known->second;

    // Added before it is filled, so that templates can refer to each other.
    SceneObject& root = *library.templates.emplace(name, new SceneObject(name)).first->second;
    root.m_prototype = true; // never wakes, and is only copied
    const auto file = library.files.find(name);
    if (file == library.files.end()) {
        library.AddFault("there is no template " + std::string(name));
        return root;
    }
    const auto resource = Resources::Load(file->second);
    std::string error = "can't be read";
    const auto json = resource ? JsonValue::Parse(resource->Text(), &error) : std::nullopt;
    if (!json) {
        library.AddFault(file->second + ": " + error);
        return root;
    }
    library.unfinished.insert(&root);
    TemplateFile(library, file->second, root).Build(*json);
    library.unfinished.erase(&root);
    return root;
}

bool Template::Exists(std::string_view name) { return s_library->files.contains(name); }

std::vector<std::string> Template::Names()
{
    std::vector<std::string> names;
    for (const auto& [name, path] : s_library->files)
        names.push_back(name);
    return names;
}

std::vector<std::string> Template::SceneNames()
{
    std::vector<std::string> names;
    for (const std::filesystem::path& path : Resources::List("scenes", ".json"))
        names.push_back(path.stem());
    return names;
}

std::vector<std::string> Template::OfScene(std::string_view scene)
{
    const std::string path = "scenes/" + std::string(scene) + ".json";
    const auto resource = Resources::Load(path);
    std::string error = "there is no such scene";
    const auto json = resource ? JsonValue::Parse(resource->Text(), &error) : std::nullopt;
    if (!json) {
        s_library->AddFault(path + ": " + error);
        return {};
    }
    std::vector<std::string> templates;
    for (size_t i = 0; i < (*json)["templates"].Size(); ++i)
        if (const std::string name((*json)["templates"][i].AsText()); Exists(name))
            templates.push_back(name);
        else
            s_library->AddFault(path + ": there is no template \"" + name + "\"");
    return templates;
}

const std::vector<std::string>& Template::Faults() { return s_library->faults; }

void Template::CopySceneReferences(const SceneObject& original, SceneObject& copy)
{
    TemplateLibrary& library = *s_library;
    const auto found = library.sceneReferences.find(&original);
    if (found == library.sceneReferences.end()) return;
    std::vector<SceneReference> copied = found->second;
    for (SceneReference& reference : copied) { // the tree is being copied, so each original knows its copy
        RedirectToCopies(reference.root);
        RedirectToCopies(reference.component);
    }
    library.sceneReferences[&copy] = std::move(copied);
}

void Template::ResolveSceneReferences(SceneObject& object)
{
    TemplateLibrary& library = *s_library;
    const auto references = library.sceneReferences.extract(&object);
    if (!references) return;
    for (const auto& [file, root, component, field, json] : references.mapped())
        try {
            if (!root || !component) continue;
            TreeReferenceFinder finder(*root, TreeReferenceFinder::Place::InScene);
            field->read(finder, json, field->address(*component));
        } catch (const JsonError& error) {
            library.AddFault(std::string(file) + ": " + error.what());
        }
}
