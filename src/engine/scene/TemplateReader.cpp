/*
 * Turns an XML document into scene objects in two passes. The constructor queues the outermost
 * elements; each ReadNext takes one from the queue, makes its object, reads its components and
 * queues its children. Values that may point to other objects, and child elements of components,
 * wait in `late` until Finish fills them, when all objects exist. Every value is read within a
 * Scope, which holds the {parameters} and the root that "#" means. Faults are collected as text
 * while reading goes on. The reader owns the objects until Finish hands them out.
 */
#include "engine/scene/TemplateReader.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Record.hpp"
#include "engine/core/TypeText.hpp"
#include "engine/scene/ObjectCopier.hpp"
#include "engine/scene/Template.hpp"

constexpr int MAX_NESTED_USES = 16;   // a snippet may use others, but not itself

struct SnippetFile : Asset {
    pugi::xml_document document;
};
KV_RECORD(SnippetFile, Asset)

static const AssetLoader<SnippetFile> loader({".xml"}, [](const Bytes& file, const std::string&) {
    auto snippet = Ptr<SnippetFile>::Make();
    // load_buffer works on a copy of its own, so the document can outlive `file`.
    const auto result = snippet->document.load_buffer(file.data(), file.size());
    if (!result) throw std::runtime_error(result.description());
    return snippet;
});

static std::string Quoted(std::string_view text) { return '"' + std::string(text) + '"'; }

// Such values may refer to objects that do not exist yet.
static bool MayRefer(eKind kind) {
    // What a list or optional holds is not looked at, so a list of plain numbers waits for Finish
    // as well.
    return kind == eKind::Ref || kind == eKind::List || kind == eKind::Optional || kind == eKind::Ptr ||
           kind == eKind::Record;
}

TemplateReader::TemplateReader(std::string filePath, std::string_view xml) : path(std::move(filePath)) {
    const auto result = document.load_buffer(xml.data(), xml.size());
    // After a parse error nothing is queued: ReadNext gives false at once and Finish an empty
    // list, so only the fault tells the caller.
    if (!result) {
        const auto line = 1 + std::count(xml.begin(), xml.begin() + result.offset, '\n');
        faults.push_back(path + ", line " + std::to_string(line) + ": " + result.description());
        return;
    }
    const pugi::xml_node top = document.document_element();
    if (top.name() != std::string_view("scene")) {
        // Pending, Place and Scope::outer point into `scopes`. It is a deque because growing at
        // its end leaves those pointers valid, which a vector would not.
        pending.push_back({top, nullptr, &scopes.emplace_back()});
        return;
    }
    // Each outermost element of a scene gets a scope of its own, so "#" means its own root first.
    for (const pugi::xml_node node : top.children()) {
        if (node.name() != std::string_view("snippet"))
            pending.push_back({node, nullptr, &scopes.emplace_back()});
    }
    std::reverse(pending.begin(), pending.end());
}

TemplateReader::~TemplateReader() {
    // Finish empties `roots`, so this only destroys objects that were never handed out.
    for (SceneObject* root : roots) root->DestroyNow();
}

bool TemplateReader::ReadNext() {
    if (pending.empty()) return false;
    const Pending next = pending.back();
    pending.pop_back();
    Make(next, 0);
    // Reversed, because the next element is taken from the back. The first child thus comes next,
    // before the siblings of its parent, and children enter their parent in the order of the
    // document.
    pending.insert(pending.end(), children.rbegin(), children.rend());
    children.clear();
    return true;
}

