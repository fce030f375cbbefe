/*
 * Plays narrative graphs through a NarrativeController and checks which lines are heard, which
 * exits are fired and how a dialogue box shows a line. Graph turns shorthand JSON into a graph,
 * Play hands it to the controller and runs the frame loop, and Listener, which sits below the
 * controller in place of a real screen, collects the words. Exits arrive through the event manager
 * in OnExit. Later tests leave the controller aside: they walk from the starting node to the lines
 * themselves and give them to NarrativeActors or to a box. Save data, events, settings and
 * language outlive a single test, so they are set anew or put back around each use.
 */
#include "engine/core/content.h"
#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/settings_assets.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "game/framework/events/event_manager.h"
#include "game/narrative/narrative_controller.h"
#include "game/narrative/narrative_databases.h"
#include "game/narrative/narrative_dialogue_box.h"
#include "game/narrative/narrative_screen_handler.h"
#include "game/state/save_game_service.h"
#include "game/ui/texts/loc_manager.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"
#include "tests/framework/make_object.h"

#include <gtest/gtest.h>
#include <regex>
#include <sstream>

using NarrativeEvents::ExitReason;

// Writes down the lines that it is shown, and is ready for the next one unless it is told to wait.
class Listener : public NarrativeScreenHandlerBase
{
public:
    static void Describe(Class<Listener>& c);

    // The cast gives null for every node that is not a DialogueNode, and null becomes false.
    // Branches, flags and item nodes therefore leave no trace in heard; tests see them only by the
    // lines that follow.
    bool CanEnterScreenHandler(const NarrativeNodeBase& node) const override
    {
        return dynamic_cast<const DialogueNode*>(&node);
    }
    bool IsReadyToMoveOn() const override { return isReady; }
    // Each node in NodesToResolve must be a DialogueNode, which CanEnterScreenHandler has made
    // sure of. Several nodes may come at once, as when two ways lead from one node, and they are
    // heard in their order here.
    void StartHandler() override
    {
        for (const auto& node : NodesToResolve)
            Hear(node.As<DialogueNode>()->dialogueLocHandler.GetStringToDisplay());
    }
    // The word is added before the throw, so a line that fails is still found in heard: "well" and
    // then "oops" give "well oops". A space is put only between words, so the expected texts have
    // none at their ends.
    void Hear(const std::string& line)
    {
        heard += (heard.empty() ? "" : " ") + line;
        if (line == "oops")
            throw InvalidOperationError("a broken line");
    }

    std::string heard;
    // While this is false the controller stays at the line it has reached, which lets a test
    // interrupt or leave a dialogue that would otherwise run to its end.
    bool isReady = true;
};

// The fixture's panel asks for a Listener by name in its JSON, and the controller deals with it as
// a NarrativeScreenHandlerBase, hence the base named here.
DESCRIBE(Listener)
{
    c.Extends<NarrativeScreenHandlerBase>();
}

class NarrativeGraphTest : public testing::Test
{
protected:
    // The members, the panel among them, are built before this body runs. Init comes before
    // Listen, so that OnExit is registered with the fresh event manager, and the controller is
    // initialised last.
    NarrativeGraphTest()
    {
        SaveGameService::ReplaceSaveData({});
        EventManager::Init();
        EventManager::Listen<NarrativeEvents::NarrativeSceneExited>({this, &NarrativeGraphTest::OnExit});
        controller->Initialise();
    }
    // OnExit is registered with a pointer to this fixture, so the event manager is set up anew
    // while the members still exist. Tests also write into the databases that SettingsAssets hands
    // out; clearing the cache keeps those changes from the next test.
    ~NarrativeGraphTest() override
    {
        EventManager::Init();
        SettingsAssets::ClearCache();
    }

    // Scene and reason become one text, such as "graph DialogueFinished", so that a whole row of
    // exits can be compared at once. An exit without a scene is written as "none".
    void OnExit(const NarrativeEvents::NarrativeSceneExited& exited)
    {
        exits.push_back((exited.dialogueScene ? exited.dialogueScene->GraphName() : "none") + " " +
                        ToText(exited.exitReason));
    }

