#pragma once
#include "engine/core/SceneObject.h"

class fp_FPSPlayer;

// What every part of the pilot asks about the player and his surroundings

namespace Senses
{
	double				Now();												///< Seconds as the player feels them, without those for which he was called away
	void				SkipTime(double inSeconds);
	fp_FPSPlayer &		GetPlayer();
	const Vec3 &		GetFeet();
	const Vec3 &		GetEyes();											///< His own, also while a cut-scene has the picture
	Vec3				GetGaze();
	float				GetHealth();										///< 0 to 1

	inline float		RoundToTenth(float inValue)							{ return std::round(inValue * 10) / 10; }
	inline Vec3			Flatten(const Vec3 &inWay)							{ return { inWay.x, 0, inWay.z }; }
	inline float		GetFlatDistance(const Vec3 &inA, const Vec3 &inB)	{ return Flatten(inA - inB).GetLength(); }

	/// What a shot along this line would hit first, if that is not part of inTarget
	SceneObject *		FindCover(const Vec3 &inFrom, const Vec3 &inTo, const SceneObject *inTarget = nullptr);
	inline bool			CanSee(const Vec3 &inPoint, const SceneObject *inTarget)	{ return FindCover(GetEyes(), inPoint, inTarget) == nullptr; }
	SceneObject *		FindObstacle(const Vec3 &inDirection, float inLength);	///< What he would walk into, at the knee or the chest
}

/// Tells when something that is done now and then is due again
class PilotTimer
{
public:
	bool				IsRunning() const									{ return Senses::Now() < m_End; }
	void				Start(double inSeconds)								{ m_End = Senses::Now() + inSeconds; }
	void				Stop()												{ m_End = 0; }
	bool				RestartIfDue(double inSeconds);						///< False while it still runs

private:
	double				m_End = 0;
};
