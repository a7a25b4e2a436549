#include "tools/kit/plans/Usage.h"
#include "engine/core/SceneFile.h"
#include "tools/kit/Maker.h"

XmlElement Put(const XmlElement &ioElement, const Stance &inStance)
{
	return ioElement.Set("at", inStance.m_At).Set("turn", Vec3{ 0, inStance.m_Yaw, 0 });
}

using Defaults = std::map<std::string, std::string>;

static Defaults ReadParameters(const std::string &inFile, const char *inRoot)
{
	AddSource(inFile);
	const auto text = SceneText::Read(inFile, inRoot);
	Defaults parameters;
	for (const pugi::xml_attribute &attribute : text->GetRoot().attributes()) parameters[attribute.name()] = attribute.value();
	return parameters;
}

/// Returns the parameters that a template declares. A model has none, so its file isn't read, and needn't be made yet
static Defaults ReadTemplateParameters(const Options::Value &inPath)
{
	if (!Resources::FindFile(inPath.m_Text, "model figure").empty()) return { };
	const std::string file = Resources::FindFile(inPath.m_Text, "xml glb gltf");
	if (file.empty()) inPath.m_Line.Fail("there is no template or model \"", inPath.m_Text, "\"");
	return file.ends_with(".xml")? ReadParameters(file, "template") : Defaults();
}

Usage Usage::OfPart(const XmlElement &ioIn, const Options::Value &inName)
{
	Usage usage;
	if (inName.m_Text == "none") return usage;
	const bool isPath = inName.m_Text.find('/') != std::string::npos;
	usage.m_Name = isPath? inName.m_Text : "Deck/" + inName.m_Text;
	const std::string file = Resources::FindFile(usage.m_Name, "part");
	if (file.empty()) inName.m_Line.Fail("there is no part ", usage.m_Name, ".part");
	usage.m_Parameters = ReadParameters(file, "part");
	usage.m_Element = ioIn.Add("use").Set("recipe", usage.m_Name);
	return usage;
}

Usage Usage::OfModel(const XmlElement &ioIn, const Options::Value &inPath)
{
	Usage usage;
	usage.m_Name = inPath.m_Text;
	usage.m_Parameters = ReadParameters(Resources::FindFile(usage.m_Name, "model"), "model");
	usage.m_Element = ioIn.Add("use").Set("recipe", usage.m_Name);
	return usage;
}

Usage Usage::OfTemplate(const XmlElement &ioIn, const Options::Value &inPath)
{
	Usage usage;
	usage.m_Name = inPath.m_Text;
	usage.m_Parameters = ReadTemplateParameters(inPath);
	usage.m_Element = ioIn.Add("use").Set("template", usage.m_Name);
	return usage;
}

bool Usage::TemplateTakes(const Options::Value &inPath, const std::string &inParameter)
{
	return ReadTemplateParameters(inPath).contains(inParameter);
}

float Usage::GetNumber(const std::string &inName) const
{
	const auto found = m_Parameters.find(inName);
	return found != m_Parameters.end()? std::strtof(found->second.c_str(), nullptr) : 0;
}

const Usage &Usage::Offer(const Options &inValues) const
{
	for (const auto &[name, value] : inValues.m_Values) Offer(name, value.m_Text);
	return *this;
}

const Usage &Usage::Give(const Options &inValues) const
{
	for (const auto &[name, value] : inValues.m_Values)
		if (!m_Parameters.contains(name)) value.m_Line.Fail(m_Name, " has no parameter \"", name, "\"");
	return Offer(inValues);
}