// Makes the object of one element and leaves its children in `children` for ReadNext. `depth`
// grows when the outermost element of a snippet is made, which may itself be a `use`. Gives null
// after a fault; what stands in that element is then not read.
SceneObject* TemplateReader::Make(const Pending& next, int depth) {
    const std::string_view kind = next.node.name();
    if (kind == "use")
        return next.node.attribute("snippet") ? MakeFromSnippet(next, depth) : MakeFromTemplate(next);
    if (kind != "obj") {
        Fault({next.parent, next.scope}, "<" + std::string(kind) + "> is no object");
        return nullptr;
    }
    SceneObject& object = SceneObject::MakeInactive("");
    // These are defaults which ReadObject may overwrite next. The parent's own layer is already
    // final, since its attributes were read before its children were queued. A root is named by
    // the end of the path: "UI/PopupOptions" gives "PopupOptions".
    if (next.parent)
        object.layer = next.parent->layer;
    else
        object.name = path.substr(path.find_last_of("/:") + 1);
    Add(object, next);
    ReadObject(next.node, {&object, next.scope});
    return &object;
}

void TemplateReader::Add(SceneObject& object, const Pending& next) {
    if (next.parent)
        object.transform->Enter(*next.parent->transform);
    else
        roots.push_back(&object);
    // The first object made in a scope is its root, so this must run for an outer object before
    // those below it.
    if (!next.scope->root) next.scope->root = &object;
}

// A snippet of this file hides a packaged one of the same name. Without a slash the folder is UI,
// and npos + 1 is 0, so the whole name is kept: "Tag" is UI/Snippets/Tag.
pugi::xml_node TemplateReader::FindSnippet(const std::string& name) {
    if (const auto own = document.document_element().find_child_by_attribute("snippet", "name", name.c_str()))
        return own;
    const size_t slash = name.rfind('/');   // "Effects/Hit" is Effects/Snippets/Hit
    const std::string folder = slash == name.npos ? "UI" : name.substr(0, slash);
    const auto file = Assets::Load<SnippetFile>(folder + "/Snippets/" + name.substr(slash + 1));
    if (!file) return {};
    // Nodes, and the parameter names taken from them, point into the document of this asset, so it
    // must be held as long as the reader lives.
    snippets.push_back(file);
    return file->document.child("snippet");
}

// A number after steps such as "/2-16", taken from left to right.
static std::string Calculated(const std::string& number, std::string_view steps) {
    float result = std::strtof(number.c_str(), nullptr);
    while (!steps.empty()) {
        // The search starts at 2, behind the operator and one more character, so that a sign may
        // follow: "*-2" is one step. With 300, "/2-16" gives 150 and then 134. No operator binds
        // stronger: "+2*3" makes 36 of 10.
        const size_t end = std::min(steps.find_first_of("+-*/", 2), steps.size());
        const float by = std::strtof(std::string(steps.substr(1, end - 1)).c_str(), nullptr);
        result = steps[0] == '+'   ? result + by
                 : steps[0] == '-' ? result - by
                 : steps[0] == '*' ? result * by
                                   : result / by;
        steps.remove_prefix(end);
    }
    char text[32];
    std::snprintf(text, sizeof text, "%g", double(result));
    return text;
}

// Replaces {name} and {name/2-16} where it is a parameter; game texts hold other braces.
static std::string Expand(std::string_view text,
                          const std::vector<std::pair<std::string_view, std::string>>& parameters) {
    std::string expanded(text);
    for (const auto& [name, value] : parameters) {
        const std::string hole = '{' + std::string(name);
        for (size_t at = 0; (at = expanded.find(hole, at)) != expanded.npos;) {
            const size_t steps = at + hole.size(), end = std::min(expanded.find('}', at), expanded.size());
            // The name must end here: for a parameter `width`, "{width}" and "{width/2}" are
            // meant, while "{widthMax}" stays for another parameter or as plain text.
            const bool isMeant = steps == end || std::string_view("+-*/").find(expanded[steps]) != text.npos;
            if (!isMeant || end == expanded.size()) {
                at = steps;
                continue;
            }
            const std::string filled =
                steps == end ? value
                             : Calculated(value, std::string_view(expanded).substr(steps, end - steps));
            expanded.replace(at, end + 1 - at, filled);
            // Goes on behind the inserted value, so a value that contains its own {name} cannot be
            // replaced forever.
            at += filled.size();
        }
    }
    return expanded;
}