    // Lines are plain words here: say "hello" stands for a node's or a line's fields.
    static Ref<NarrativeGraph> Graph(std::string json, const std::string& name = "graph")
    {
        // Each turn replaces the first shorthand left, and the loop ends because the replacement
        // holds none. With say "hello" at 0, the word begins at 5, the closing quote is at 10, and
        // 11 characters are replaced. A word can't contain a double quote, since the first one
        // ends it.
        for (size_t at; (at = json.find("say \"")) != std::string::npos;)
        {
            const size_t end = json.find('"', at + 5);
            const std::string word = json.substr(at + 5, end - at - 5);
            // No line break is added or removed, so line numbers in messages about the JSON still
            // fit the text in the test.
            json.replace(at, end + 1 - at, R"("text": { "selfDefinedStringValue": ")" + word + "\" }");
        }
        return NarrativeGraph::Read(Json::Parse(json, name, JsonStyle::Content), name);
    }

    // The first line is heard within SetDialogueScene, before the loop runs, so heard has to be
    // cleared ahead of it. Half a second is then enough for these short graphs to end, unless the
    // listener isn't ready. The list of exits is not cleared here.
    std::string Play(const Ref<NarrativeGraph>& graph, ExitAnytimeSettings settings = {true, true})
    {
        listener->heard.clear();
        controller->SetDialogueScene(graph, nullptr, settings);
        loop.Run(0.5);
        return listener->heard;
    }

    FrameLoop loop;
    World world;
    Log::Capture log;
    // Declared after log, so that messages from building the panel are captured too, and before
    // controller and listener, whose initialisers search it.
    SceneObject& panel = MakeObject(R"({ "NarrativeController": {}, "children": { "Screen": { "Listener": {} } } })");
    Ref<NarrativeController> controller = &panel.Need<NarrativeController>();
    Ref<Listener> listener = panel.FindInChildren<Listener>();
    // Grows over all plays of one test; a test that wants to count from zero clears it.
    std::vector<std::string> exits;
};

