#include "game/world/objectives/ObjectiveManager.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "game/menus/hud/MessageManager.h"
#include "game/presentation/SpeechTable.h"
#include "game/world/objectives/ObjectiveHelper.h"

using Stage = ObjectiveManager::VisualHelperArray;

static constexpr float cRetiredMarkerLife = 0.5f;							// Seconds

static void EnableMarkers(const Stage &inStage, bool inIsEnabled)
{
	for (const Ref<ObjectiveHelper> &marker : inStage.m_SimultaneousObjectiveHelpers)
		if (marker) marker->SetEnabled(inIsEnabled);
}

static void ActivateRoots(const Stage &inStage, bool inIsActive)
{
	for (const Ref<ObjectiveHelper> &marker : inStage.m_SimultaneousObjectiveHelpers)
		if (marker) marker->GetMarkerRoot().SetActive(inIsActive);
}

static void Retire(const Stage &inStage)
{
	EnableMarkers(inStage, false);
	for (const Ref<ObjectiveHelper> &marker : inStage.m_SimultaneousObjectiveHelpers)
		if (marker) World::Destroy(marker->GetMarkerRoot(), cRetiredMarkerLife);
}

static int FindHelperHolderIndex(const std::vector<Stage> &inStages, const ObjectiveHelper *inMarker)
{
	for (int i = 0; i < std::ssize(inStages); ++i)
		for (const Ref<ObjectiveHelper> &marker : inStages[i].m_SimultaneousObjectiveHelpers)
			if (marker == inMarker) return i;
	return -1;
}

// ---- The registry

ObjectiveManager::ObjectiveHolder *ObjectiveManager::FindObjective(int inObjectiveID)
{
	const auto found = std::ranges::find(m_ObjectiveList, inObjectiveID, &ObjectiveHolder::m_ObjectiveID);
	return found != m_ObjectiveList.end()? found->get() : nullptr;
}

std::shared_ptr<ObjectiveManager::ObjectiveHolder> ObjectiveManager::GetObjective(int inObjectiveID)
{
	const auto found = std::ranges::find(m_ObjectiveList, inObjectiveID, &ObjectiveHolder::m_ObjectiveID);
	if (found != m_ObjectiveList.end()) return *found;
	Log::Error("Invalid Objective! No such Objective in the Database! [", inObjectiveID, "]");
	return nullptr;
}

ObjectiveManager::ObjectiveHolder *ObjectiveManager::RegisterObjective(int inObjectiveID, ObjectiveHolderBase &ioRecord)
{
	if (FindObjective(inObjectiveID) != nullptr) return nullptr;
	const auto objective = std::make_shared<ObjectiveHolder>(inObjectiveID, ioRecord);
	m_ObjectiveList.push_back(objective);
	for (const Stage &stage : ioRecord.m_Helpers.m_VisualHelperArray)
	{
		EnableMarkers(stage, false);
		ActivateRoots(stage, false);
	}
	return objective.get();
}

bool ObjectiveManager::UnregisterObjectiveID(int inObjectiveID)
{
	return std::erase(m_ObjectiveList, GetObjective(inObjectiveID)) > 0;
}

// ---- States

bool ObjectiveManager::SetObjectiveState(int inObjectiveID, ObjectiveState inState)
{
	const auto objective = GetObjective(inObjectiveID);
	if (objective == nullptr) return false;
	Log::Info("Objective ", ToName(ObjectiveDefs::ObjectivesAll(inObjectiveID)), ": ", ToName(inState));
	objective->State = inState;
	objective->OnStateChanged.Raise(*objective);

	const std::string &text = inState == ObjectiveState::Finished? objective->m_Record.m_TextIDFinished : objective->m_Record.m_TextID;
	if (text.empty()) MessageManager::ClearAllObjectives(false);
	else SpeechTable::DisplayObjective(text);
	return true;
}

// ---- Markers

bool ObjectiveManager::ActiveFirstHelper(int inObjectiveID)
{
	const auto objective = GetObjective(inObjectiveID);
	if (objective == nullptr) return false;
	VisualHelpersHolder &way = objective->m_Record.m_Helpers;
	for (const Stage &stage : way.m_VisualHelperArray) ActivateRoots(stage, true);
	if (!way.m_VisualHelperArray.empty()) EnableMarkers(way.m_VisualHelperArray.front(), true);
	way.m_CurrnetIndex = 0;
	OnObjectiveHelperChanged.Raise();
	return true;
}

bool ObjectiveManager::UpdateToNextHelper(ObjectiveHelper *inObjectiveHelper)
{
	if (inObjectiveHelper == nullptr)
	{
		Log::Error("Invalid ObjectiveHelper! == null !");
		return false;
	}
	for (const auto &objective : m_ObjectiveList)
	{
		VisualHelpersHolder &way = objective->m_Record.m_Helpers;
		const std::vector<Stage> &stages = way.m_VisualHelperArray;
		const int reached = FindHelperHolderIndex(stages, inObjectiveHelper);
		if (reached < 0) continue;

		for (int i = 0; i <= reached; ++i) Retire(stages[i]);
		way.m_CurrnetIndex = reached + 1;
		if (way.m_CurrnetIndex < std::ssize(stages)) EnableMarkers(stages[way.m_CurrnetIndex], true);
		OnObjectiveHelperChanged.Raise();
		return true;
	}
	Log::Error("Invalid ObjectiveHelper! No such ObjectiveHelper in the Database! [", inObjectiveHelper->GetObject().GetName(), "]");
	return false;
}

void ObjectiveManager::ShowMarker(ObjectiveHelper *inMarker)
{
	m_FreeMarkers.clear();
	if (inMarker != nullptr)
	{
		m_FreeMarkers.emplace_back(inMarker);
		inMarker->SetEnabled(true);
	}
	OnObjectiveHelperChanged.Raise();
}

const ObjectiveManager::Helpers *ObjectiveManager::GetMostValidObjectiveHelpers()
{
	for (const auto &objective : m_ObjectiveList)
	{
		if (objective->State != ObjectiveState::InProgress || objective->m_Record.m_Type != ObjectiveType::Primary) continue;
		const VisualHelpersHolder &way = objective->m_Record.m_Helpers;
		if (way.m_CurrnetIndex < 0 || way.m_CurrnetIndex >= std::ssize(way.m_VisualHelperArray)) continue;
		return &way.m_VisualHelperArray[way.m_CurrnetIndex].m_SimultaneousObjectiveHelpers;
	}
	const bool isShown = !m_FreeMarkers.empty() && m_FreeMarkers.front();
	return isShown? &m_FreeMarkers : nullptr;
}
