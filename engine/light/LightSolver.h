#pragma once
#include "engine/light/LightStage.h"
#include "engine/light/RoomLight.h"

/// Reckons the light of a stage. Rays are cast once; along them the light of every group then goes from surface to surface
class LightSolver
{
public:
	explicit			LightSolver(const LightStage &inStage);
	std::vector<RoomLight> Solve();

private:
	static constexpr int cRays = 64, cTurns = 16, cBounces = 3;

	struct Glow { Vec3 m_Light, m_From; };									///< And where it comes from, as long as it is bright
	/// A place that texels show. Where patches meet with the same normal, they share it
	struct Spot { Vec3 m_Place, m_Normal; uint8_t m_Turn; bool m_IsBuried = false; float m_Open = 1; };
	struct Emitter { const LightStage::Patch *m_Patch; int m_Group; bool m_IsTwoSided; };

	void				FindSpots();
	void				FindEmitters();
	void				CastRays();
	Vec3				GetRay(const Spot &inSpot, int inRay) const;
	Glow				GetDirect(const Spot &inSpot, int inGroup, uint32_t inSeed) const;
	void				Bounce(int inGroup);
	void				FillBuried(std::vector<Glow> &ioGlows) const;
	void				Smooth(std::vector<Glow> &ioGlows) const;
	void				Write(int inGroup, std::vector<RoomLight> &ioRooms) const;

	void				MakeProbes(int inSheet, RoomLight &ioRoom) const;
	void				MakeMirror(int inSheet, RoomLight &ioRoom) const;
	Vec3				GetThrownBack(int inGroup, uint32_t inTexel) const	{ return m_Groups[inGroup].m_Out[inTexel]; }

	struct Group { std::vector<Glow> m_Direct, m_Bounced; std::vector<Vec3> m_Out; };	///< By spot, by spot, by texel

	const LightStage &	m_Stage;
	std::vector<Spot>	m_Spots;
	std::vector<uint32_t> m_SpotOf;											///< By texel
	std::vector<uint32_t> m_Links;											///< For each ray of each spot the texel that it meets
	std::vector<Emitter> m_Emitters;
	std::vector<Group>	m_Groups;
	Vec3				m_Fans[cTurns][cRays];								///< Rays around an upright normal. Neighbours have different ones, so that smoothing joins them
};