TEST_F(NarrativeGraphTest, GoesItsWay)
{
    // Filled before the graphs are read, so that the ids which the cases use are already known by
    // then.
    SettingsAssets::Get<NarrativeEventsDatabase>()->narrativeEvents = {"met"};
    SettingsAssets::Get<NarrativeItemsDatabase>()->narrativeItems = {{.itemId = "hat"},
                                                                     {.itemId = "coin", .itemType = "Money"}};

    struct Case
    {
        const char* name;
        const char* graph;
        const char* heard;
    };
    // Some expected texts need a trace. In the flag case "met" is true and "gone" is false, so
    // "differs" is true and the fork says "again". In the sequence the selected Choice02 goes
    // first, then Choice01 with both its lines; Choice03 is passed over because its condition is
    // false, and only then comes "end". Where two ways meet, "end" is heard once, after both. A
    // branch without a condition takes toNextNode.
    const Case cases[] = {
        {"a list of lines", R"([{ say "hello" }, { say "boss" }])", "hello boss"},
        {"two ways that meet again", R"({
            "begin": { "type": "StartingNode", "toNextNode": ["left", "right"] },
            "left": { "type": "DialogueNode", say "left", "toNextNode": ["end"] },
            "right": { "type": "DialogueNode", say "right", "toNextNode": ["end"] },
            "end": { "type": "DialogueNode", say "end" }
        })",
         "left right end"},
        {"an item that he gets on the way", R"({
            "begin": { "type": "StartingNode", "toNextNode": ["poor?"] },
            "poor?": { "type": "NarrativeBranchNode", "inputResultNode": "two coins",
                       "toNextNode": ["rich"], "connectionWhenFalse": ["poor"] },
            "two coins": { "type": "HasItemInInventoryConditionalNode", "itemId": "coin", "requiredItemsCount": 2 },
            "poor": { "type": "DialogueNode", say "poor", "toNextNode": ["gift"] },
            "gift": { "type": "AddOrRemoveItemNode", "itemId": "coin", "numberOfItemsToModify": 3, "toNextNode": ["theft"] },
            "theft": { "type": "AddOrRemoveItemNode", "itemId": "coin", "addOrRemove": "Remove", "toNextNode": ["poor?"] },
            "rich": { "type": "DialogueNode", say "rich", "toNextNode": ["robbed"] },
            "robbed": { "type": "AddOrRemoveItemNode", "itemId": "coin", "numberOfItemsToModify": 9, "addOrRemove": "Remove" }
        })",
         "poor rich"},
        {"a flag, and conditions of others", R"({
            "begin": { "type": "StartingNode", "toNextNode": ["remember"] },
            "remember": { "type": "SetEventFlagNode", "eventFlagId": "met", "toNextNode": ["fork"] },
            "fork": { "type": "NarrativeBranchNode", "inputResultNode": "both", "toNextNode": ["yes"] },
            "both": { "type": "ConditionalAndNode", "input1": "met", "input2": "differs" },
            "differs": { "type": "ConditionalNotEqualNode", "input1": "met", "input2": "gone" },
            "met": { "type": "EventFlagConditionalNode", "eventFlagId": "met" },
            "gone": { "type": "EventFlagConditionalNode", "eventFlagId": "met", "eventFlagCheckType": "IsEventOff" },
            "yes": { "type": "DialogueNode", say "again" }
        })",
         "again"},
        {"a branch without a condition", R"({
            "begin": { "type": "StartingNode", "toNextNode": ["fork"] },
            "fork": { "type": "NarrativeBranchNode", "toNextNode": ["yes"], "connectionWhenFalse": ["no"] },
            "yes": { "type": "DialogueNode", say "yes" },
            "no": { "type": "DialogueNode", say "no" }
        })",
         "yes"},
        {"a sequence of which nobody chooses", R"({
            "begin": { "type": "StartingNode", "toNextNode": ["ask"] },
            "ask": { "type": "UnorderedSequenceNode", "selectedChoice": "Choice02", "choices": {
                "Choice01": { "locHandler": { "selfDefinedStringValue": "1" }, "output": ["one"] },
                "Choice02": { "locHandler": { "selfDefinedStringValue": "2" }, "output": ["two"] },
                "Choice03": { "locHandler": { "selfDefinedStringValue": "3" }, "conditionalInput": "never", "output": ["three"] }
            }, "whenFinishedAllSelectionsOutput": ["end"] },
            "never": { "type": "ConditionalFalseNode" },
            "one": { "type": "DialogueNode", say "one", "toNextNode": ["more"] },
            "more": { "type": "DialogueNode", say "more" },
            "two": { "type": "DialogueNode", say "two" },
            "three": { "type": "DialogueNode", say "three" },
            "end": { "type": "DialogueNode", say "end" }
        })",
         "two one more end"},
        {"a sequence without anything to choose", R"({
            "begin": { "type": "StartingNode", "toNextNode": ["ask"] },
            "ask": { "type": "UnorderedSequenceNode", "whenFinishedAllSelectionsOutput": ["end"] },
            "end": { "type": "DialogueNode", say "end" }
        })",
         "end"},
        {"clothes that he chooses, and wears", R"({
            "begin": { "type": "StartingNode", "toNextNode": ["choose"] },
            "choose": { "type": "MultipleChoiceItemNode", "choices": { "Choice01": { "itemId": "hat", "output": ["fork"] } } },
            "fork": { "type": "NarrativeBranchNode", "inputResultNode": "hat", "toNextNode": ["nice"] },
            "hat": { "type": "WearingClothingConditionalNode", "clothingItemId": "hat" },
            "nice": { "type": "DialogueNode", say "nice" }
        })",
         "nice"},
    };
    for (const Case& each : cases)
    {
        const Ref<NarrativeGraph> graph = Graph(each.graph);
        // The save data stays between the two plays, and the same graph must still sound the same.
        // In the coin case "robbed" asks for 9 coins when he has 3 at most. The count must stop at
        // zero: from minus 6 or lower a gift of 3 would not reach the 2 that are needed, and
        // "poor" would be heard again.
        for (const char* time : {"first", "second"})
        {
            EXPECT_EQ(Play(graph), each.heard) << each.name << ", the " << time << " time";
            // Comparing the whole list also catches a second exit for the same play.
            EXPECT_EQ(exits, std::vector<std::string>{"graph DialogueFinished"}) << each.name;
            exits.clear();
        }
    }
    EXPECT_EQ(log.Errors(), "");
}

