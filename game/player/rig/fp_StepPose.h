#pragma once
#include "engine/core/Clock.h"
#include "engine/core/SceneObject.h"

/// Where physics steps put an object, shown smoothly in the frames between them: else what is close to the eyes trembles
class fp_StepPose
{
public:
	void				Take(const SceneObject &inObject)					{ m_Last = std::exchange(m_Now, inObject.GetLocalPose()); }	///< At the end of each step
	void				Snap(const SceneObject &inObject)					{ m_Last = m_Now = inObject.GetLocalPose(); }	///< It was put elsewhere
	void				Show(SceneObject &ioObject) const					///< Late in each frame
	{
		const float part = Clock::StepPart();
		ioObject.SetLocalPose({ Lerp(m_Last.m_Position, m_Now.m_Position, part), Slerp(m_Last.m_Rotation, m_Now.m_Rotation, part), m_Now.m_Scale });
	}

private:
	Pose				m_Last, m_Now;
};
