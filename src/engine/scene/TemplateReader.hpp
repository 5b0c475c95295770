#pragma once
#include "engine/core/Asset.hpp"
#include "engine/scene/SceneObject.hpp"
#include <deque>
#include <pugixml.hpp>

struct SnippetFile;

// Makes scene objects from XML, outside any scene:
//
//   <obj name="CmpLink" layer="UI">
//     <Widget width="300" height="40"/> <KivButton bulgeOnClick="1"/>
//     <obj name="Address" pos="0 2"> <Label fontSize="24"/> <KivLabel/> </obj>
//     <use snippet="Tag" name="notif" pos="140 20" token="ui_common_new"/>
//   </obj>
//
// obj      an object: name, layer (else that of its parent), active, pos, rot, scale. In it stand its components,
//          which begin with a capital, and its children.
// use      an object from elsewhere: template="PATH", or snippet="NAME" with values for its {parameters}, which may
//          also be calculated with: {width/2-16}. What stands in it is set on or added to that object.
// snippet  <snippet text="default"><obj .../></snippet>, in the outermost element of the same file with a name,
//          or alone in UI/Snippets/NAME.xml
//
// The attributes of a component are its fields; TypeText.hpp shows their values. Lists and records may also
// be child elements, named as the field; the entries of a list then have any name, or that of their class:
//
//   <PopupList> <items> <item>ui_low</item> <item>ui_high</item> </items> </PopupList>
//
// References are paths: "#" is the outermost object of the file or snippet, "#Bar/Icon" lies below it, and ".",
// "..", "../Icon", "Icon" start at the object itself. In scene files "#" also finds the other outermost objects.
class TemplateReader {
public:
    TemplateReader(std::string path, std::string_view xml);   // the path is for messages, and names the root
    ~TemplateReader();

    bool ReadNext();   // makes one more object; false when there was none left

    // Fills what refers to other objects. The outermost ones belong to the caller from now on.
    std::vector<SceneObject*> Finish();

    const std::vector<std::string>& Faults() const { return faults; }

private:
    // What paths and {parameters} mean within a file, or within one use of a snippet.
    struct Scope {
        const Scope* outer = nullptr;
        SceneObject* root = nullptr;
        std::vector<std::pair<std::string_view, std::string>> parameters;
    };
    struct Pending {
        pugi::xml_node node;
        SceneObject* parent;
        Scope* scope;
    };
    // Where a value stands, for messages and paths.
    struct Place {
        SceneObject* object;
        Scope* scope;
        std::string_view component = {}, field = {};
    };
    struct Late {
        Place place;
        const TypeInfo* type;
        void* value;
        pugi::xml_node element;   // or, without one, the text
        std::string text;
    };

    SceneObject* Make(const Pending& next, int depth);
    SceneObject* MakeFromSnippet(const Pending& use, int depth);
    SceneObject* MakeFromTemplate(const Pending& use);
    pugi::xml_node FindSnippet(const std::string& name);
    void Add(SceneObject& object, const Pending& next);
    void ReadObject(pugi::xml_node node, const Place& place, pugi::xml_node snippet = {});
    void ReadObjectAttribute(const Place& place, std::string_view name, const std::string& text);
    void ReadComponent(pugi::xml_node node, const Place& place);
    void ReadFields(Place place, pugi::xml_node element, const TypeInfo& type, void* record);
    void ReadElement(const Place& place, pugi::xml_node element, const TypeInfo& type, void* value);
    void ReadText(const Place& place, const TypeInfo& type, void* value, std::string_view text);
    SceneObject* FindObject(const Place& place, std::string_view path) const;
    void Fault(const Place& place, const std::string& text);

    const std::string path;
    pugi::xml_document document;
    std::vector<Ptr<SnippetFile>> snippets;   // their elements are in use
    std::deque<Scope> scopes;
    std::vector<Pending> pending;    // the next one is the last
    std::vector<Pending> children;   // of the object that is being made
    std::vector<Late> late;
    bool isLinking = false;
    std::vector<SceneObject*> roots;
    std::vector<std::string> faults;
};
