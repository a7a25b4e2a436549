#include "engine/light/LightSolver.h"
#include "engine/core/Parallel.h"

// ---- Spots and rays

LightSolver::LightSolver(const LightStage &inStage) : m_Stage(inStage), m_Groups(inStage.m_Groups.size())
{
	for (int turn = 0; turn < cTurns; ++turn)
		for (int ray = 0; ray < cRays; ++ray)
		{
			const float out = (float(ray) + (float(turn) + 0.5f) / cTurns) / cRays;
			const float around = 2 * cPi * GetFraction(GetGolden(ray) + float(turn * 7 % cTurns) / cTurns);
			const float r = std::sqrt(out);
			m_Fans[turn][ray] = { r * std::cos(around), r * std::sin(around), std::sqrt(1 - out) };
		}
	FindSpots();
	FindEmitters();
}

// ---- Direct light

void LightSolver::FindEmitters()
{
	static constexpr float cLeast = 4e-4f, cTooWeak = 0.0015f;
	for (const LightStage::Patch &patch : m_Stage.m_Patches)
		if (patch.m_Area > cLeast && GetBrightness(patch.m_Emission) > 0)
		{
			const LightStage::Piece &piece = m_Stage.m_Pieces[patch.m_Piece];
			m_Emitters.push_back({ patch.GetPoint(0.5f, 0.5f), GetBrightness(patch.m_Emission) * patch.m_Area / cTooWeak,
				std::max(patch.m_Width, patch.m_Height), piece.m_Group, m_Stage.m_Surfaces[piece.m_Surface].m_IsTwoSided, &patch });
		}
}

void LightSolver::AddLamp(const LightStage::BakedLamp &inLamp, const Spot &inSpot, Glow &ioSum) const
{
	static constexpr float cSize = 0.06f, cTooWeak = 0.0008f;
	static constexpr int cPoints = 6;
	const Vec3 at = inLamp.GetPlace(inSpot.m_Place), from = (at - inSpot.m_Place).GetNormalized();
	const Vec3 light = inLamp.GetLight(inSpot.m_Place) * std::max(0.0f, inSpot.m_Normal.Dot(from));
	if (GetBrightness(light) < cTooWeak) return;
	int seen = 0;
	for (int i = 0; i < cPoints; ++i) seen += !m_Stage.IsBlocked(inSpot.m_Place, at + GetOnBall(i * cTurns + inSpot.m_Turn, cPoints * cTurns) * cSize);
	ioSum.Add(light * (float(seen) / cPoints), from);
}

/// Computes the light that the emitter would send to the spot if nothing were in between. A few rays then tell which part of the emitter is hidden
void LightSolver::AddEmitter(const Emitter &inEmitter, const Spot &inSpot, Glow &ioSum) const
{
	const Vec3 way = inEmitter.m_Middle - inSpot.m_Place;
	const float distance2 = way.GetLengthSquared(), size = inEmitter.m_Size;
	if (distance2 > inEmitter.m_Reach2 || way.Dot(inSpot.m_Normal) < -size) return;
	const LightStage::Patch &patch = *inEmitter.m_Patch;
	if (!inEmitter.m_IsTwoSided && way.Dot(patch.m_Normal) > size) return;

	const int count = distance2 > 9 * size * size? 2 : distance2 > 2 * size * size? 4 : 8;
	Vec3 point, from, middle;
	float all = 0, tried = 0, seen = 0;
	for (int i = 0; i < count; ++i)
	{
		const float light = inEmitter.GetLight(inSpot, (float(i) + 0.5f) / float(count), i % 2 == 0? 0.25f : 0.75f, point, from);
		all += light;
		middle += from * light;
	}
	if (all <= 0) return;
	static constexpr float cWeak = 0.01f;
	const Vec3 light = patch.m_Emission * (all * patch.m_Area / (cPi * float(count)));
	const bool isWeak = GetBrightness(light) < cWeak;
	const int numTries = isWeak? 1 : count;
	const float turn = (float(inSpot.m_Turn) + 0.5f) / cTurns;
	for (int i = 0, end = numTries; i < end; ++i)
	{
		const float part = inEmitter.GetLight(inSpot, (float(i % numTries) + GetFraction(turn + float(i / numTries) * 0.25f)) / float(numTries),
			GetFraction(turn * 4 + GetGolden(i)), point, from);
		tried += part;
		if (part > 0 && !m_Stage.IsBlocked(inSpot.m_Place, point - from * 0.004f)) seen += part;
		if (i == numTries - 1 && !isWeak && seen > 0 && seen < tried) end *= 4;	// At the edge of a shadow more rays are worth their time
	}
	if (seen > 0) ioSum.Add(light * (seen / tried), middle / all);
}

