#include "game/services/GoogleResources.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include <map>
#include <pugixml.hpp>

static std::optional<std::map<std::string, std::string>> sResourceTable;	// Empty until the resource file has been read
static const bool sIsAdded = AddFacility(EMoment::Restart, []() { sResourceTable.reset(); });

static std::string ToUpper(std::string inText)
{
	for (char &c : inText)
		if (c >= 'a' && c <= 'z') c += 'A' - 'a';
	return inText;
}

static void Complain(std::string_view inProblem) { Log::Error("Error loading GoogleResources: ", inProblem); }

/// Adds an entry of the resource file to the table. A faulty entry is skipped and logged
static void AddNodeToTable(const pugi::xml_node &inNode)
{
	const std::string name = inNode.attribute("name").value();
	if (name.empty()) return Complain("a string has no name");
	if (name == "app_id") return;
	const std::string innerText = pugi::xpath_query("string(.)").evaluate_string(inNode);
	if (!sResourceTable->emplace(ToUpper(name), innerText).second) Complain(name + " is there twice");
}

static void ReadXMLFile()
{
	std::string text;
	if (!Resources::ReadText(GoogleResources::ANDROID_RESOURCES, text)) return;
	sResourceTable.emplace();
	pugi::xml_document document;
	if (const pugi::xml_parse_result read = document.load_buffer(text.data(), text.size()); !read) return Complain(read.description());
	const pugi::xml_node resources = document.select_node("//resources").node();
	if (!resources) return Complain("there is no element \"resources\"");
	for (const pugi::xml_node &node : resources.children())
		if (ToUpper(node.name()) == "STRING") AddNodeToTable(node);
}

std::string GoogleResources::GetResource(const std::string &inResourceID)
{
	if (!sResourceTable) ReadXMLFile();
	if (!sResourceTable) return { };
	const auto found = sResourceTable->find(ToUpper(inResourceID));
	return found != sResourceTable->end()? found->second : "";
}
