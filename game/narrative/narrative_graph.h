#pragma once

#include "engine/core/class_info.h"
#include "engine/core/ordered_map.h"

class NarrativeNodeBase;
using NarrativeNodes = std::vector<Ref<NarrativeNodeBase>>;

// A place on the way through a dialogue: a line, an effect, a fork. It is shared by all plays of its graph.
class NarrativeNodeBase : public Object
{
public:
    static void Describe(Class<NarrativeNodeBase>& c);

    NarrativeNodes toNextNode;

    virtual void InitialiseNode() {} // the first time that a dialogue comes here
    virtual void ResolveNode() {}    // when the dialogue goes on: this is where it takes effect
    virtual NarrativeNodes GetNextNodes() const { return toNextNode; }
    // Asked after ResolveNode: the dialogue comes back here once the way that begins here is over.
    virtual bool FallbackToThisNodeWhenDialogueIsOver() const { return false; }
};

// Where each dialogue begins.
class StartingNode : public NarrativeNodeBase
{
public:
    static void Describe(Class<StartingNode>& c);
};

// A dialogue, as content writes it. Most are plain lists of lines. Whoever speaks first comes in with his line:
//
//     [
//         { "speaker": "Fontaine", "text": "Fontaine_Rent" },
//         { "speaker": "Tino", "mood": "Smug", "text": "Tino_SpentIt" },
//         { "leave": ["Fontaine"], "background": "office", "speaker": "Tino", "text": "Tino_AtLast" },
//         "Post_Headline"                                         // the narrator
//     ]
//
// Where it forks, nodes are written out by name, with the fields of their classes:
//
//     {
//         "begin": { "type": "StartingNode", "toNextNode": ["rich?"] },
//         "rich?": { "type": "NarrativeBranchNode", "inputResultNode": "hasCoin", "toNextNode": ["thanks"] },
//         "hasCoin": { "type": "HasItemInInventoryConditionalNode", "itemId": "coin" },
//         "thanks": { "type": "DialogueNode", "speaker": "Fontaine", "text": "Fontaine_Thanks" }
//     }
class NarrativeGraph : public Object
{
public:
    ~NarrativeGraph() override;

    // Faults are logged with file and line, and left out.
    static Ref<NarrativeGraph> Read(const Json& content, std::string name);
    static Ref<NarrativeGraph> OfLine(std::string textKey); // the narrator says one thing

    const std::string& GraphName() const { return name; }
    int NodesCount() const { return int(nodes.size()); }
    Ref<::StartingNode> StartingNode() const; // none where content has forgotten it
    template <class T>
    Ref<T> Node(std::string_view nodeName) const
    {
        auto found = nodes.find(nodeName);
        return found == nodes.end() ? nullptr : found->second.template As<T>();
    }

private:
    void ReadLines(const Json& lines, ValueReader& reader);
    void ReadNodes(const Json& members);

    std::string name;
    OrderedMap<std::string, Ref<Object>> nodes; // and the conditions that some of them ask
};
