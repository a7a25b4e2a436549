#pragma once
#include "engine/picture/Device.h"
#include <OgreGpuProgram.h>
#include <OgreHardwareIndexBuffer.h>
#include <OgreHardwareVertexBuffer.h>
#include <OgreMaterial.h>
#include <OgreTexture.h>
#include <unordered_set>

// For the files that know the drawing library

/// Base of what is kept for a resource. Closing the device empties all parts, and whoever needs one again fills it anew
struct Device::Part
{
						Part()												{ GetAll().insert(this); }
						Part(const Part &) = delete;
	virtual				~Part()												{ GetAll().erase(this); }
	virtual void		Empty() = 0;

	uint32_t			m_Version = 0;										///< The resource's when it was last looked at
	static std::unordered_set<Part *> &GetAll()							{ static auto &all = *new std::unordered_set<Part *>; return all; }	///< Outlives static resources
};

struct Device::TextureCopy final : Part
{
						~TextureCopy() override								{ Empty(); }
	void				Empty() override;
	void				Fill(const Texture &inTexture);

	Ogre::TexturePtr	m_Texture;
};

struct Device::MeshCopy final : Part
{
						~MeshCopy() override								{ Empty(); }
	void				Empty() override;
	void				Fill(const Mesh &inMesh);
	template <class T> void	FillStream(const std::vector<T> &inValues, Ogre::VertexElementType inType, Ogre::VertexElementSemantic inMeaning, int inIndex = 0);

	std::unique_ptr<Ogre::VertexData> m_Vertices;
	std::unique_ptr<Ogre::IndexData> m_Indices;
	int					m_NumFills = 0;										///< Meshes that change get buffers made for it
	bool				m_IsTinted = false;									///< By vertex colours other than white
};

/// The programs that one shader's text gives with different switches
struct Device::ShaderCopy final : Part
{
						~ShaderCopy() override								{ Empty(); }
	void				Empty() override;

	struct Programs
	{
		std::string		m_Switches;
		std::string		m_Vertex, m_Pixel;									///< Names in the library
	};
	static const Programs &GetPrograms(const Shader &inShader, const std::string &inSwitches);

	static std::string	Compile(Ogre::GpuProgramType inType, const std::string &inText, std::string &outError);

	std::vector<Programs> m_Programs;
};

/// All state for one way to draw with a material
struct Device::Pass
{
	/// A program's values that the engine sets
	struct Values
	{
		static constexpr size_t cNone = ~size_t(0);

		void			Find(const Ogre::GpuProgramParametersSharedPtr &inParameters);
		void			Set(size_t inPlace, const void *inRows, int inCount) const { if (inPlace != cNone) m_Parameters->_writeRawConstants(inPlace, static_cast<const float *>(inRows), size_t(inCount) * 4); }
		void			SetView(const View &inView) const;

		Ogre::GpuProgramParametersSharedPtr m_Parameters;
		size_t			m_View, m_Eye, m_Ambient, m_Fog;
		size_t			m_Bones, m_Lights, m_NumLights;						///< Change with each object
	};

						~Pass();

	/// What tells the passes of a material apart
	struct Key
	{
		bool			operator == (const Key &) const = default;

		bool			m_IsSkinned, m_IsTinted;
		int				m_NumLights;										///< Below 0: the shader is told each time
		const Texture *	m_LightMap;
	};
	Key					m_Key;
	Ogre::MaterialPtr	m_Material;
	Ogre::Pass *		m_Pass;
	Values				m_Vertex, m_Pixel;
	std::vector<Res<Texture>> m_Textures;									///< By unit
};

struct Device::MaterialCopy final : Part
{
						~MaterialCopy() override							{ Empty(); }
	void				Empty() override;
	void				Update(const Material &inMaterial);
	Pass &				GetPass(const Material &inMaterial, const DrawCall &inCall, bool inIsTinted);

	/// What passes are built for. All else that a material tells is only written into them
	struct Plan
	{
		bool			operator == (const Plan &) const = default;

		Res<Shader>		m_Shader;
		EBlend			m_Blend = EBlend::Solid;
		bool			m_TestsDepth = true, m_WritesDepth = true, m_IsTwoSided = false;
		std::vector<std::pair<MaterialValue, Res<Texture>>> m_Textures;
	};
	Plan				m_Plan;
	std::vector<std::unique_ptr<Pass>> m_Passes;

private:
	static void			SetValues(Pass &ioPass, const Material &inMaterial);
};