/// Returns how strongly one point of the emitter lights the spot. inAlong and inAcross are the point's position on the longer and the shorter side, 0 to 1
float LightSolver::Emitter::GetLight(const Spot &inSpot, float inAlong, float inAcross, Vec3 &outPoint, Vec3 &outFrom) const
{
	outPoint = m_Patch->m_Width > m_Patch->m_Height? m_Patch->GetPoint(inAlong, inAcross) : m_Patch->GetPoint(inAcross, inAlong);
	const Vec3 way = outPoint - inSpot.m_Place;
	const float distance2 = way.GetLengthSquared();
	outFrom = way / std::sqrt(std::max(distance2, 1e-8f));
	return std::max(0.0f, inSpot.m_Normal.Dot(outFrom)) * GetSlant(outFrom) / std::max(distance2, m_Patch->m_Area * 0.02f);
}

LightSolver::Glow LightSolver::GetDirect(const Spot &inSpot, int inGroup) const
{
	Glow sum;
	for (const LightStage::BakedLamp &lamp : m_Stage.m_Lamps)
		if (lamp.m_Group == inGroup) AddLamp(lamp, inSpot, sum);
	for (const Emitter &emitter : m_Emitters)
		if (emitter.m_Group == inGroup) AddEmitter(emitter, inSpot, sum);
	return sum * (0.72f + 0.28f * inSpot.m_Open);							// Darkens corners more than in reality, which looks like dirt
}

// ---- Reflected light

/// Turns a direction from the space of m_Fans, whose third axis is the normal, into world space
Vec3 LightSolver::Spot::Turn(const Vec3 &inV) const
{
	Vec3 right, up;
	GetAxes(m_Normal, right, up);
	return right * inV.x + up * inV.y + m_Normal * inV.z;
}

void LightSolver::CastRays()
{
	m_Links.assign(m_Spots.size() * cRays, LightStage::cNone);
	ForAll(m_Spots.size(), [this](size_t inSpot) { CastFrom(inSpot); }, 256);
	for (const float line : { 0.5f, 0.3f, 0.7f, 0.12f, 0.88f })
	{
		const std::vector<uint32_t> moved = MoveBuried(line);
		ForAll(moved.size(), [&](size_t i) { CastFrom(moved[i]); }, 64);
	}
}

void LightSolver::CastFrom(size_t inSpot)
{
	static constexpr float cNearby = 0.7f;
	static constexpr int cMostBehind = cRays / 3;							// If more rays than this hit faces from behind, the spot lies inside of something
	Spot &spot = m_Spots[inSpot];
	int numBehind = 0;
	float open = 0;
	for (int ray = 0; ray < cRays; ++ray)
	{
		if (spot.m_IsBuried && numBehind > cMostBehind) return;				// The spot was moved, but still lies inside of something
		const Vec3 direction = spot.Turn(m_Fans[spot.m_Turn][ray]);
		const TriangleTree::Hit hit = m_Stage.Cast(spot.m_Place, direction);
		open += hit? SmoothStep(0, 1, hit.m_Distance / cNearby) : 1;
		uint32_t &link = m_Links[inSpot * cRays + ray];
		link = LightStage::cNone;
		if (!hit) continue;
		if (m_Stage.IsFromBehind(hit, direction)) ++numBehind;
		else if (m_Stage.GetPatch(hit) != nullptr) link = m_Stage.GetTexel(hit, spot.m_Place + direction * hit.m_Distance);
	}
	spot.m_IsBuried = numBehind > cMostBehind;
	spot.m_Open = open / cRays;
}

void LightSolver::ThrowBack(Group &ioGroup) const
{
	ioGroup.m_Out.resize(m_Stage.m_NumTexels);
	ForAll(m_Stage.m_Patches.size(), [&](size_t inPatch)
	{
		const LightStage::Patch &patch = m_Stage.m_Patches[inPatch];
		for (uint32_t texel = patch.m_FirstTexel; texel < patch.m_FirstTexel + uint32_t(patch.m_Columns * patch.m_Rows); ++texel)
			ioGroup.m_Out[texel] = (ioGroup.m_Direct[m_SpotOf[texel]].m_Light + ioGroup.m_Bounced[m_SpotOf[texel]].m_Light) * patch.m_Color;
	}, 64);
}

LightSolver::Glow LightSolver::Gather(const Group &inGroup, size_t inSpot, const Vec3 &inAmbient) const
{
	const Spot &spot = m_Spots[inSpot];
	Glow sum;
	for (int ray = 0; ray < cRays; ++ray)
		if (const uint32_t texel = m_Links[inSpot * cRays + ray]; texel != LightStage::cNone) sum.Add(inGroup.m_Out[texel], m_Fans[spot.m_Turn][ray]);
	return Glow{ sum.m_Light / cRays + (spot.m_IsGuest? Vec3() : inAmbient), spot.Turn(sum.m_From) / cRays } * (0.35f + 0.65f * spot.m_Open);
}