// A snippet is called by its name, while that of a use is the object's.
static bool IsOwnName(std::string_view attribute) { return attribute == "name"; }

SceneObject* TemplateReader::MakeFromSnippet(const Pending& use, int depth) {
    const std::string name = use.node.attribute("snippet").value();
    // At the limit the lookup is skipped, which ends in the same fault as an unknown name.
    const pugi::xml_node snippet = depth < MAX_NESTED_USES ? FindSnippet(name) : pugi::xml_node();
    if (!snippet) {
        Fault({use.parent, use.scope}, "there is no snippet " + name);
        return nullptr;
    }
    Scope& inner = scopes.emplace_back(Scope{use.scope, nullptr, {}});
    // The attributes of the snippet declare its parameters and their defaults, and the use may
    // override each. Both are expanded with the parameters of the surrounding scope, so a nested
    // use can pass on a value: text="{title}".
    for (const pugi::xml_attribute given : snippet.attributes()) {
        if (IsOwnName(given.name())) continue;
        const auto own = use.node.attribute(given.name());
        inner.parameters.emplace_back(given.name(),
                                      Expand((own ? own : given).value(), use.scope->parameters));
    }
    SceneObject* object = Make({snippet.first_child(), use.parent, &inner}, depth + 1);
    if (!object) return nullptr;
    if (object->name.empty()) object->name = name;
    // Make has set the root of the inner scope only. Where the use is the outermost element, "#"
    // in the surrounding scope must mean this object, too.
    if (!use.scope->root) use.scope->root = object;
    // Read after the snippet's own content and in the scope of the use: its name, pose and fields
    // win over those of the snippet, its children follow the snippet's, and its paths start from
    // the surrounding file. The snippet is passed so that parameters are not taken for object
    // attributes.
    ReadObject(use.node, {object, use.scope}, snippet);
    return object;
}

SceneObject* TemplateReader::MakeFromTemplate(const Pending& use) {
    const std::string name = Expand(use.node.attribute("template").value(), use.scope->parameters);
    const auto original = Assets::Load<Template>(name);
    if (!original) {
        Fault({use.parent, use.scope}, "there is no template " + name);
        return nullptr;
    }
    SceneObject& object = ObjectCopier::Copy(original->Root());
    Add(object, use);
    ReadObject(use.node, {&object, use.scope});
    return &object;
}

// Components are read at once, while child objects are only queued. `snippet` is empty except for
// the use of one; then no attribute counts as a parameter.
void TemplateReader::ReadObject(pugi::xml_node node, const Place& place, pugi::xml_node snippet) {
    for (const pugi::xml_attribute attribute : node.attributes()) {
        const std::string_view name = attribute.name();
        const bool isSource =
            node.name() == std::string_view("use") && (name == "snippet" || name == "template");
        const bool isParameter = snippet.attribute(attribute.name()) && !IsOwnName(name);
        if (isSource || isParameter) continue;
        ReadObjectAttribute(place, name, Expand(attribute.value(), place.scope->parameters));
    }
    for (const pugi::xml_node child : node.children()) {
        const std::string_view name = child.name();
        if (name == "obj" || name == "use")
            children.push_back({child, place.object, place.scope});
        else if (name != "snippet")
            ReadComponent(child, {place.object, place.scope, name});
    }
}

// A wrong value is a fault, but the remaining attributes are still read.
void TemplateReader::ReadObjectAttribute(const Place& place, std::string_view name, const std::string& text) {
    SceneObject& object = *place.object;
    bool ok = true;
    if (name == "name")
        object.name = text;
    else if (name == "layer")
        ok = (object.layer = LayerNamed(text)) >= 0;
    else if (name == "active")
        ok = ParseValue(text, object.active);
    else if (name == "pos")
        ok = ParseValue(text, object.transform->localPosition);
    else if (name == "rot")
        ok = ParseValue(text, object.transform->localRotation);
    else if (name == "scale")
        ok = ParseValue(text, object.transform->localScale);
    else
        Fault(place, "unknown attribute " + std::string(name));
    if (!ok) Fault(place, Quoted(text) + " is no value of " + std::string(name));
}

