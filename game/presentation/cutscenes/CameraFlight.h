#pragma once
#include "engine/animation/AnimationClip.h"
#include "engine/core/SceneObject.h"

/// The way of a cut-scene's camera through marks in the scene, as the "fly" lines of a clip tell it. Marks may move meanwhile
class CameraFlight
{
public:
						CameraFlight() = default;
	explicit			CameraFlight(const AnimationClip &inClip);
	const std::string &	GetProblem() const									{ return m_Problem; }	///< A mark that the scene lacks: its key is left out
	void				Place(SceneObject &ioCamera, float inTime) const;	///< Nothing for a clip without such lines

private:
	struct Key
	{
		float			m_Time;
		Ref<SceneObject> m_Place;
		Ref<SceneObject> m_Focus;											///< None: it looks the way the place is turned
	};
	using Shot = std::vector<Key>;

	Ref<SceneObject>	FindMark(const std::string &inName, const AnimationClip &inClip);
	template <class GetValue> static Vec3 Interpolate(const Shot &inShot, float inTime, GetValue inGetValue);

	std::vector<Shot>	m_Shots;											///< The camera cuts from one to the next
	std::string			m_Problem;
};
