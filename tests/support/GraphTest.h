#pragma once
#include "game/script_layer/MissionGraph.h"
#include "tests/support/WorldTest.h"

/// Base class of the mission graphs that tests write. All graphs write their notes into one list, each note with its time
struct NotingGraph : MissionGraph
{
	FIELD(Object, One);
	FIELD(Object, Other);
	FIELD(ObjectList, Many);
	FIELD(Res<AnimationClip>, Clip);
	FIELD(Res<AudioClip>, Noise);

	static FlowStep		Note(std::string inText)							{ return [inText]() { Write(inText); }; }
	static void			Write(const std::string &inText);

	static inline std::string sNotes;
};

/// Declares a graph; the body of its Wire follows
#define TEST_GRAPH(inName) namespace { struct inName final : NotingGraph { void Wire() override; }; } COMPONENT(inName); void inName::Wire()

struct GraphTest : WorldTest
{
	void				SetUp() override;
	/// Loads a level with a FlowMaster, and the spoken lines "One" (1 s long) and "Two" (2 s)
	void				Level(const std::string &inObjects);
	void				LevelWithPlayer(const std::string &inObjects);		///< Loads a real level with the player and a floor
	static void			Send(const char *inObject, EMessage inMessage);
	static SceneObject &At(const char *inPath);
	/// Returns and forgets the notes, such as "0.5 said, 2 done"
	static std::string	TakeNotes()											{ return std::exchange(NotingGraph::sNotes, { }); }
};
