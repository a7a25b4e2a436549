#include "engine/harness/Verbs.h"
#include "engine/harness/Rehearsal.h"

static Play ReadWait(Words &ioWords)
{
	const double seconds = ioWords.TakeNumber("the number of seconds");
	return [=](Rehearsal &ioStage) { ioStage.Run(seconds); };
}

static Play ReadLeave(Words &ioWords)
{
	const double seconds = ioWords.TakeSeconds("for", 0);
	return [=](Rehearsal &) { Rehearsal::Leave(seconds); };
}

static Play ReadPicture(Words &ioWords)
{
	const std::string name = ioWords.Take("a file");
	return [=](Rehearsal &ioStage) { ioStage.SavePicture(name); };
}

static Play ReadFilm(Words &ioWords)
{
	if (ioWords.TakeIf("off")) return [](Rehearsal &ioStage) { ioStage.Film("", 0); };
	const std::string name = ioWords.Take("a name");
	const double seconds = ioWords.TakeNumber("the time between two pictures");
	return [=](Rehearsal &ioStage) { ioStage.Film(name, seconds); };
}

std::vector<Verb> &GetVerbs()
{
	static std::vector<Verb> verbs;
	return verbs;
}

bool AddVerbs(std::initializer_list<Verb> inVerbs)
{
	GetVerbs().insert(GetVerbs().end(), inVerbs);
	return true;
}

static const bool sIsAdded = AddVerbs(
{
	{ "wait",		"wait SECONDS",																			&ReadWait },
	{ "hold",		"hold KEY-OR-AXIS [VALUE] [for SECONDS]",												&ReadHold },
	{ "release",	"release [KEY-OR-AXIS]",																&ReadRelease },
	{ "press",		"press KEY-OR-AXIS",																	&ReadPress },
	{ "plug",	"plug [GAMEPAD]",																		&ReadPlug },
	{ "unplug",	"unplug [GAMEPAD]",																		&ReadUnplug },
	{ "label",	"label KEY LABEL",																		&ReadLabel },
	{ "finger",	"finger NUMBER [up] X Y",																&ReadFinger },
	{ "touch",		"touch X Y [for SECONDS]",																&ReadTouch },
	{ "drag",		"drag X Y to X Y [in SECONDS]",															&ReadDrag },
	{ "click",		"click WIDGET [in SECONDS]",															&ReadClick },
	{ "look",		"look YAW PITCH [in SECONDS], or look at PLACE [in SECONDS]",							&ReadLook },
	{ "walk",		"walk to PLACE [within METRES] [in SECONDS]",											&ReadWalk },
	{ "leave",		"leave [for SECONDS]",																				&ReadLeave },
	{ "call",		"call [OBJECT] CLASS.OPERATION [VALUE]",												&ReadCall },
	{ "set",		"set [OBJECT] CLASS.FIELD = VALUE, or set OBJECT at = X Y Z",							&ReadSet },
	{ "show",		"show OBJECT [CLASS[.FIELD]], or show CLASS.FIELD",										&ReadShow },
	{ "expect",		"expect \"TEXT\" [in SECONDS], or expect [OBJECT] CLASS.FIELD [= VALUE] [in SECONDS]",	&ReadExpect },
	{ "picture",	"picture FILE.png",																		&ReadPicture },
	{ "film",		"film NAME SECONDS, or film off",														&ReadFilm },
});
