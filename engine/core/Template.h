#pragma once
#include "engine/core/Resource.h"

class Parameters;
class SceneObject;
class SceneText;

/// An object tree to be copied into the world: "Kit/Door" is content/Kit/Door.xml. No step of the template itself ever runs
class Template final : public Resource
{
public:
	RESOURCE_CLASS(Template);
						Template();
						~Template() override;
	void				Load(const std::string &inFile) override;
	SceneObject &		MakeObject(std::string_view inName);		///< Makes the root object, for templates from other formats (Resources::AddFormat)

	SceneObject &		GetObject() const;							///< To read the values that designers set. A stand-in when the file is no good
						operator const SceneObject & () const		{ return GetObject(); }	///< World::Copy(*m_Bullet, muzzle)
	const Parameters &	GetParameters() const						{ return *m_Parameters; }	///< With their defaults
	static void			(*sDressStandIn)(SceneObject &ioObject);	///< Makes a stand-in visible; the renderer sets this hook

	SceneObject &		Build(SceneObject &inParent, const Parameters &inGiven) const;		///< For scene files

private:
	std::shared_ptr<const SceneText> m_Text;
	std::unique_ptr<Parameters> m_Parameters;
	SceneObject *		m_Shelf;									///< Its own inactive root
	mutable SceneObject *m_Bench = nullptr;						///< An inactive root for building it with other parameters
	mutable SceneObject *m_Object = nullptr;
};
