/*
 * Tries out all template files and counts their faults. Each file is built into a tree, whose
 * components report their own faults and have their bound fields tested; the tree is then
 * destroyed. After that the known classes are searched for bound ones that no tree contained. The
 * files must come first, because the class check uses the templates and classes gathered from
 * them.
 */
#include "engine/scene/TemplateCheck.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Log.hpp"
#include "engine/scene/Binding.hpp"
#include "engine/scene/ObjectCopier.hpp"
#include "engine/scene/Template.hpp"
#include "engine/scene/TemplateReader.hpp"
#include <filesystem>
#include <set>

class TemplateCheck {
public:
    int Run() {
        for (const std::string& path : Paths()) CheckFile(path);
        for (const TypeInfo* type = TypeInfo::First(); type; type = type->next) CheckClass(*type);
        return faults;
    }

private:
    static std::vector<std::string> Paths() {
        namespace fs = std::filesystem;
        std::vector<std::string> paths;
        const fs::path folder = Files::ResourceFolder();
        std::error_code none;   // a missing folder holds no templates
        for (const fs::directory_entry& file : fs::recursive_directory_iterator(folder, none)) {
            if (file.path().extension() != ".xml") continue;
            // "UI/PopupOptions.xml" below the folder becomes "UI/PopupOptions", the form that
            // Assets::Load takes.
            paths.push_back(file.path().lexically_relative(folder).replace_extension().generic_string());
        }
        // The order of the file system varies; sorted, the reports come in the same order
        // everywhere.
        std::sort(paths.begin(), paths.end());
        return paths;
    }

    void Report(const std::string& fault) {
        Log::Error(fault);
        ++faults;
    }

    void CheckFile(const std::string& path) {
        // "UI/Snippets/Row" is tried as the snippet "UI/Row": the part before the folder and the
        // last name.
        if (const size_t snippets = path.find("/Snippets/"); snippets != path.npos) {
            // With its own values.
            CheckText(path,
                      "<use snippet=\"" + path.substr(0, snippets) + path.substr(path.rfind('/')) + "\"/>");
        } else if (path.starts_with("Scenes/")) {
            // Read directly, since the template loader gives nothing for a file with several
            // roots.
            CheckText(path, Files::ReadText(Files::ResourceFolder() + '/' + path + ".xml"));
        } else if (const auto original = Assets::Load<Template>(path)) {
            templates.push_back(original);
            faults += original->faults;   // they are in the log already
            // A copy, because the check binds fields and destroys the tree, while the original is
            // kept for the class check.
            CheckTree(path, ObjectCopier::Copy(original->Root()));
        } else {
            ++faults;
        }
    }

    void CheckText(const std::string& path, const std::string& xml) {
        TemplateReader reader(path, xml);
        const auto roots = reader.Finish();
        for (const std::string& fault : reader.Faults()) Report(fault);
        for (SceneObject* root : roots) CheckTree(path, *root);
    }

    void CheckTree(const std::string& path, SceneObject& root) {
        root.ForEachBelow(true, [&](Component& component) {
            std::vector<std::string> found;
            component.FindFaults(found);
            for (const std::string& fault : found) {
                const std::string line = component.object->name + ": " + fault;
                // The path is not part of the key: the same fault on an object of the same name is
                // reported for the first file alone.
                if (known.insert(line).second) Report(path + ": " + line);   // others may hold a copy of it
            }
            CheckBinding(path, *component.object, component);
        });
        root.DestroyNow();
        // Frees each tree before the next file instead of gathering them all.
        Object::FreeKilled();
    }

    // Children are looked for below root: a component's own object, or the copied template for any
    // other class.
    void CheckBinding(const std::string& path, SceneObject& root, Object& self) {
        const TypeInfo& type = self.Type();
        bool isBound = false;
        for (const TypeInfo* t = &type; t; t = t->base) {
            // Bases count as met too, so a base class needs no template of its own once a derived
            // component was seen.
            held.insert(t);
            for (const Field& field : t->fields) {
                const std::string_view child = BoundChild(field);
                if (child.empty()) continue;
                // Binds once, at the first bound field, and not at all for classes without one. A
                // field still empty afterwards has found no fitting child.
                if (!std::exchange(isBound, true)) BindChildren(root, self);
                if (field.type().ref->get(field.In(&self))) continue;
                const std::string line = std::string(type.name) + " needs " + std::string(child) +
                                         " with a " + std::string(field.type().element().name);
                if (known.insert(line).second) Report(path + ": " + line);
            }
        }
    }

    // Components have been met in the templates. Other classes are bound to the one of their name.
    void CheckClass(const TypeInfo& type) {
        const bool isBound = std::any_of(type.fields.begin(), type.fields.end(),
                                         [](auto& f) { return !BoundChild(f).empty(); });
        // Classes that cannot be made, such as abstract ones, are passed over.
        if (!isBound || held.contains(&type) || !type.make) return;
        const auto own = std::find_if(templates.begin(), templates.end(), [&](auto& t) {
            // The slash makes the whole last name count: "UI/BigPopup" does not serve a class
            // Popup.
            return t->Path().ends_with("/" + std::string(type.name));
        });
        // A component that no tree contained is a fault even if some template bears its name.
        if (type.IsA(TypeOf<Component>()) || own == templates.end()) {
            Report("There is no template with a " + std::string(type.name));
            return;
        }
        SceneObject& root = ObjectCopier::Copy((*own)->Root());
        Object& self = *type.MakeObject();
        CheckBinding((*own)->Path(), root, self);
        // It is not part of the tree, so destroying the root would not reach it.
        self.Kill();
        root.DestroyNow();
    }

    std::vector<Ptr<Template>> templates;
    std::set<const TypeInfo*> held;   // classes of components that some template has
    std::set<std::string> known;
    int faults = 0;
};

int CheckTemplates() { return TemplateCheck().Run(); }
