#pragma once
#include "engine/core/Task.h"
#include "engine/paths/PathSeeker.h"
#include <optional>

class LiftMover;
class Room;
class UseSwitch;

/// Knows the way from the player to the present objective's marker, and shows an arrow at its next door or corner while the marker itself is out of sight
class WayFinder final : public Component
{
public:
	FIELD(Ref<SceneObject>, m_Arrow);
	FIELD(Ref<PathSeeker>, m_Seeker);

	static std::optional<Vec3> GetMarker(const Vec3 &inFrom);				///< The nearest one of the objective's present stage
	/// Where to go now: the next door or corner, or the marker. Always in sight, unless no way leads on. Nowhere while a fight keeps the way locked
	static std::optional<Vec3> GetNext(const Vec3 &inFrom);
	/// How the way goes on behind the next corner, when GetNext gives one
	static std::optional<Vec3> GetAfterNext()								{ return m_THIS? m_THIS->m_AfterTurn : std::nullopt; }
	/// Where to walk first to get there: he may see it over a table
	static Vec3			GetStep(const Vec3 &inFeet, const Vec3 &inNext);
	/// What he must press there, if that is a lift's button
	static const UseSwitch *GetButton()									{ return m_THIS? m_THIS->m_Button.Get() : nullptr; }
	static bool			IsLockedByFight()									{ return m_THIS && m_THIS->MustFightFirst(); }
	static inline Event<void ()> OnWayFound;								///< Raised at each look, also when nothing has changed
	static void			LookAgain();										///< GetNext knows after cFramesToFind how it goes on from here

	static constexpr int cFramesToFind = 4;

private:
	struct LiftStop
	{
		bool			HasCabin(float inWithin) const;
		bool			IsAboard(const Vec3 &inFeet) const;

		Vec3			m_At, m_Door;										///< The ground before its door, and the sill
		Vec3			m_Rest;												///< Where the cabin stands when it is here
		SceneObject *	m_Cabin;
		const Room *	m_Shaft;											///< Null for hoists and ferries, as the button
		UseSwitch *		m_CallButton;
		size_t			m_Island = 0;										///< The first stop to which he can walk from here
	};

	void				OnFirstRun() override;
	void				AddPlatform(LiftMover &ioPlatform);
	Task				KeepWatch();
	void				Look(bool inIsAnew);
	void				OnFound(FoundPath &inPath);
	bool				MustFightFirst() const;
	bool				IsTurnGood(const Vec3 &inFeet) const;
	void				FindIslands();
	std::vector<int>	CountRides() const;
	const SceneObject *	FindRide(const Vec3 &inFeet) const;
	std::optional<Vec3>	FindWayByLift(const Vec3 &inFeet);
	Vec3				LeadTo(UseSwitch &inButton);
	void				SetTurn(const std::optional<Vec3> &inTurn);
	void				Follow(const std::vector<Vec3> &inWay);
	void				ShowArrow() const;

	STATIC_FIELD(Ref<WayFinder>, m_THIS);

	std::vector<LiftStop> m_LiftStops;
	Vec3				m_Marker;											///< To which the way leads that was searched last
	std::optional<Vec3>	m_Turn, m_AfterTurn;
	Ref<UseSwitch>		m_Button;
	bool				m_IsLocked = false;									///< The way leads through a locked door
};
