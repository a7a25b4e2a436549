#pragma once
#include "engine/core/SceneObject.h"
#include "game/enemies/body/HumanDefs.h"

/// A place that enemies go to: a body to feed on. One at a time can be there
class POI : public Component
{
public:
	CLASS_ENUM(POIType, DeadBody)

	/// What a visitor plays there
	struct AnimInfoHolder
	{
		FIELD(HumanDefs::HumanState, m_Accepting);							///< Its body has to be so
		FIELD(std::string, m_StartClipName);
		FIELD(std::string, m_LoopClipName);
		FIELD(std::string, m_EndClipName);
	};

	FIELD(POIType, m_POIType);
	FIELD(std::vector<AnimInfoHolder>, m_AnimationsToPlay);

	bool				IsFree() const										{ return m_IsFree; }
	bool				TakeThisPOI()										{ return std::exchange(m_IsFree, false); }	///< False when somebody is there
	bool				ReturnThisPOI()										{ return !std::exchange(m_IsFree, true); }	///< False when nobody was

private:
	void				OnEnabled() override;
	void				OnDisabled() override;

	bool				m_IsFree = true;
};

/// All of them that are enabled
class PointOfInterestManager
{
public:
	static bool			Register(POI &inPoi);								///< False when it is there already
	static void			Unregister(POI &inPoi);
	static POI *		GetNearestPOI(const Vec3 &inPosition, HumanDefs::HumanState inState, POI::POIType inType, float inDistance);	///< That is free and has something to play for such a body
	static POI *		GetNearestPoi(const Vec3 &inPosition);				///< The nearest free one of any kind, at any distance
	static bool			LockPOI(POI &ioPoi)									{ return ioPoi.TakeThisPOI(); }
	static bool			UnlockPOI(POI &ioPoi)								{ return ioPoi.ReturnThisPOI(); }

	STATIC_FIELD(std::vector<Ref<POI>>, m_POIs);
};
