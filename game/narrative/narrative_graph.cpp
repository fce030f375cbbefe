/*
 * Builds dialogue graphs from JSON and owns their nodes. A list becomes a single chain of nodes,
 * with actors brought in when they first speak; an object becomes a graph of named nodes, made
 * first and linked afterwards. Problems go to the reader, and Read still returns a graph, which
 * may lack a starting node. The nodes hold counted references to each other, so the graph has to
 * cut these when it is destroyed.
 */
#include "game/narrative/narrative_graph.h"

#include "engine/core/value_types.h"
#include "engine/scene/settings_assets.h"
#include "game/narrative/narrative_conditions.h"
#include "game/narrative/narrative_databases.h"
#include "game/narrative/narrative_nodes.h"

#include <set>

DESCRIBE(NarrativeNodeBase)
{
    FIELDS(toNextNode);
}

DESCRIBE(StartingNode)
{
    c.Extends<NarrativeNodeBase>();
}

// Ways may lead in circles, and nodes keep each other.
NarrativeGraph::~NarrativeGraph()
{
    // Without this, nodes in a circle would hold each other and never be freed. The cast to void*
    // gives the address of the whole object, whichever base the reference points to.
    for (const auto& [nodeName, node] : nodes)
        node->GetClass().ClearReferences(dynamic_cast<void*>(node.Get()));
}

Ref<StartingNode> NarrativeGraph::StartingNode() const
{
    // The leading :: is needed, as inside this class the plain name means the method.
    for (const auto& [nodeName, node] : nodes)
        if (auto start = node.As<::StartingNode>())
            return start;
    return nullptr;
}

Ref<NarrativeGraph> NarrativeGraph::OfLine(std::string textKey)
{
    // A list with a single text, so it takes the same path as written content; the key also serves
    // as the graph's name.
    return Read(Json(Json::Array{Json(textKey)}), textKey);
}

Ref<NarrativeGraph> NarrativeGraph::Read(const Json& content, std::string name)
{
    auto graph = New<NarrativeGraph>();
    ValueReader reader;
    reader.subject = graph->name = std::move(name);
    if (content.IsArray())
        graph->ReadLines(content, reader);
    else if (content.IsObject())
        graph->ReadNodes(content);
    else
        reader.Problem(content, "a dialogue is a list of lines, or nodes by name");
    return graph;
}

// Lists of lines

// Who hasn't been there yet comes in with his line.
static void LetIn(DialogueNode& line, std::set<std::string>& present)
{
    const std::string& who = line.speaker.speakingActorId;
    // The test of the type comes first, so only specific actors are noted as present. insert
    // reports false for somebody already there, who then isn't added again.
    if (line.speaker.speakingActorType != SpeakingActorType::SpecificActor || !present.insert(who).second)
        return;
    const auto actor = SettingsAssets::Get<NarrativeActorDatabase>()->FindEntry(who);
    line.actorsToAddOrModify.push_back(
        {who, line.speakerMood, actor ? actor->side : ActorStandingPositions::RightSide});
}

void NarrativeGraph::ReadLines(const Json& lines, ValueReader& reader)
{
    std::set<std::string> present;
    Ref<NarrativeNodeBase> last = New<::StartingNode>();
    nodes.try_emplace("begin", last);
    auto add = [&](const Ref<NarrativeNodeBase>& node)
    {
        // Links the new node behind the last one and names it by the count so far: "begin" is
        // there already, so the first becomes "1". A background takes a number of its own and
        // moves its line to "2".
        last->toNextNode = {node};
        last = node;
        nodes.try_emplace(std::to_string(nodes.size()), node);
    };
    for (const Json& content : lines.Elements())
    {
        // The background gets its own node ahead of the line, so it is already set when the line
        // is entered.
        if (const Json* background = content.Find("background"))
        {
            auto place = New<SetBackgroundEnvironmentNode>();
            place->environmentId = background->AsText();
            add(place);
        }
        auto line = New<DialogueNode>();
        if (content.IsText())
            FromJson(line->dialogueLocHandler, content, reader);
        else
            for (const auto& [field, value] : content.All())
                if (field != "background")
                    ClassOf<DialogueNode>().ReadField(line.Get(), field, value, reader);
        // Those who leave are struck off before LetIn, so that an actor who has left comes in
        // again with his next line.
        if (line->removesAllActors)
            present.clear();
        for (const std::string& leaver : line->actorsToRemove)
            present.erase(leaver);
        LetIn(*line, present);
        add(line);
    }
}

// Nodes by name

// What a port names is another node of the same graph.
class NodeReader : public ValueReader
{
public:
    // Keeps a reference to the map, not a copy, so nodes added after the reader was made are found
    // too.
    explicit NodeReader(const OrderedMap<std::string, Ref<Object>>& nodes) : nodes(nodes) {}

    void Reference(const Json& where, std::function<bool(Object*)> assign, std::string_view wanted) override
    {
        // Two faults are reported alike: a name that isn't in the graph, and a node that assign
        // refuses.
        auto found = nodes.find(where.AsText());
        if (found == nodes.end() || !assign(found->second.Get()))
            Problem(where, Format("'{0}' is no {1} of this dialogue", where.AsText(), wanted));
    }

private:
    const OrderedMap<std::string, Ref<Object>>& nodes;
};

static Ref<Object> MakeNode(const Json& content, ValueReader& reader)
{
    const Json* type = content.Find("type");
    const ClassInfo* found = type ? ClassRegistry::Find(type->AsText()) : nullptr;
    // Conditions are allowed beside nodes, since a fork refers to them by name. Abstract classes
    // are refused because they can't be created.
    const bool fits =
        found && !found->IsAbstract() && (found->Is<NarrativeNodeBase>() || found->Is<ConditionalNodeBase>());
    if (!fits)
        reader.Problem(type ? *type : content, "its \"type\" is no kind of node");
    return fits ? found->Create() : nullptr;
}

void NarrativeGraph::ReadNodes(const Json& members)
{
    NodeReader reader(nodes);
    reader.subject = name;
    // All nodes are made before any field is read, because a port may name a node written further
    // down, as "begin" usually does. A node that couldn't be made is left out, and ports that name
    // it are reported in the second pass.
    for (const auto& [nodeName, content] : members.All())
        if (Ref<Object> node = MakeNode(content, reader))
            nodes.try_emplace(nodeName, node);
    for (const auto& [nodeName, node] : nodes)
        for (const auto& [field, value] : members.Find(nodeName)->All())
            if (field != "type")
                node->GetClass().ReadField(dynamic_cast<void*>(node.Get()), field, value, reader);
}
