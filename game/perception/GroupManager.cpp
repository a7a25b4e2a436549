#include "game/perception/GroupManager.h"
#include "engine/core/World.h"

INTERFACE(IBrain);

using Group = GroupManager::Group;

static void ForgetGroups()
{
	GroupManager::m_Groups.clear();
	GroupManager::m_UniqueID = 0;
}
static const bool sForgets = AddFacility(EMoment::Restart, &ForgetGroups);

static auto FindGroupOf(const IBrain &inBrain)
{
	const auto holdsIt = [&inBrain](const Group &inGroup) { return std::ranges::count(inGroup.m_Mebers, &inBrain, &Ref<IBrain>::Get) > 0; };
	return std::ranges::find_if(GroupManager::m_Groups, holdsIt);
}

bool GroupManager::Register(IBrain &inBrain, Side inSide, int32_t inGroup)
{
	if (FindGroupOf(inBrain) != m_Groups.end()) return false;
	auto group = std::ranges::find_if(m_Groups, [=](const Group &inOne) { return inOne.m_Side == inSide && inOne.m_Group == inGroup; });
	if (group == m_Groups.end()) group = m_Groups.insert(m_Groups.end(), { inSide, inGroup, { } });
	group->m_Mebers.emplace_back(&inBrain);
	inBrain.SetID(++m_UniqueID);
	OnSideGroupChanged.Raise(inBrain, inSide, inGroup, int(group->m_Mebers.size()));
	return true;
}

bool GroupManager::Unregister(IBrain &inBrain)
{
	const auto group = FindGroupOf(inBrain);
	if (group == m_Groups.end()) return false;
	std::erase_if(group->m_Mebers, [&inBrain](const Ref<IBrain> &inMember) { return !inMember || inMember == &inBrain; });
	const Group left = *group;
	if (left.m_Mebers.empty()) m_Groups.erase(group);
	OnSideGroupChanged.Raise(inBrain, left.m_Side, left.m_Group, int(left.m_Mebers.size()));
	return true;
}

bool GroupManager::GetAgentSideGroup(const IBrain &inBrain, Side &outSide, int32_t &outGroup)
{
	const auto group = FindGroupOf(inBrain);
	const bool isFound = group != m_Groups.end();
	outSide = isFound? group->m_Side : Side();
	outGroup = isFound? group->m_Group : 0;
	return isFound;
}

/// Calls inCall for each member that still exists, of the groups for which inTest is true
template <class Test, class Call> static void ForEachAgent(Test inTest, Call inCall)
{
	for (const Group &group : GroupManager::m_Groups)
		if (inTest(group))
			for (const Ref<IBrain> &member : group.m_Mebers)
				if (IBrain *const brain = member.Get()) inCall(group, *brain);
}

static auto All()														{ return [](const Group &) { return true; }; }
static auto Of(GroupManager::Side inSide)								{ return [=](const Group &inGroup) { return inGroup.m_Side == inSide; }; }

static auto Of(GroupManager::Side inSide, int32_t inNumber)
{
	return [=](const Group &inGroup) { return inGroup.m_Side == inSide && inGroup.m_Group == inNumber; };
}

template <class Test> static void List(std::vector<IBrain *> &outAgents, Test inTest)
{
	outAgents.clear();
	ForEachAgent(inTest, [&](const Group &, IBrain &inBrain) { outAgents.push_back(&inBrain); });
}

void GroupManager::GetAgents(std::vector<IBrain *> &outAgents) { List(outAgents, All()); }
void GroupManager::GetAgents(std::vector<IBrain *> &outAgents, Side inSide) { List(outAgents, Of(inSide)); }
void GroupManager::GetAgents(std::vector<IBrain *> &outAgents, Side inSide, int32_t inGroup) { List(outAgents, Of(inSide, inGroup)); }

template <class Test> static GroupManager::AgentsInRange &AddInRange(const Vec3 &inPosition, float inRange, GroupManager::AgentsInRange &ioAgents, Test inTest)
{
	ForEachAgent(inTest, [&](const Group &inGroup, IBrain &inBrain)
	{
		const float distance2 = (inBrain.GetRootTransform()->GetPosition() - inPosition).GetLengthSquared();
		if (distance2 <= inRange * inRange) ioAgents.push_back({ inGroup.m_Side, inGroup.m_Group, &inBrain, distance2 });
	});
	return ioAgents;
}

GroupManager::AgentsInRange &GroupManager::GetAgentsInRange(const Vec3 &inPosition, float inRange, AgentsInRange &ioAgents)
{
	return AddInRange(inPosition, inRange, ioAgents, All());
}

GroupManager::AgentsInRange &GroupManager::GetAgentsInRange(const Vec3 &inPosition, float inRange, Side inSide, AgentsInRange &ioAgents)
{
	return AddInRange(inPosition, inRange, ioAgents, Of(inSide));
}

GroupManager::AgentsInRange &GroupManager::GetAgentsInRange(const Vec3 &inPosition, float inRange, Side inSide, int32_t inGroup, AgentsInRange &ioAgents)
{
	return AddInRange(inPosition, inRange, ioAgents, Of(inSide, inGroup));
}
