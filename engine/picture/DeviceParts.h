#pragma once
#include "engine/picture/Device.h"
#include <OgreGpuProgram.h>
#include <OgreHardwareIndexBuffer.h>
#include <OgreHardwareVertexBuffer.h>
#include <OgreMaterial.h>
#include <OgreTexture.h>
#include <unordered_set>

// For the files that know the drawing library

/// Base of what is kept for a resource. Closing the device empties all of them, and whoever needs one again fills it anew
struct Device::Copy
{
						Copy()												{ GetAll().insert(this); }
						Copy(const Copy &) = delete;
	virtual				~Copy()												{ GetAll().erase(this); }
	virtual void		Empty() = 0;

	uint32_t			m_Version = 0;										///< The resource's version when it was last copied
	/// Outlives static resources
	static std::unordered_set<Copy *> &GetAll()							{ static auto &all = *new std::unordered_set<Copy *>; return all; }
};

struct Device::TextureCopy final : Copy
{
						~TextureCopy() override								{ Empty(); }
	void				Empty() override;
	void				Fill(const Texture &inTexture);
	void				Fill(const Mirror &inMirror);

	Ogre::TexturePtr	m_Texture;
	bool				m_HasPixels = false;								///< False until the texture is decoded: the loading screen may draw it earlier
};

struct Device::MeshCopy final : Copy
{
						~MeshCopy() override								{ Empty(); }
	void				Empty() override;
	void				Fill(const Mesh &inMesh);
	template <class T> void	FillStream(uint16_t inStream, const std::vector<T> &inValues, Ogre::VertexElementType inType, Ogre::VertexElementSemantic inMeaning,
		int inIndex = 0);

	std::unique_ptr<Ogre::VertexData> m_Vertices;
	std::unique_ptr<Ogre::IndexData> m_Indices;
	// ---- Meshes that change often get larger buffers
	size_t				GetRoom(size_t inSize) const						{ return m_NumFills > 1? inSize * 3 / 2 : inSize; }
	Ogre::HardwareBufferUsage GetUsage() const							{ return m_NumFills > 1? Ogre::HBU_CPU_TO_GPU : Ogre::HBU_GPU_ONLY; }

	int					m_NumFills = 0;
	bool				m_IsTinted = false;									///< It has vertex colours other than white
};

/// The programs that one shader's text gives with different switches
struct Device::ShaderCopy final : Copy
{
						~ShaderCopy() override								{ Empty(); }
	void				Empty() override;
	void				Fill(const Shader &)								{ Empty(); m_IsBroken = false; }

	struct Programs { std::string m_Switches, m_Vertex, m_Pixel; };			///< m_Vertex and m_Pixel are the programs' names in the library
	const Programs &	GetPrograms(const Shader &inShader, const std::string &inSwitches);

	std::vector<Programs> m_Programs;
	bool				m_IsBroken = false;									///< The error has been reported
};

/// All state for drawing a material in one way
struct Device::Pass
{
	/// The differences between the passes of one material
	struct Key
	{
		bool			operator == (const Key &) const = default;

		bool			m_IsSkinned, m_IsTinted, m_IsFoggy, m_IsForLastPass;
		int				m_NumLamps;
		const Texture *	m_LightMap;
		Mirror *		m_Mirror;
	};

	/// The values of one of the two programs
	struct Values
	{
		static constexpr size_t cNone = ~size_t(0);

		void			Find(const Ogre::GpuProgramParametersSharedPtr &inParameters);
		void			Set(size_t inPlace, const void *inRows, int inCount) const
		{
			if (inPlace != cNone) m_Parameters->_writeRawConstants(inPlace, static_cast<const float *>(inRows), size_t(inCount) * 4);
		}
		void			SetView(const View &inView) const;
		void			SetMaterial(const Material &inMaterial) const;

		Ogre::GpuProgramParametersSharedPtr m_Parameters;
		size_t			m_View, m_Eye, m_Exposure, m_Fog;
		size_t			m_Bones, m_Lamps, m_Probe, m_MainLight, m_Clearness;	///< Values that change with each object
		struct OfMaterial { MaterialValue m_Value; size_t m_Place, m_Size; };
		std::vector<OfMaterial> m_OfMaterial;
	};

						Pass(const Key &inKey, const Material &inMaterial, const DrawCall &inCall);
						~Pass();
	void				SetMaterial(const Material &inMaterial) const;

	Key					m_Key;
	Ogre::MaterialPtr	m_Material;
	Ogre::Pass *		m_Pass;
	Values				m_Vertex, m_Pixel;
	struct Unit { std::string m_Name; Res<Texture> m_Texture; };
	std::vector<Unit>	m_Units;											///< Its textures by their names in the shader
	Res<Mirror>			m_Mirror;											///< Comes after m_Units

private:
	void				AddTexture(const std::string &inName, const Res<Texture> &inTexture);
	void				AddMirror(Mirror *inMirror);
	void				SetPrograms(const ShaderCopy::Programs &inPrograms);
	void				SetState(const Material &inMaterial);
	std::string			GetSwitches(const Material &inMaterial) const;
};

struct Device::MaterialCopy final : Copy
{
						~MaterialCopy() override							{ Empty(); }
	void				Empty() override									{ m_Passes.clear(); }
	void				Fill(const Material &inMaterial);
	Pass &				GetPass(const Material &inMaterial, const DrawCall &inCall, bool inIsTinted, bool &outIsNew);

	std::vector<std::unique_ptr<Pass>> m_Passes;

private:
	/// The state that passes are built for. The material's other values are only written into them
	struct Plan
	{
		bool			Fits(const Material &inMaterial) const;

		Res<Shader>		m_Shader;
		EBlend			m_Blend;
		bool			m_TestsDepth, m_WritesDepth, m_IsTwoSided;
		size_t			m_NumValues;
		std::vector<std::pair<MaterialValue, Res<Texture>>> m_Textures;
	};
	Plan				m_Plan;
};

template <class CopyOf, class T> CopyOf &Device::GetCopy(const T &inResource)
{
	const GpuCopy &drawn = inResource.m_GpuCopy;
	if (drawn.m_Copy == nullptr) drawn.m_Copy = std::make_shared<CopyOf>();
	CopyOf &copy = *static_cast<CopyOf *>(drawn.m_Copy.get());
	if (copy.m_Version != drawn.m_Version)
	{
		copy.m_Version = drawn.m_Version;
		copy.Fill(inResource);
	}
	return copy;
}