// Whoever has asked for a dialogue waits for its end.
TEST_F(NarrativeGraphTest, EveryWayOutIsAnExit)
{
    using Exits = std::vector<std::string>;
    // The failing line ends the dialogue, so "never" is not heard, yet the exit has the same
    // reason as a normal end.
    EXPECT_EQ(Play(Graph(R"([{ say "well" }, { say "oops" }, { say "never" }])")), "well oops");
    EXPECT_EQ(exits, Exits{"graph DialogueFinished"}) << "a line failed";
    exits.clear();

    // A graph without a starting node and no graph at all both end at once, each with its own
    // exit, and nobody is left waiting.
    Play(Graph(R"({ "alone": { "type": "DialogueNode", say "never" } })"));
    Play(nullptr);
    EXPECT_EQ(exits, (Exits{"graph DialogueFinished", "none DialogueFinished"})) << "there is no beginning";
    exits.clear();

    // With a listener that isn't ready, the first dialogue is still open when the second comes, so
    // it is the first that is interrupted. The second has no exit yet at the check that follows.
    listener->isReady = false;
    Play(Graph(R"([{ say "first" }])", "first"));
    Play(Graph(R"([{ say "second" }])", "second"));
    EXPECT_EQ(exits, Exits{"first Interrupted"});
    // Two requests to leave come one after the other, and together they may give only one
    // UserExit.
    controller->GoBack();
    controller->UI_ExitNarrativeScene();
    loop.Run(0.5);
    EXPECT_EQ(exits, (Exits{"first Interrupted", "second UserExit"})) << "once";
}

TEST_F(NarrativeGraphTest, ADialogueThatWasLeftGoesOnOrBeginsAnew)
{
    const Ref<NarrativeGraph> graph = Graph(R"([{ say "one" }, { say "two" }, { say "three" }])");
    // Only the permission to leave is set here, while Play on its own sets both settings. With
    // these, a dialogue that was left is taken up again.
    const ExitAnytimeSettings kept{.isAllowedToExitAtAnytime = true};
    // SetDialogueScene brings "one" and a single frame brings "two"; running longer before GoBack
    // would reach "three". The half second afterwards shows that the dialogue rests, although it
    // still counts as active for this graph and no owner.
    auto leaveAtTheSecondLine = [&]
    {
        listener->heard.clear();
        controller->SetDialogueScene(graph, nullptr, kept);
        loop.Step(1.0 / 60);
        controller->GoBack();
        loop.Run(0.5);
        EXPECT_EQ(listener->heard, "one two") << "nothing goes on meanwhile";
        EXPECT_TRUE(controller->IsDialogueSceneActive(graph, nullptr));
    };
    leaveAtTheSecondLine();
    // It begins with the line at which he left, so "two" is heard a second time. This play then
    // runs to its end, which is why the next one starts at "one" again.
    EXPECT_EQ(Play(graph, kept), "two three");

    leaveAtTheSecondLine();
    // Any object can stand for an owner; this empty graph is used for nothing else. The place that
    // was kept belongs to the graph together with its owner, so this one doesn't get it.
    const Ref<Object> other = New<NarrativeGraph>();
    listener->heard.clear();
    controller->SetDialogueScene(graph, other, {});
    EXPECT_EQ(listener->heard, "one") << "another owner hears it from the beginning";
    // The empty settings give no permission to leave, so the same call that worked above must
    // change nothing.
    controller->GoBack();
    EXPECT_TRUE(controller->HoldsPlayer()) << "he may not leave this one";
}

TEST_F(NarrativeGraphTest, WhatOneLeavesBehindIsNoPartOfTheNext)
{
    // The listener holds the dialogue at "one", inside a choice, while the sequence still has
    // "end" to come.
    listener->isReady = false;
    EXPECT_EQ(Play(Graph(R"({
        "begin": { "type": "StartingNode", "toNextNode": ["ask"] },
        "ask": { "type": "UnorderedSequenceNode", "choices": {
            "Choice01": { "locHandler": { "selfDefinedStringValue": "1" }, "output": ["one"] } },
            "whenFinishedAllSelectionsOutput": ["end"] },
        "one": { "type": "DialogueNode", say "one" },
        "end": { "type": "DialogueNode", say "end" }
    })")),
              "one");
    controller->UI_ExitNarrativeScene();
    // Set only after the exit, so that the first dialogue can't move on by itself. If its
    // unfinished sequence were kept, "end" would be heard along with "alone".
    listener->isReady = true;
    EXPECT_EQ(Play(Graph(R"([{ say "alone" }])")), "alone");
}

