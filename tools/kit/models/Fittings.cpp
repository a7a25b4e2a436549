#include "tools/kit/models/Fittings.h"
#include "tools/kit/models/XmlElement.h"

void Fittings::Add(const Frame &inPlace, Collider inCollider)
{
	Frame place = inPlace * Frame::From(inCollider.at, inCollider.turn);
	if (!IsNear(inCollider.from, inCollider.to))
	{
		const Vec3 way = inCollider.to - inCollider.from;
		inCollider.size = { std::abs(way.x), std::abs(way.y), std::abs(way.z) };
		place = place * Frame::From(inCollider.from + way / 2);
	}
	inCollider.at = place.m_At;
	inCollider.turn = Quat::LookAt(place.m_Z, place.m_Y);
	inCollider.size = inCollider.size * Vec3{ place.m_X.GetLength(), place.m_Y.GetLength(), place.m_Z.GetLength() };
	m_Colliders.push_back(inCollider);
}

void Fittings::Add(const Frame &inPlace, Lamp inLamp)
{
	const Frame place = inPlace * Frame::From(inLamp.at, inLamp.turn);
	inLamp.at = place.m_At;
	inLamp.turn = Quat::LookAt(place.m_Z, place.m_Y);
	m_Lamps.push_back(inLamp);
}

static void WriteCollider(const Fittings::Collider &inCollider, bool inIsCoarse, XmlElement ioObject)
{
	ioObject.Set("name", "Collider").Set("layer", inCollider.layer).Set("at", inCollider.at).Set("turn", inCollider.turn.GetEuler());
	const XmlElement collider = ioObject.Add(inCollider.round? "CapsuleCollider" : "BoxCollider");
	if (inCollider.round) collider.Set("m_Radius", inCollider.size.x / 2).Set("m_Height", inCollider.size.y);
	else collider.Set("m_Size", inCollider.size);
	if (inIsCoarse) collider.Set("m_IsCoarse", "true");
	ioObject.Add("SPMaterialStatic").Set("m_MaterialID", inCollider.material);
}

static void WriteLamp(const Fittings::Lamp &inLamp, XmlElement ioObject)
{
	ioObject.Set("name", "Lamp").Set("at", inLamp.at).Set("turn", TypeOf<Quat>().Write(&inLamp.turn));
	const XmlElement light = ioObject.Add("Light").Set("m_IsBaked", "true");
	light.Set("m_Color", Vec3{ inLamp.color.r, inLamp.color.g, inLamp.color.b }).Set("m_Intensity", inLamp.intensity).Set("m_Range", inLamp.range);
	if (inLamp.radius > 0) light.Set("m_Radius", inLamp.radius);
	if (inLamp.cone > 0) light.Set("m_Kind", "Spot").Set("m_SpotAngle", inLamp.cone);
}

void Fittings::SaveTemplate(const std::string &inFile, const std::string &inModel, bool inStandsStill) const
{
	pugi::xml_document document;
	const XmlElement model = XmlElement(document).Add("template").Add("use").Set("template", inModel);
	for (const Collider &collider : m_Colliders) WriteCollider(collider, inStandsStill, model.Add("object"));
	for (const Lamp &lamp : m_Lamps) WriteLamp(lamp, model.Add("object"));
	model.SaveDocument(inFile);
}
