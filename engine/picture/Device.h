#pragma once
#include "engine/picture/Light.h"
#include "engine/picture/Material.h"
#include "engine/picture/Mesh.h"
#include "engine/picture/Mirror.h"
#include "engine/picture/Picture.h"
#include <vector>

struct Row { float x, y, z, w; };
inline float		Product(const Row &inRow, const Vec3 &inPoint)			{ return inRow.x * inPoint.x + inRow.y * inPoint.y + inRow.z * inPoint.z + inRow.w; }
inline constexpr Row cAsItIs[4] = { { 1, 0, 0, 0 }, { 0, 1, 0, 0 }, { 0, 0, 1, 0 }, { 0, 0, 0, 1 } };	///< Moves nothing

/// What all that one camera draws has in common. The shaders know the members by their names without the prefix
struct View
{
	Row					m_View[4];											///< A point's products with them are its place in the picture
	Row					m_Eye;												///< Where it is
	Row					m_Exposure;											///< x: how much of the light the picture takes
	Row					m_Fog;												///< w: density
	bool				m_IsForLastPass = false;							///< The picture's alpha tells what glows, not what is covered
};

/// One mesh part with one material
struct DrawCall
{
	static constexpr int cMaxLamps = 4, cMaxBones = 64;

	Mesh *				m_Mesh;
	int					m_Part;
	Material *			m_Material;
	Mesh::Part			m_Range;											///< Unless empty, these indices in place of the part's
	const Row *			m_Bones = cAsItIs;									///< Three rows for each: from the mesh's space into the world
	int					m_NumBones = 1;
	bool				m_IsSkinned = false;								///< Vertices tell their bones
	const Lamp *		m_Lamps = nullptr;
	int					m_NumLamps = 0;										///< 0, 1, 2 or 4: each has programs of its own
	const Row *			m_Probe = nullptr;									///< Light from all sides in four rows, then how clearly the mirror shows: see content/Shaders/Surface.glsl
	const Picture::LightMap *m_LightMap = nullptr;
	Mirror *			m_Mirror = nullptr;
	bool				m_IsMirrored = false;								///< By a negative scale
};

/// The graphics card. Only the files named after it know the drawing library
struct Device
{
	enum class EDialect { Desktop, Mobile, OldMobile };						///< What the card speaks; small boards know the mobile one only, old phones its first form
	static inline std::vector<EDialect> sDialects{ EDialect::Desktop, EDialect::Mobile };	///< To be tried in this order

	static void			Open(unsigned long inWindow, int inWidth, int inHeight, bool inWaitsForDisplay);	///< Throws why it can't
	static void			Close();											///< What is kept of resources goes, too; it is made again after the next Open
	static bool			IsSoftware();
	static void			SetWindowSize(int inWidth, int inHeight);
	static void			SetShaderLevel(int inLevel);
	static void			ForgetMaterials();									///< And what only they hold, as old light maps

	static bool			Shows(const Texture &inTexture);					///< False for reliefs at the shader levels that have none
	static void			Upload(const Texture &inTexture);					///< Now, not when it is first drawn
	static bool			Holds(const Texture &inTexture);					///< Its present pixels

	static void			SetTarget(RenderTexture *inTarget);					///< None: the window
	static void			Clear(const Color *inColor);						///< The depth, and the colour if there is one
	static void			SetView(const View &inView);
	static void			Draw(const DrawCall &inCall);
	static void			Present();
	static void			Interrupt(void (*inDraw)());						///< Draws and presents something else, in the middle of any picture, and then goes back to its target and view
	static void			ReadWindow(Texture &outPicture);					///< Before it is presented

private:
	struct Copy;
	struct TextureCopy;
	struct MeshCopy;
	struct ShaderCopy;
	struct MaterialCopy;
	struct Pass;

	template <class CopyOf, class T> static CopyOf &GetCopy(const T &inResource);	///< Up to date
	static void			Use(Pass &ioPass);
	static void			PrepareForLamps(const DrawCall &inCall);
	static void			Open(EDialect inDialect, unsigned long inWindow, int inWidth, int inHeight, bool inWaitsForDisplay);

	static inline EDialect sDialect;
	static inline View	sView;
	static inline Pass *sUsed = nullptr;									///< Whose state is set
	static inline int	sShaderLevel = 1000;
	static inline bool	sIsAhead = false;									///< One triangle is enough to have programs made
};