void TemplateReader::ReadComponent(pugi::xml_node node, const Place& place) {
    const TypeInfo* type = TypeInfo::Find(place.component);
    if (!type || !type->make || !type->IsA(TypeOf<Component>())) {
        Fault(place, "there is no such component");
        return;
    }
    // A `use` changes what came with the object.
    Component* component =
        node.parent().name() == std::string_view("use") ? place.object->Find(*type) : nullptr;
    // An object has its Transform from the start, so <Transform> sets that one instead of adding a
    // second.
    if (type == &TypeOf<Transform>()) component = place.object->transform.Get();
    if (!component) component = &place.object->AddComponent(*type);
    ReadFields(place, node, *type, component);
}

// Fills a record from the attributes and child elements that are named like its fields. `type`
// must describe what `record` points to, because the fields are located through it. `place` is a
// copy, so the field names set here do not reach the caller.
void TemplateReader::ReadFields(Place place, pugi::xml_node element, const TypeInfo& type, void* record) {
    const auto find = [&](std::string_view name) {
        place.field = name;
        const Field* field = type.FindField(name);
        if (field && !field->Has(NotSaved)) return field;
        Fault(place, "there is no such field");
        return static_cast<const Field*>(nullptr);
    };
    for (const pugi::xml_attribute attribute : element.attributes()) {
        const Field* field = find(attribute.name());
        if (!field) continue;
        std::string text = Expand(attribute.value(), place.scope->parameters);
        // Plain values are written now. The others keep the address of their field, so the record
        // must stay where it is until Finish.
        if (isLinking || !MayRefer(field->type().kind))
            ReadText(place, field->type(), field->In(record), text);
        else
            late.push_back({place, &field->type(), field->In(record), {}, std::move(text)});
    }
    for (const pugi::xml_node child : element.children()) {
        const Field* field = find(child.name());
        if (!field) continue;
        if (isLinking)
            ReadElement(place, child, field->type(), field->In(record));
        else
            late.push_back({place, &field->type(), field->In(record), child, {}});
    }
}

// Lists have their entries as children, records their fields as attributes and children, others a text.
void TemplateReader::ReadElement(const Place& place, pugi::xml_node element, const TypeInfo& type,
                                 void* value) {
    const bool hasFields = type.kind == eKind::Record || type.kind == eKind::Ptr;
    // An element without attributes whose first child is no element is a text, such as
    // <item>ui_low</item>. An empty one is an empty text, except for records and pointers: there
    // it means a record with its defaults.
    const bool isText = !element.first_attribute() && element.first_child().type() != pugi::node_element &&
                        !(hasFields && !element.first_child());
    if (isText) {
        ReadText(place, type, value, Expand(element.child_value(), place.scope->parameters));
    } else if (type.kind == eKind::List) {
        size_t size = 0;
        for (const pugi::xml_node entry : element.children()) {
            // Grows by one and fills that entry before growing again, since growth may move the
            // entries. This works because ReadElement runs only while linking, when no address is
            // kept for later.
            type.list->resize(value, size + 1);
            ReadElement(place, entry, type.element(), type.list->at(value, size++));
        }
    } else if (type.kind == eKind::Optional) {
        type.list->resize(value, 1);
        ReadElement(place, element, type.element(), type.list->at(value, 0));
    } else if (type.kind == eKind::Ptr) {
        // The element may name a class derived from the declared one, which is then made. Any
        // other name, such as that of the field, stands for the declared class, and that must be
        // one that can be made.
        const TypeInfo* named = TypeInfo::Find(element.name());
        const TypeInfo& made = named && named->IsA(type.element()) ? *named : type.element();
        if (!made.make) {
            Fault(place, "an entry needs the name of its class");
            return;
        }
        const auto record = made.MakeShared();
        ReadFields(place, element, made, record.get());
        type.ptr->set(value, record);
    } else {
        ReadFields(place, element, type, value);
    }
}

