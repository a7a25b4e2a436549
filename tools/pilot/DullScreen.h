#pragma once
#include "engine/picture/Material.h"

class SceneObject;

/// Checks every two seconds whether the enemies in view can be made out on a dull screen that reflects daylight. The rehearsal must draw pictures
class DullScreen
{
public:
	/// inFolder: folder for pictures in which an enemy can't be made out
	explicit			DullScreen(const std::string &inFolder)				: m_Folder(inFolder) { }
	void				OnFrame(double inSeconds);
	std::string			GetText() const;

private:
	void				Look();
	bool				IsMadeOut(const Texture &inPicture, const SceneObject &inEnemy, const Res<Material> &inDye);

	const std::string	m_Folder;
	double				m_Time = 0, m_NextLook = 0;
	int					m_NumSeen = 0, m_NumHidden = 0;
};
