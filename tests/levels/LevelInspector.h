#pragma once
#include "engine/paths/PathSeeker.h"

class Doorway;

/// Looks through the loaded level for what a player would trip over
class LevelInspector
{
public:
	std::vector<std::string> Inspect();										///< One line for each finding

	// ---- After Inspect
	const std::vector<Vec3> &GetWalkedGround() const						{ return m_WalkedGround; }	///< All over the level, a short step apart
	float				GetGap(const Vec3 &inFrom, const Vec3 &inTo);		///< Metres by which an enemy's way falls short of inTo

private:
	struct Goal { std::string m_Name; Vec3 m_At; const SceneObject *m_Lift = nullptr; };

	void				AddDoorway(const Doorway &inDoorway);
	void				CheckWays();
	void				CheckJammedDoors();
	void				CheckForGaps();
	void				CheckShadows();
	void				CheckPictures();
	void				CheckSigns();
	void				CheckDevices();
	void				CheckButtons();
	void				CheckReach();
	void				CheckSpawners();
	bool				IsWalkable(const Vec3 &inFrom, const Vec3 &inTo);

	Vec3				m_Start;
	std::vector<Goal>	m_Goals;
	std::vector<Vec3>	m_WalkedGround;
	FoundPath			m_Path;
	std::vector<std::string> m_Findings;
};