// Whoever speaks first comes in with his line, ours from the left.
TEST_F(NarrativeGraphTest, PeopleComeAndGo)
{
    SettingsAssets::Get<NarrativeActorDatabase>()->narrativeCharacters = {
        {{.characterId = "Tino"}, {}, ActorStandingPositions::LeftSide}, {{.characterId = "Fontaine"}}};
    const Ref<NarrativeGraph> graph = Graph(R"([
        { "speaker": "Tino", say "1" },
        { "speaker": "Fontaine", "mood": "Angry", say "2" },
        { "speaker": "Fontaine", "mood": "Sad", say "3" },
        { "speaker": "Tino", "leave": ["Fontaine"], say "4" },
        { "speaker": "Fontaine", "mood": "Sad", "allLeave": true, say "5" },
        { "speaker": "Tino", "mood": "Smug", say "6" }
    ])");
    // Writes those who left with a minus, those who came with a plus and those who changed with a
    // tilde, then everybody present with mood and side. The expected texts depend on this order.
    auto describe = [](const NarrativeActors& actors)
    {
        std::string text;
        for (const std::string& id : actors.RemovedActorsFromScene)
            text += "-" + id + " ";
        for (const std::string& id : actors.NewlyAddedActorsInScene)
            text += "+" + id + " ";
        for (const auto& [id, changes] : actors.ModifiedActorsInScene)
            text += "~" + id + " ";
        for (const auto& [id, details] : actors.CurrentActorsInScene)
            text += id + ":" + ToText(details.mood) + ":" + ToText(details.standPos) + " ";
        return text;
    };
    // Each text tells the changes of its own line only. Fontaine has no side in the database and
    // stands on the right; Tino's first line has no mood and gives Happy. In the fifth line
    // everybody leaves, but the speaker still comes in, so Tino goes and Fontaine appears.
    const char* expected[] = {"+Tino Tino:Happy:LeftSide ",
                              "+Fontaine Fontaine:Angry:RightSide Tino:Happy:LeftSide ",
                              "~Fontaine Fontaine:Sad:RightSide Tino:Happy:LeftSide ",
                              "-Fontaine Tino:Happy:LeftSide ",
                              "-Tino +Fontaine Fontaine:Sad:RightSide ",
                              "+Tino Fontaine:Sad:RightSide Tino:Smug:LeftSide "};
    NarrativeActors actors;
    Ref<NarrativeNodeBase> line = graph->StartingNode();
    for (const char* each : expected)
    {
        // The starting node is no line itself, so the step comes before Apply. One NarrativeActors
        // is used for all six lines, since each change is measured against the line before.
        line = line->GetNextNodes().at(0);
        actors.Apply(*line.As<DialogueNode>());
        EXPECT_EQ(describe(actors), each);
    }
}

TEST_F(NarrativeGraphTest, MistakesAreToldWithTheirLine)
{
    Graph(R"({
        "begin": { "type": "StartingNode", "toNextNode": ["nowhere"] },
        "odd": { "type": "Canvas" },
        "question": { "type": "NarrativeBranchNode", "inputResultNode": "begin" }
    })",
          "story.json");
    Graph(R"(["No_Such_Key", { "speaker": "Nobody" }])", "story.json");
    // All messages are taken, whatever their severity, and reading goes on after a mistake, so one
    // graph can tell several.
    const std::string errors = log.Text();
    for (const char* wanted :
         {"story.json:2: 'nowhere'", "story.json:3: ", "story.json:4: 'begin'", "'No_Such_Key'", "'Nobody'"})
        EXPECT_NE(errors.find(wanted), std::string::npos) << wanted << " in " << errors;
}

// A line is there at once, and hears each tap but those that were meant for the one before. Without anybody who waits
// for it, a tap does nothing.
TEST_F(NarrativeGraphTest, ABoxHearsTaps)
{
    SceneObject& object = Instantiate("narrative/speech");
    auto& box = object.Need<NarrativeDialogueBox>();
    const Ref<DialogueNode> line = Graph(R"([{ say "Ciao." }])")->StartingNode()->GetNextNodes()[0].As<DialogueNode>();
    int taps = 0;
    // The callback counts every tap that the box accepts; it refers to a local variable, so the
    // box must not call it after this test.
    box.ShowDialogue(*line, [&taps] { ++taps; });
    EXPECT_EQ(object.FindInChildren<UILocLabelTextMesh>()->AssignedText(), "Ciao.");
    auto tap = [&] { EventManager::Fire(NarrativeContinueEvent{}, &box); };
    tap();
    EXPECT_EQ(taps, 0) << "a double click";
    // Time has to pass before the box accepts a tap. After that each one counts, also two in a row
    // without a pause between them.
    loop.Run(0.3);
    tap();
    tap();
    EXPECT_EQ(taps, 2);
    object.SetActive(false);
    tap();
    EXPECT_EQ(taps, 2) << "nobody sees it";
    // Without a callback there is nobody to tell, so the count must stay at 2 even after the wait.
    box.ShowDialogue(*line, {});
    loop.Run(0.3);
    tap();
    EXPECT_EQ(taps, 2) << "this one stays";
}

