#include "engine/core/Template.h"
#include "engine/core/Life.h"
#include "engine/core/Log.h"
#include "engine/core/SceneFile.h"
#include "engine/core/Text.h"
#include <stdexcept>

RESOURCE(Template, "xml");

void (*Template::sDressStandIn)(SceneObject &ioObject) = nullptr;

Template::Template() : m_Parameters(new Parameters), m_Shelf(&Life::NewRoot(false)) { }

/// Destroys the template's objects at once, so that the same call of DropUnused also frees the resources that these objects hold
Template::~Template()
{
	Life::FreeInactiveRoot(*m_Shelf);
	if (m_Bench != nullptr) Life::FreeInactiveRoot(*m_Bench);
}

SceneObject &Template::GetObject() const
{
	if (m_Object == nullptr && !m_Parameters->m_Values.empty())
	{
		try { m_Object = &Build(*m_Shelf, *m_Parameters); }
		catch (const std::exception &e) { Log::Error(m_Text->GetPlace(m_Text->GetRoot()), e.what()); }
	}
	if (m_Object == nullptr)
	{
		m_Object = &Life::NewObject("Missing", *m_Shelf);
		if (sDressStandIn != nullptr) sDressStandIn(*m_Object);
	}
	return *m_Object;
}

SceneObject &Template::MakeObject(std::string_view inName) { return *(m_Object = &Life::NewObject(inName, *m_Shelf)); }

void Template::Load(const std::string &inFile)
{
	m_Text = SceneText::Read(inFile, "template");
	for (pugi::xml_attribute a : m_Text->GetRoot().attributes()) m_Parameters->m_Values[a.name()] = a.value();
	const std::runtime_error notOne(Text(inFile, ": a template holds one <object> or <use>"));
	const pugi::xml_node content = m_Text->GetRoot().first_child();
	if (!content || content.next_sibling()) throw notOne;

	// A template with parameters builds its default object only when GetObject is called: building it may load models that no use of the template shows
	if (!m_Parameters->m_Values.empty()) return;
	SceneBuilder(*m_Text).BuildAll(*m_Shelf);
	if (m_Shelf->GetChildren().size() != 1) throw notOne;
	m_Object = m_Shelf->GetChildren().front();
}

SceneObject &Template::Build(SceneObject &inParent, const Parameters &inGiven) const
{
	if (inGiven.m_Values.empty()) return Life::CopyTree(GetObject(), inParent);
	Parameters all = inGiven;
	all.m_Values.insert(m_Parameters->m_Values.begin(), m_Parameters->m_Values.end());
	if (m_Bench == nullptr) m_Bench = &Life::NewRoot(false);
	std::pair<const Template *, Parameters> use(this, all);
	static std::vector<decltype(use)> building;
	auto isSame = [&use](const auto &inOuter) { return inOuter.first == use.first && inOuter.second.m_Values == use.second.m_Values; };
	if (std::ranges::any_of(building, isSame)) throw std::runtime_error(Text("template \"", GetPath(), "\" uses itself"));
	building.push_back(std::move(use));
	struct Done { ~Done() { building.pop_back(); } } done;

	const size_t before = m_Bench->GetChildren().size();
	SceneBuilder(*m_Text, all).BuildAll(*m_Bench);			// The copy is built under m_Bench, since its references must lead to its own objects only
	if (m_Bench->GetChildren().size() == before) throw std::runtime_error(Text("template \"", GetPath(), "\" gave no object"));
	return Life::Attach(*m_Bench->GetChildren().back(), inParent);
}
