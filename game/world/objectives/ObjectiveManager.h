#pragma once
#include "engine/core/Event.h"
#include "game/world/objectives/ObjectiveDefs.h"
#include <memory>

class ObjectiveHelper;

/// The objectives of the running mission: their states, their texts on the HUD, and the markers
/// that lead to them. Most calls with an ID that isn't registered log an error and return false
class ObjectiveManager
{
public:
	CLASS_ENUM(ObjectiveType, Primary, Secondary)
	CLASS_ENUM(ObjectiveState, Hidden, InProgress, Finished)

	using Helpers = std::vector<Ref<ObjectiveHelper>>;

	/// One stage of markers, which are shown together
	struct VisualHelperArray
	{
		FIELD(Helpers, m_SimultaneousObjectiveHelpers);
	};

	struct VisualHelpersHolder
	{
		FIELD(std::vector<VisualHelperArray>, m_VisualHelperArray);
		FIELD(int, m_CurrnetIndex);
	};

	/// The values of an objective that a scene sets
	struct ObjectiveHolderBase
	{
		FIELD(ObjectiveType, m_Type);
		/// ID of a line in the speech table, like m_TextIDFinished. An empty ID clears the objective on the HUD
		FIELD(std::string, m_TextID);
		FIELD(std::string, m_TextIDFinished);
		FIELD(VisualHelpersHolder, m_Helpers);
	};

	template <class T> struct ObjectiveHolderBaseTemplated : ObjectiveHolderBase
	{
		FIELD(T, m_ObjectiveID);

		int				GetObjectiveID() const								{ return int(m_ObjectiveID); }
	};

	/// A registered objective
	struct ObjectiveHolder
	{
		int				m_ObjectiveID;
		/// Belongs to the database, which unregisters the objective when the database is disabled
		ObjectiveHolderBase &m_Record;
		ObjectiveState	State = ObjectiveState::Hidden;
		Event<void (ObjectiveHolder &)> OnStateChanged;						///< Raised before the objective's text is shown
	};

	static inline Event<void ()> OnObjectiveHelperChanged;					///< Raised when markers were shown or removed

	// ---- Called by missions
	static bool			SetObjectiveState(int inObjectiveID, ObjectiveState inState);
	static bool			ActiveFirstHelper(int inObjectiveID);
	static ObjectiveHolder *FindObjective(int inObjectiveID);				///< Returns null, without an error, when the level doesn't have this objective
	template <class C> static bool RegisterForCallback(int inObjectiveID, C *inOwner, void (C::*inMethod)(ObjectiveHolder &));
	template <class C> static bool UnregisterForCallback(int inObjectiveID, C *inOwner, void (C::*inMethod)(ObjectiveHolder &));

	// ---- Called by markers
	static bool			UpdateToNextHelper(ObjectiveHelper *inObjectiveHelper);	///< Removes this marker's stage and all before it, and shows the next one
	/// Returns the present stage of the first primary objective in progress that has markers. Without one, returns the marker from ShowMarker, or null
	static const Helpers *GetMostValidObjectiveHelpers();
	/// Shows a marker that belongs to no objective, such as one on an enemy. It counts while no objective has markers, until the next call. Null shows none
	static void			ShowMarker(ObjectiveHelper *inMarker);

	// ---- Called by databases
	static ObjectiveHolder *RegisterObjective(int inObjectiveID, ObjectiveHolderBase &ioRecord);	///< Returns null when the ID is taken
	static bool			UnregisterObjectiveID(int inObjectiveID);

private:
	static std::shared_ptr<ObjectiveHolder> GetObjective(int inObjectiveID);

	static inline std::vector<std::shared_ptr<ObjectiveHolder>> m_ObjectiveList;
	STATIC_FIELD(Helpers, m_FreeMarkers);
};

template <class C> bool ObjectiveManager::RegisterForCallback(int inObjectiveID, C *inOwner, void (C::*inMethod)(ObjectiveHolder &))
{
	const auto objective = GetObjective(inObjectiveID);
	if (objective != nullptr) objective->OnStateChanged.Add(inOwner, inMethod);
	return objective != nullptr;
}

template <class C> bool ObjectiveManager::UnregisterForCallback(int inObjectiveID, C *inOwner, void (C::*inMethod)(ObjectiveHolder &))
{
	const auto objective = GetObjective(inObjectiveID);
	if (objective != nullptr) objective->OnStateChanged.Remove(inOwner, inMethod);
	return objective != nullptr;
}