TEST_F(NarrativeGraphTest, ABoxShowsWhoSpeaksAndHow)
{
    SettingsAssets::Get<NarrativeActorDatabase>()->narrativeCharacters = {
        {{.characterId = "Tino", .characterNameOverride = "Tino Marrow"}}};
    SceneObject& object = MakeObject(R"({
        "NarrativeDialogueBox": { "dialogueTextRef": "Text", "nameBoxRef": "Name",
                                  "speechBubbles": { "TalkBubble": "Talks", "ShoutBubble": "Shouts" } },
        "children": {
            "Text": { "Label": {}, "UILocLabelTextMesh": {} },
            "Name": { "NarrativeCharacterNameBox": { "text": "Name" }, "Label": {}, "UILocLabelTextMesh": {} },
            "Talks": {}, "Shouts": {}
        }
    })");
    const Ref<NarrativeGraph> graph = Graph(R"([
        { "speaker": "Tino", "speechBubbleType": "ShoutBubble", say "!" },
        { "speaker": "Unknown", say "?" },
        { say "News" }
    ])");
    Ref<NarrativeNodeBase> line = graph->StartingNode();
    // The three lines in turn: a character with a name of his own in the database, the speaker
    // "Unknown" and no speaker. The last must empty the name that the line before has left.
    for (const char* name : {"Tino Marrow", "???", ""})
    {
        line = line->GetNextNodes()[0];
        object.Need<NarrativeDialogueBox>().ShowDialogue(*line.As<DialogueNode>(), {});
        EXPECT_EQ(object.FindChild("Name")->Need<UILocLabelTextMesh>().AssignedText(), name);
        // Only the first line asks for a ShoutBubble. The others name no bubble and get "Talks",
        // and the shout must disappear again.
        const bool isShout = line == graph->StartingNode()->GetNextNodes()[0];
        EXPECT_EQ(object.FindChild("Shouts")->IsActive(), isShout);
        EXPECT_EQ(object.FindChild("Talks")->IsActive(), !isShout);
    }
}

// Also when one follows the other on the same paper.
TEST_F(NarrativeGraphTest, EachShoutSwells)
{
    SceneObject& object = Instantiate("narrative/spoken");
    const SceneObject& shout = *object.FindChild("Shout");
    const Ref<NarrativeGraph> graph = Graph(R"([{ "speechBubbleType": "ShoutBubble", say "You!" }, { say "Me?" }])");
    const Ref<DialogueNode> line = graph->StartingNode()->GetNextNodes()[0].As<DialogueNode>();
    // The same line is shown twice. The first round ends with the scale at 1, so the second finds
    // it below 0.96 only if the swelling starts anew.
    for (int time = 0; time < 2; ++time)
    {
        object.Need<NarrativeDialogueBox>().ShowDialogue(*line, {});
        loop.Step(0.01);
        EXPECT_LT(shout.Local().scale.x, 0.96f);
        loop.Run(0.3);
        EXPECT_EQ(shout.Local().scale.x, 1);
    }
    object.Need<NarrativeDialogueBox>().ShowDialogue(*line->GetNextNodes()[0].As<DialogueNode>(), {});
    EXPECT_FALSE(shout.IsActive());
}