void LightSolver::Bounce(int inGroup)
{
	Group &group = m_Groups[inGroup];
	group.m_Bounced.assign(m_Spots.size(), { });
	ThrowBack(group);
	for (int i = 0; i < cBounces; ++i)
	{
		ForAll(m_Spots.size(), [&](size_t inSpot) { group.m_Bounced[inSpot] = Gather(group, inSpot, inGroup == 0? m_Stage.m_Ambient : Vec3()); }, 1024);
		ThrowBack(group);
	}
}

void LightSolver::SolveGroup(int inGroup)
{
	Group &group = m_Groups[inGroup];
	group.m_Direct.resize(m_Spots.size());
	ForAll(m_Spots.size(), [&](size_t inSpot) { if (!m_Spots[inSpot].m_IsBuried) group.m_Direct[inSpot] = GetDirect(m_Spots[inSpot], inGroup); }, 256);
	FillBuried(group.m_Direct);
	Smooth(group.m_Direct);
	CloseSeams(group.m_Direct);
	Bounce(inGroup);
	FillBuried(group.m_Bounced);
	Smooth(group.m_Bounced);
	Smooth(group.m_Bounced);
	CloseSeams(group.m_Bounced);
}

// ---- Light maps

uint32_t LightSolver::GetDirection(size_t inSpot) const
{
	Glow sum;
	for (const Group &group : m_Groups)
	{
		sum.Add(group.m_Direct[inSpot]);
		sum.Add(group.m_Bounced[inSpot]);
	}
	const Vec3 &normal = m_Spots[inSpot].m_Normal;
	const float length = sum.m_From.GetLength(), share = Clamp01(length / std::max(1e-3f, GetBrightness(sum.m_Light)));
	const Vec3 direction = Lerp(normal, length > 1e-9f? sum.m_From / length : normal, 0.25f + share * 0.75f).GetNormalized();
	return Color{ direction.x / 2 + 0.5f, direction.y / 2 + 0.5f, direction.z / 2 + 0.5f, share }.Pack();
}

std::vector<uint32_t> LightSolver::MakePicture(int inSheet, const std::function<uint32_t (size_t inSpot)> &inGetPixel) const
{
	const LightStage::Sheet &sheet = m_Stage.m_Sheets[inSheet];
	std::vector<uint32_t> pixels(size_t(sheet.m_Width) * sheet.m_Height);
	for (const LightStage::Patch &patch : m_Stage.m_Patches)
	{
		if (m_Stage.m_Pieces[patch.m_Piece].m_Sheet != inSheet) continue;
		for (int y = 0; y < patch.m_Rows; ++y)
			for (int x = 0; x < patch.m_Columns; ++x)
				pixels[size_t(patch.m_Y + y) * sheet.m_Width + patch.m_X + x] = inGetPixel(m_SpotOf[patch.m_FirstTexel + y * patch.m_Columns + x]);
	}
	return pixels;
}

/// True when a group's light is so weak everywhere that nobody would see it come and go
static bool IsTooWeak(const RoomLight::Group &inGroup)
{
	static constexpr uint32_t cStrongBits = 0xFCFCFC;
	return inGroup.m_Channel > 0 && std::ranges::none_of(inGroup.m_Color, [](uint32_t inColor) { return (inColor & cStrongBits) != 0; });
}

RoomLight LightSolver::MakeSheet(int inSheet) const
{
	const LightStage::Sheet &sheet = m_Stage.m_Sheets[inSheet];
	RoomLight light{ .m_Width = sheet.m_Width, .m_Height = sheet.m_Height };
	light.m_Direction = MakePicture(inSheet, [this](size_t inSpot) { return GetDirection(inSpot); });
	for (const Group &group : m_Groups)
	{
		auto getColor = [&group](size_t inSpot) { return PackLight(group.m_Direct[inSpot].m_Light + group.m_Bounced[inSpot].m_Light); };
		light.m_Groups.push_back({ .m_Channel = int(light.m_Groups.size()), .m_Color = MakePicture(inSheet, getColor) });
	}
	if (sheet.m_Kind == LightStage::Sheet::EKind::Room)
	{
		MakeProbes(inSheet, light);
		MakeMirror(inSheet, light);
	}
	std::erase_if(light.m_Groups, &IsTooWeak);
	return light;
}

std::vector<RoomLight> LightSolver::Solve(const std::function<void (float)> &inOnStep)
{
	static constexpr float cRaysShare = 0.4f, cGroupsShare = 0.4f, cSheetsShare = 0.2f;
	CastRays();
	inOnStep(cRaysShare);
	for (int group = 0; group < int(m_Groups.size()); ++group)
	{
		if (Loading::IsCancelled()) return { };
		SolveGroup(group);
		inOnStep(cGroupsShare / float(m_Groups.size()));
	}
	std::vector<RoomLight> sheets;
	for (int sheet = 0; sheet < int(m_Stage.m_Sheets.size()); ++sheet)
	{
		sheets.push_back(MakeSheet(sheet));
		inOnStep(cSheetsShare / float(m_Stage.m_Sheets.size()));
	}
	return sheets;
}
