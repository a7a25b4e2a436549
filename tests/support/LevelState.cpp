#include "tests/support/LevelState.h"
#include "engine/core/ComponentClass.h"
#include "engine/core/Text.h"

static std::string Write(const Vec3 &inV) { return Text(inV.x, " ", inV.y, " ", inV.z); }

LevelState LevelState::Take(EInactive inInactive, const Filter &inFilter)
{
	LevelState state;
	for (Component *part : World::FindAll<Component>(inInactive))
	{
		if (!inFilter(*part)) continue;
		const SceneObject &object = part->GetObject();
		const std::string path = object.GetPath(), owner = Text(path, " ", part->GetClass().m_Name);
		state[path + " active"] = object.IsActive()? "yes" : "no";
		if (object.IsActive())
		{
			state[path + " at"] = Write(object.GetLocalPosition());
			state[path + " forward"] = Write(object.GetForward());
			state[path + " up"] = Write(object.GetUp());
			state[path + " scale"] = Write(object.GetLocalScale());
		}
		state[owner + " enabled"] = part->IsEnabled()? "yes" : "no";
		for (const Field &field : part->GetClass().GetFields().m_Fields)
			state[Text(owner, ".", field.m_Name)] = field.m_Type->Write(field.In(part));
	}
	return state;
}

std::string LevelState::Compare(const LevelState &inBefore, const LevelState &inAfter,
	const std::function<bool (const std::string &, const std::string &)> &inIsSame, const std::function<bool (const std::string &)> &inIsIgnored)
{
	std::string changes;
	for (const auto &[what, value] : inBefore)
		if (const auto after = inAfter.find(what); inIsIgnored(what)) continue;
		else if (after == inAfter.end()) changes += what.ends_with(" enabled")? what + " is gone\n" : "";
		else if (!inIsSame(value, after->second)) changes += Text(what, " was ", value, " and is ", after->second, "\n");
	for (const auto &[what, value] : inAfter)
		if (what.ends_with(" enabled") && !inBefore.contains(what) && !inIsIgnored(what)) changes += what + " is new\n";
	return changes;
}