// A word that grows has room of its own; one that frightens never stands still.
TEST_F(NarrativeGraphTest, MarkedWordsStandOut)
{
    SceneObject& object = Instantiate("narrative/spoken");
    Label& label = object.FindChild("Text")->Need<Label>();
    // OfLine makes a graph out of a single text key, so its first node after the start is the
    // line. The step afterwards lets the label and its effects be brought up to date before
    // anything is measured.
    auto show = [&](const char* key)
    {
        object.Need<NarrativeDialogueBox>().ShowDialogue(
            *NarrativeGraph::OfLine(key)->StartingNode()->GetNextNodes()[0].As<DialogueNode>(), {});
        loop.Step(0.1);
    };
    // Letters of one label may lie in different meshes, so each one names its mesh and its first
    // vertex. The position is returned as a copy and can be compared with a later frame.
    auto corner = [&](int letter)
    {
        const TextCharacter& character = label.Info().characters[letter];
        return label.Meshes()[character.mesh].positions[character.firstVertex];
    };
    auto colour = [&](int letter)
    {
        const TextCharacter& character = label.Info().characters[letter];
        return label.Meshes()[character.mesh].colors[character.firstVertex];
    };

    show("Story_3_Arriving_1"); // No. No, no, no.
    const std::vector<TextCharacter>& letters = label.Info().characters;
    // Letters 5 and 9 are both an "o", in the second and the third word, so their widths differ
    // only by the size of the marked word. Letter 14 is the full stop at the end.
    EXPECT_NEAR((letters[9].end - letters[9].start) / (letters[5].end - letters[5].start), 1.3f, 0.05f);
    EXPECT_NE(colour(9), colour(5));
    EXPECT_EQ(colour(14), colour(5)) << "the full stop is no part of it";

    show("Story_1_FirstBusiness_3"); // ... All of them paid.
    // The last character is the full stop, so the one before it is the final letter of the marked
    // word. Letter 0 is unmarked and must stay exactly where it is.
    const int last = int(label.Info().characters.size()) - 1;
    const glm::vec3 still = corner(0), trembles = corner(last - 1);
    loop.Step(0.1);
    EXPECT_EQ(corner(0), still);
    EXPECT_NE(corner(last - 1), trembles);
    EXPECT_LT(glm::distance(corner(last - 1), trembles), 5) << "it can still be read";
}

// One group of texts: a pattern for the keys, the box that shows them and the number of lines that
// must be found.
struct LinesOf
{
    const char* keys;
    const char* box;
    int lines; // at least
};

class SpokenLinesTest : public NarrativeGraphTest, public testing::WithParamInterface<LinesOf>
{
};

// A key has to match as a whole. The part in brackets shuts out what begins with Cover or
// OnTheMap, and a story has exactly one digit: Story_3_Arriving_1 fits. The names follow the order
// of the values, 0 for Lessons and 1 for Stories, so both must be changed together.
INSTANTIATE_TEST_SUITE_P(, SpokenLinesTest,
                         testing::Values(LinesOf{"Tutorial_(?!Cover).*", "narrative/speech", 10},
                                         LinesOf{"Story_\\d_(?!OnTheMap).*", "narrative/spoken", 100}),
                         [](const auto& test) { return std::string(test.index ? "Stories" : "Lessons"); });

// Nobody reads small print while the boss waits.
TEST_P(SpokenLinesTest, FitIntoTwoRows)
{
    auto& box = Instantiate(GetParam().box).Need<NarrativeDialogueBox>();
    const UILocLabelTextMesh& text = box.GetObject().FindChild("Text")->Need<UILocLabelTextMesh>();
    std::istringstream table(*Content::ReadText("texts/Loc_Strings.tsv"));
    int lines = 0;
    for (std::string row; std::getline(table, row);)
    {
        // The key is everything before the first tab; a row without a tab is taken whole.
        const std::string key = row.substr(0, row.find('\t'));
        if (!std::regex_match(key, std::regex(GetParam().keys)))
            continue;
        ++lines;
        const auto line = NarrativeGraph::OfLine(key)->StartingNode()->GetNextNodes()[0].As<DialogueNode>();
        for (int language = 0; language < LocLanguagesCount; ++language)
        {
            // The language is set before the line is shown, so that the box lays out the text of
            // that language.
            LocManager::SetLanguage(LocLanguages(language));
            box.ShowDialogue(*line, {});
            const TextInfo& shown = text.GetLabel().Info();
            // Rows count from 0, so 1 is the second. Text may also shrink to fit, but by a tenth
            // at most: a size of 40 may become 36.
            EXPECT_LE(shown.characters.back().line, 1) << text.AssignedText();
            EXPECT_GE(shown.fontSize, text.GetLabel().FontSize() * 0.9f) << text.AssignedText();
        }
    }
    // Without this, a pattern that fits no key would let the test pass without looking at a single
    // line.
    EXPECT_GE(lines, GetParam().lines);
    EXPECT_EQ(log.Text(Severity::Warning), "") << "marks that no effect has";
    // The language is shared with other tests. A failed EXPECT doesn't end the test, so this is
    // reached even when a line is too long.
    LocManager::SetLanguage(LocLanguages::English);
}