void TemplateReader::ReadText(const Place& place, const TypeInfo& type, void* value, std::string_view text) {
    // Passed to ParseValue to resolve paths. For a component type, the path leads to the object
    // and the component is looked up on it; an object without it counts as not found.
    const ReferenceFinder finder = [&](std::string_view to, const TypeInfo& wanted) -> Object* {
        SceneObject* object = FindObject(place, to);
        return !object || wanted.IsA(TypeOf<SceneObject>()) ? static_cast<Object*>(object)
                                                            : object->Find(wanted);
    };
    if (ParseValue(text, type, value, &finder)) return;
    const bool isNamed = type.kind == eKind::Asset || type.kind == eKind::Ref;
    std::string name(isNamed ? type.element().name : type.name);
    if (type.kind == eKind::List)
        name += " of " +
                std::string(type.element().element ? type.element().element().name : type.element().name);
    Fault(place, isNamed ? "there is no " + name + ' ' + Quoted(text) : Quoted(text) + " is no " + name);
}

SceneObject* TemplateReader::FindObject(const Place& place, std::string_view to) const {
    if (to.starts_with('#')) {
        to.remove_prefix(1);
        // Tries the innermost scope first and then those around it, so a snippet can reach objects
        // of the file that uses it, but its own come first.
        for (const Scope* scope = place.scope; scope; scope = scope->outer) {
            if (to.empty()) return scope->root;
            if (const auto found = scope->root->transform->Find(to)) return found->object.Get();
        }
        // Then the path may begin with the name of an outermost object: "#Hud/Bar" is Bar below
        // the root Hud. The first root of that name decides, even if the rest is not found there.
        const size_t slash = std::min(to.find('/'), to.size());
        for (SceneObject* root : roots) {
            if (root->name != to.substr(0, slash)) continue;
            if (slash == to.size()) return root;
            const auto found = root->transform->Find(to.substr(slash + 1));
            return found ? found->object.Get() : nullptr;
        }
        return nullptr;
    }
    Transform* from = place.object->transform.Get();
    while (from && (to == "." || to == ".." || to.starts_with("./") || to.starts_with("../"))) {
        if (to.starts_with("..")) from = from->parent;
        // Removes one step and its slash: "../Icon" leaves "Icon", and ".." leaves nothing, which
        // means the object reached. A step above the root makes `from` null and so finds nothing.
        to.remove_prefix(std::min(to.find('/'), to.size() - 1) + 1);
    }
    if (from && !to.empty()) from = from->Find(to).Get();
    return from ? from->object.Get() : nullptr;
}

std::vector<SceneObject*> TemplateReader::Finish() {
    while (ReadNext()) continue;
    // From here on ReadFields writes at once. Otherwise it would append to `late` while the loop
    // below walks through it.
    isLinking = true;
    // In the order of reading, so what a use sets comes after the snippet's value for the same
    // field.
    for (const Late& l : late) {
        if (l.element)
            ReadElement(l.place, l.element, *l.type, l.value);
        else
            ReadText(l.place, *l.type, l.value, l.text);
    }
    // Only now, since FindObject searches `roots` while linking.
    return std::exchange(roots, {});
}

// "UI/PopupOptions: Window/Title: Label.fontSize: ..."
void TemplateReader::Fault(const Place& place, const std::string& text) {
    std::string objects;
    // Stops below the root, as `path` already stands for it.
    for (const Transform* t = place.object ? place.object->transform.Get() : nullptr; t && t->parent;
         t = t->parent)
        objects = t->object->name + (objects.empty() ? "" : "/") + objects;
    std::string line = path;
    if (!objects.empty()) line += ": " + objects;
    if (!place.component.empty()) line.append(": ").append(place.component);
    if (!place.field.empty()) line.append(".").append(place.field);
    faults.push_back(line + ": " + text);
}
