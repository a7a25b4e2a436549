#include "engine/core/Log.h"
#include "engine/core/NestingLimit.h"
#include "engine/core/Text.h"
#include "engine/model/Gltf.h"
#include <charconv>
#include <cstring>
#include <filesystem>
#include <stdexcept>

template <class List> static auto &At(List &inList, int inIndex, const char *inWhat)
{
	if (inIndex < 0 || size_t(inIndex) >= inList.size()) throw std::runtime_error(Text("it has no ", inWhat, " ", inIndex));
	return inList[inIndex];
}

/// Fills a model from a file. Whatever a broken one says, nothing outside of its data is touched
class GltfReader
{
public:
						GltfReader(Model &outModel, const std::string &inFile) : m_Model(outModel), m_Path(inFile) { }
	void				ReadAll();

private:
	using Attributes = std::map<std::string, int>;

	void				Parse();
	template <class T> std::vector<T> ReadNumbers(int inAccessor, int inPerItem);
	template <class Item> std::vector<Item> ReadItems(int inAccessor);
	std::vector<Color>	ReadColors(int inAccessor);

	Res<Texture>		ReadTexture(int inTexture);
	void				ReadMaterial(const tinygltf::Material &inFrom);
	int					ReadMesh(int inMesh, int inSkin);
	void				AddVertices(Mesh &ioMesh, const Attributes &inAttributes);
	void				AddTriangles(Mesh &ioMesh, const tinygltf::Primitive &inFrom, uint32_t inFirst);
	std::vector<Pose>	ReadBindPoses(int inSkin);
	void				ReadNode(int inNode, int inParent);
	void				ReadClip(const tinygltf::Animation &inFrom);
	template <class T> AnimationClip::Curve<T> ReadCurve(const tinygltf::AnimationSampler &inFrom);

	Model &				m_Model;
	const std::string &	m_Path;
	tinygltf::Model		m_File;
	std::map<int, Res<Texture>> m_Images;
	std::map<std::pair<int, int>, int> m_PartOf;							///< By mesh and skin
	int					m_Depth = 0;
	bool				m_HasBlendedVertices = false;
	std::vector<int>	m_NodeOf;											///< In the model; -1 when it isn't in the scene
};

void Model::Load(const std::string &inFile) { GltfReader(*this, inFile).ReadAll(); }

void GltfReader::ReadAll()
{
	Parse();
	for (const tinygltf::Material &material : m_File.materials) ReadMaterial(material);
	std::vector<int> skinOf(m_File.meshes.size(), -1);						// Bind poses are the mesh's, with us
	for (const tinygltf::Node &node : m_File.nodes)
		if (node.mesh >= 0 && skinOf.size() > size_t(node.mesh) && skinOf[node.mesh] < 0) skinOf[node.mesh] = node.skin;
	for (size_t i = 0; i < skinOf.size(); ++i) ReadMesh(int(i), skinOf[i]);

	m_NodeOf.assign(m_File.nodes.size(), -1);
	if (m_File.scenes.empty()) throw std::runtime_error("it has no scene");
	for (int node : At(m_File.scenes, std::max(0, m_File.defaultScene), "scene").nodes) ReadNode(node, -1);
	for (size_t i = 0; i < m_NodeOf.size(); ++i)
		if (const int skin = m_File.nodes[i].skin; m_NodeOf[i] >= 0 && skin >= 0 && m_File.nodes[i].mesh >= 0)
			for (int joint : At(m_File.skins, skin, "skin").joints)
			{
				if (At(m_NodeOf, joint, "joint") < 0) throw std::runtime_error(Text("joint ", joint, " isn't in its scene"));
				m_Model.m_Nodes[m_NodeOf[i]].m_Bones.push_back(m_NodeOf[joint]);
			}
	for (const tinygltf::Animation &animation : m_File.animations) ReadClip(animation);
}

// ---- Data

void GltfReader::Parse()
{
	static constexpr std::string_view cQuantization = "KHR_mesh_quantization";
	tinygltf::TinyGLTF parser;
	parser.SetImageLoader([](tinygltf::Image *outImage, int, std::string *, std::string *, int, int, const unsigned char *inBytes, int inSize, void *)
	{
		outImage->image.assign(inBytes, inBytes + inSize);					// Decoded when a material shows it
		return true;
	}, nullptr);
	const std::string bytes = Resources::ReadFile(m_Path), folder = std::filesystem::path(m_Path).parent_path().string();
	std::string errors, warnings;
	const bool isGood = bytes.starts_with("glTF")
		? parser.LoadBinaryFromMemory(&m_File, &errors, &warnings, reinterpret_cast<const unsigned char *>(bytes.data()), unsigned(bytes.size()), folder)
		: parser.LoadASCIIFromString(&m_File, &errors, &warnings, bytes.data(), unsigned(bytes.size()), folder);
	if (!isGood) throw std::runtime_error(errors.substr(0, errors.find('\n')));
	for (const std::string &extension : m_File.extensionsRequired)
		if (extension != cQuantization && extension != "KHR_texture_transform" && extension != "KHR_materials_unlit") throw std::runtime_error(Text("it needs ", extension));
	for (const std::string &extension : m_File.extensionsUsed)
		if (extension != cQuantization) Log::Warning(m_Path, ": ", extension, " is left out");
}

template <class T, class Stored> static T ReadNumber(const unsigned char *inAt, bool inIsPart)
{
	Stored stored;
	std::memcpy(&stored, inAt, sizeof(stored));
	if constexpr (std::is_integral_v<Stored> && std::is_floating_point_v<T>)
		if (inIsPart) return std::max(T(-1), T(stored) / T(std::numeric_limits<Stored>::max()));
	return T(stored);
}

template <class T> std::vector<T> GltfReader::ReadNumbers(int inAccessor, int inPerItem)
{
	const tinygltf::Accessor &from = At(m_File.accessors, inAccessor, "accessor");
	if (from.sparse.isSparse) throw std::runtime_error("sparse accessors aren't understood");
	if (tinygltf::GetNumComponentsInType(from.type) != inPerItem) throw std::runtime_error(Text("accessor ", inAccessor, " holds something else than it should"));
	const tinygltf::BufferView &view = At(m_File.bufferViews, from.bufferView, "buffer view");
	const std::vector<unsigned char> &data = At(m_File.buffers, view.buffer, "buffer").data;
	const int step = from.ByteStride(view), size = tinygltf::GetComponentSizeInBytes(from.componentType);
	const size_t start = view.byteOffset + from.byteOffset, itemSize = size_t(size) * inPerItem;
	if (step <= 0 || view.byteOffset > data.size() || from.byteOffset > data.size() || from.count > data.size() || (from.count > 0 && start + (from.count - 1) * step + itemSize > data.size()))
		throw std::runtime_error(Text("accessor ", inAccessor, " reaches beyond the data"));

	std::vector<T> numbers;
	numbers.reserve(from.count * inPerItem);
	for (size_t item = 0; item < from.count; ++item)
		for (int i = 0; i < inPerItem; ++i)
		{
			const unsigned char *const at = &data[start + item * step + i * size];
			switch (from.componentType)
			{
			case TINYGLTF_COMPONENT_TYPE_FLOAT:				numbers.push_back(ReadNumber<T, float>(at, from.normalized)); break;
			case TINYGLTF_COMPONENT_TYPE_BYTE:				numbers.push_back(ReadNumber<T, int8_t>(at, from.normalized)); break;
			case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE:		numbers.push_back(ReadNumber<T, uint8_t>(at, from.normalized)); break;
			case TINYGLTF_COMPONENT_TYPE_SHORT:				numbers.push_back(ReadNumber<T, int16_t>(at, from.normalized)); break;
			case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT:	numbers.push_back(ReadNumber<T, uint16_t>(at, from.normalized)); break;
			case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT:		numbers.push_back(ReadNumber<T, uint32_t>(at, from.normalized)); break;
			default:										throw std::runtime_error(Text("accessor ", inAccessor, " holds an unknown kind of numbers"));
			}
		}
	return numbers;
}

template <class Item> std::vector<Item> GltfReader::ReadItems(int inAccessor)
{
	const std::vector<float> numbers = ReadNumbers<float>(inAccessor, sizeof(Item) / sizeof(float));
	std::vector<Item> items(numbers.size() * sizeof(float) / sizeof(Item));
	for (size_t i = 0; i < items.size(); ++i) std::memcpy(&items[i], &numbers[i * sizeof(Item) / sizeof(float)], sizeof(Item));
	return items;
}

std::vector<Color> GltfReader::ReadColors(int inAccessor)
{
	if (At(m_File.accessors, inAccessor, "accessor").type == TINYGLTF_TYPE_VEC4) return ReadItems<Color>(inAccessor);
	std::vector<Color> colors;
	for (const Vec3 &color : ReadItems<Vec3>(inAccessor)) colors.push_back({ color.x, color.y, color.z, 1 });
	return colors;
}

static std::string ReadExtra(const tinygltf::Value &inExtras, const char *inName)
{
	if (!inExtras.Has(inName)) return { };
	const tinygltf::Value &value = inExtras.Get(inName);
	return value.IsString()? value.Get<std::string>() : value.IsNumber()? ToText(float(value.GetNumberAsDouble())) : std::string();
}

// ---- Materials

/// "my%20logo.png" gives "my logo.png"
static std::string DecodeUri(std::string_view inUri)
{
	std::string name;
	for (size_t i = 0; i < inUri.size(); ++i)
	{
		uint8_t byte = 0;
		const char *const digits = inUri.data() + i + 1;
		const bool isEscape = inUri[i] == '%' && i + 2 < inUri.size() && std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2;
		name += isEscape? char(byte) : inUri[i];
		if (isEscape) i += 2;
	}
	return name;
}

Res<Texture> GltfReader::ReadTexture(int inTexture)
{
	const int index = At(m_File.textures, inTexture, "texture").source;
	const tinygltf::Image &image = At(m_File.images, index, "image");
	if (!image.uri.empty())												// A file of its own, which others may share
		return Resources::Load<Texture>(Resources::GetPathOf((std::filesystem::path(m_Path).parent_path() / DecodeUri(image.uri)).lexically_normal().string()));
	Res<Texture> &texture = m_Images[index];
	if (texture) return texture;
	texture = new Texture;
	try { texture->Decode({ reinterpret_cast<const char *>(image.image.data()), image.image.size() }); }
	catch (const std::exception &e) { Log::Error(m_Path, ": image \"", image.name, "\" is broken: ", e.what()); }
	return texture;
}

void GltfReader::ReadMaterial(const tinygltf::Material &inFrom)
{
	if (const std::string path = inFrom.name.find('/') == std::string::npos? "Materials/" + inFrom.name : inFrom.name; !inFrom.name.empty() && Resources::Has(Material::cClassName, path))
	{
		m_Model.m_Surfaces.push_back({ inFrom.name, Resources::Load<Material>(path) });
		return;
	}
	auto toColor = [](const std::vector<double> &inNumbers) { return inNumbers.size() < 3? Color{ 0, 0, 0, 1 } : Color{ float(inNumbers[0]), float(inNumbers[1]), float(inNumbers[2]), inNumbers.size() > 3? float(inNumbers[3]) : 1 }; };
	const tinygltf::PbrMetallicRoughness &look = inFrom.pbrMetallicRoughness;
	const Color base = toColor(look.baseColorFactor), shine = toColor(inFrom.emissiveFactor);
	const float most = std::max({ base.r, base.g, base.b }), brightest = std::max({ shine.r, shine.g, shine.b });
	const float glow = std::min(1.0f, brightest / std::max(most, brightest));
	const bool shinesAsItIs = GetDistance({ shine.r, shine.g, shine.b }, Vec3{ base.r, base.g, base.b } * glow) < 0.01f;		// Else the light's colour is the one to see

	const Res<Material> material(new Material);
	material->SetColor(Material::cColor, FromLight(shinesAsItIs? base : shine * (1 / brightest)).WithAlpha(base.a));
	material->SetNumber(cGlow, glow);
	material->SetNumber(cGloss, 1 - float(look.roughnessFactor));
	if (look.baseColorTexture.index >= 0) material->SetTexture(Material::cMainTexture, ReadTexture(look.baseColorTexture.index));
	material->m_Blend = inFrom.alphaMode == "BLEND"? EBlend::Alpha : inFrom.alphaMode == "MASK"? EBlend::CutOut : EBlend::Solid;
	material->m_IsTwoSided = inFrom.doubleSided;
	m_Model.m_Surfaces.push_back({ inFrom.name, material });
}

// ---- Meshes

/// As wanted, but fit for a path and unlike all others
template <class IsTaken> static std::string MakeName(const std::string &inWanted, const char *inElse, IsTaken inIsTaken)
{
	std::string wanted = inWanted.empty()? inElse : inWanted;
	std::replace(wanted.begin(), wanted.end(), '/', '_');
	std::string name = wanted;
	for (int number = 2; inIsTaken(name); ++number) name = Text(wanted, "_", number);
	return name;
}

int GltfReader::ReadMesh(int inMesh, int inSkin)
{
	const auto [known, isNew] = m_PartOf.try_emplace({ inMesh, inSkin }, int(m_Model.m_Parts.size()));
	if (!isNew) return known->second;
	const tinygltf::Mesh &from = At(m_File.meshes, inMesh, "mesh");
	auto isTaken = [this](const std::string &inName) { return std::any_of(m_Model.m_Parts.begin(), m_Model.m_Parts.end(), [&inName](const Model::Part &inPart) { return inPart.m_Name == inName; }); };
	Model::Part part{ MakeName(from.name, "Mesh", isTaken), new Mesh, { } };
	Mesh &mesh = *part.m_Mesh;
	std::map<Attributes, uint32_t> firstOf;									// Primitives may share their vertices
	bool hasNormals = true;
	for (const tinygltf::Primitive &primitive : from.primitives)
	{
		if (!primitive.targets.empty()) Log::Warning(m_Path, ": shape keys are left out");
		const auto [first, isOwn] = firstOf.try_emplace(primitive.attributes, uint32_t(mesh.m_Positions.size()));
		if (isOwn) AddVertices(mesh, primitive.attributes);
		AddTriangles(mesh, primitive, first->second);
		part.m_Materials.push_back(primitive.material);
		if (primitive.material >= 0) At(m_Model.m_Surfaces, primitive.material, "material");
		hasNormals &= primitive.attributes.contains("NORMAL");
	}
	if (!hasNormals) mesh.ComputeNormals();
	if (mesh.m_Tangents.empty()) mesh.ComputeTangents();
	if (inSkin >= 0) mesh.m_BindPoses = ReadBindPoses(inSkin);
	else mesh.m_Bones.clear();
	for (uint8_t bone : mesh.m_Bones)
		if (bone >= mesh.m_BindPoses.size()) throw std::runtime_error(Text("mesh \"", part.m_Name, "\" follows joints that its skin hasn't"));
	mesh.MarkChanged();
	m_Model.m_Parts.push_back(std::move(part));
	return known->second;
}

void GltfReader::AddVertices(Mesh &ioMesh, const Attributes &inAttributes)
{
	auto find = [&inAttributes](const char *inName) { const auto found = inAttributes.find(inName); return found != inAttributes.end()? found->second : -1; };
	const size_t first = ioMesh.m_Positions.size();
	for (const Vec3 &position : ReadItems<Vec3>(find("POSITION"))) ioMesh.m_Positions.push_back(Flip(position));
	const size_t count = ioMesh.m_Positions.size();
	auto add = [first, count](auto &ioStream, const auto &inItems, auto inElse, auto inTurn)
	{
		if (inItems.empty() && ioStream.empty()) return;
		ioStream.resize(first, inElse);										// Parts before it may have done without
		for (const auto &item : inItems) ioStream.push_back(inTurn(item));
		ioStream.resize(count, inElse);
	};
	auto read = [this, find]<class Item>(const char *inName, Item) { const int accessor = find(inName); return accessor < 0? std::vector<Item>() : ReadItems<Item>(accessor); };
	auto same = [](const Vec2 &inUV) { return inUV; };
	add(ioMesh.m_Normals, read("NORMAL", Vec3()), Vec3(), [](const Vec3 &inNormal) { return Flip(inNormal); });
	add(ioMesh.m_Tangents, read("TANGENT", Quat()), Vec3(), [](const Quat &inTangent) { return Flip(Vec3{ inTangent.x, inTangent.y, inTangent.z }); });
	add(ioMesh.m_UVs, read("TEXCOORD_0", Vec2()), Vec2(), same);
	add(ioMesh.m_LightUVs, read("TEXCOORD_1", Vec2()), Vec2(), same);
	add(ioMesh.m_Colors, find("COLOR_0") < 0? std::vector<Color>() : ReadColors(find("COLOR_0")), ~0u, [](const Color &inColor) { return FromLight(inColor).Pack(); });

	if (find("JOINTS_0") < 0) return add(ioMesh.m_Bones, std::vector<uint8_t>(), uint8_t(0), [](uint8_t inBone) { return inBone; });
	const std::vector<uint32_t> joints = ReadNumbers<uint32_t>(find("JOINTS_0"), 4);
	const std::vector<float> weights = ReadNumbers<float>(find("WEIGHTS_0"), 4);
	if (weights.size() < joints.size()) throw std::runtime_error("some vertices have no weights");
	if (std::ranges::any_of(weights, [](float inWeight) { return inWeight > 0.05f && inWeight < 0.95f; }) && !std::exchange(m_HasBlendedVertices, true))
		Log::Warning(m_Path, ": vertices with several weights follow only their heaviest bone");
	std::vector<uint8_t> bones;
	for (size_t i = 0; i < joints.size(); i += 4)							// One bone a vertex: the heaviest
	{
		const uint32_t joint = joints[std::max_element(&weights[i], &weights[i] + 4) - weights.data()];
		if (joint > 255) throw std::runtime_error("a mesh has no more than 256 joints");
		bones.push_back(uint8_t(joint));
	}
	add(ioMesh.m_Bones, bones, uint8_t(0), [](uint8_t inBone) { return inBone; });
}

void GltfReader::AddTriangles(Mesh &ioMesh, const tinygltf::Primitive &inFrom, uint32_t inFirst)
{
	std::vector<uint32_t> corners;
	const size_t count = ioMesh.m_Positions.size() - inFirst;
	if (inFrom.indices >= 0) corners = ReadNumbers<uint32_t>(inFrom.indices, 1);
	else for (uint32_t i = 0; i < count; ++i) corners.push_back(i);
	for (uint32_t &corner : corners)
	{
		if (corner >= count) throw std::runtime_error("a triangle has corners that its mesh hasn't");
		corner += inFirst;
	}
	Mesh::Part &part = ioMesh.m_Parts.emplace_back();
	part.m_FirstIndex = uint32_t(ioMesh.m_Indices.size());
	auto add = [&ioMesh](uint32_t inA, uint32_t inB, uint32_t inC) { ioMesh.m_Indices.insert(ioMesh.m_Indices.end(), { inA, inC, inB }); };
	if (inFrom.mode == TINYGLTF_MODE_TRIANGLES || inFrom.mode < 0)
		for (size_t i = 2; i < corners.size(); i += 3) add(corners[i - 2], corners[i - 1], corners[i]);
	else if (inFrom.mode == TINYGLTF_MODE_TRIANGLE_STRIP)
		for (size_t i = 2; i < corners.size(); ++i) add(corners[i - 2 + i % 2], corners[i - 1 - i % 2], corners[i]);
	else if (inFrom.mode == TINYGLTF_MODE_TRIANGLE_FAN)
		for (size_t i = 2; i < corners.size(); ++i) add(corners[0], corners[i - 1], corners[i]);
	else Log::Warning(m_Path, ": points and lines are left out");
	part.m_NumIndices = uint32_t(ioMesh.m_Indices.size()) - part.m_FirstIndex;
}

// ---- Nodes

/// Of 16 numbers, column by column. What can't be told by place, rotation and scale is lost
template <class T> static Pose ToPose(const T *inMatrix)
{
	auto column = [inMatrix](int inColumn) { return Vec3{ float(inMatrix[inColumn * 4]), float(inMatrix[inColumn * 4 + 1]), float(inMatrix[inColumn * 4 + 2]) }; };
	const Vec3 x = column(0), y = column(1), z = column(2);
	const float mirror = x.Cross(y).Dot(z) < 0? -1 : 1;
	return { column(3), Quat::LookAt(z, y), { x.GetLength() * mirror, y.GetLength(), z.GetLength() } };
}

std::vector<Pose> GltfReader::ReadBindPoses(int inSkin)
{
	const tinygltf::Skin &skin = At(m_File.skins, inSkin, "skin");
	std::vector<Pose> poses;
	if (skin.inverseBindMatrices >= 0)
	{
		const std::vector<float> numbers = ReadNumbers<float>(skin.inverseBindMatrices, 16);
		for (size_t i = 0; i < numbers.size(); i += 16) poses.push_back(Flip(ToPose(&numbers[i])));
	}
	poses.resize(skin.joints.size());
	return poses;
}

void GltfReader::ReadNode(int inNode, int inParent)
{
	const NestingLimit limit(m_Depth, 200, "nodes");
	const tinygltf::Node &from = At(m_File.nodes, inNode, "node");
	if (m_NodeOf[inNode] >= 0) throw std::runtime_error(Text("node ", inNode, " hangs in two places"));
	m_NodeOf[inNode] = int(m_Model.m_Nodes.size());
	auto isTaken = [this, inParent](const std::string &inName) { return std::any_of(m_Model.m_Nodes.begin(), m_Model.m_Nodes.end(), [&](const Model::Node &inOther) { return inOther.m_Parent == inParent && inOther.m_Name == inName; }); };
	const std::string name = MakeName(from.name, "Node", isTaken);
	Model::Node &node = m_Model.m_Nodes.emplace_back();
	node.m_Name = name;
	node.m_Parent = inParent;
	node.m_Tag = ReadExtra(from.extras, "tag");
	node.m_Layer = ReadExtra(from.extras, "layer");
	node.m_IsStatic = ReadExtra(from.extras, "static") == "true";
	if (const std::vector<double> &p = from.translation; p.size() == 3) node.m_Place.m_Position = { float(p[0]), float(p[1]), float(p[2]) };
	if (const std::vector<double> &r = from.rotation; r.size() == 4) node.m_Place.m_Rotation = Quat{ float(r[0]), float(r[1]), float(r[2]), float(r[3]) }.GetNormalized();
	if (const std::vector<double> &s = from.scale; s.size() == 3) node.m_Place.m_Scale = { float(s[0]), float(s[1]), float(s[2]) };
	if (from.matrix.size() == 16) node.m_Place = ToPose(from.matrix.data());
	node.m_Place = Flip(node.m_Place);
	if (from.mesh >= 0) node.m_Part = ReadMesh(from.mesh, from.skin);
	const int parent = m_NodeOf[inNode];
	for (int child : from.children) ReadNode(child, parent);
}

// ---- Clips

static Vec3 Mix(const Vec3 &inA, const Vec3 &inB, float inWeightOfB)	{ return inA + inB * inWeightOfB; }
static Quat Mix(const Quat &inA, const Quat &inB, float inWeightOfB)	{ return { inA.x + inB.x * inWeightOfB, inA.y + inB.y * inWeightOfB, inA.z + inB.z * inWeightOfB, inA.w + inB.w * inWeightOfB }; }
static Vec3 Normalized(const Vec3 &inV)									{ return inV; }
static Quat Normalized(const Quat &inQ)									{ return inQ.GetNormalized(); }

template <class T> AnimationClip::Curve<T> GltfReader::ReadCurve(const tinygltf::AnimationSampler &inFrom)
{
	AnimationClip::Curve<T> curve;
	const std::vector<float> times = ReadNumbers<float>(inFrom.input, 1);
	const std::vector<T> values = ReadItems<T>(inFrom.output);
	const bool isCubic = inFrom.interpolation == "CUBICSPLINE";				// Each key: slope in, value, slope out
	if (times.empty() || values.size() < times.size() * (isCubic? 3 : 1)) throw std::runtime_error("a curve has too few values");
	for (size_t i = 0; i < times.size(); ++i)
		if (!(times[i] >= (i > 0? times[i - 1] : 0))) throw std::runtime_error("a curve's times don't rise");
	auto add = [&curve](float inTime, const T &inValue)
	{
		curve.m_Times.push_back(inTime);
		curve.m_Values.push_back(Normalized(inValue));
	};
	curve.m_IsStepped = inFrom.interpolation == "STEP";
	if (!isCubic)
		for (size_t i = 0; i < times.size(); ++i) add(times[i], values[i]);
	else add(times[0], values[1]);
	for (size_t i = 1; isCubic && i < times.size(); ++i)
	{
		const T &from = values[i * 3 - 2], &slopeOut = values[i * 3 - 1], &slopeIn = values[i * 3], &to = values[i * 3 + 1];
		const float length = times[i] - times[i - 1];
		const int steps = std::clamp(int(length * cSmoothSteps), 1, 1000);
		for (int step = 1; step <= steps; ++step)
		{
			const SmoothWeights weights(float(step) / float(steps), length);
			add(times[i - 1] + length * float(step) / float(steps), Mix(Mix(Mix(Mix(from, from, weights.m_From - 1), slopeOut, weights.m_SlopeOut), slopeIn, weights.m_SlopeIn), to, weights.m_To));
		}
	}
	return curve;
}

void GltfReader::ReadClip(const tinygltf::Animation &inFrom)
{
	const Res<AnimationClip> clip(new AnimationClip);
	auto isTaken = [this](const std::string &inName) { return std::any_of(m_Model.m_Clips.begin(), m_Model.m_Clips.end(), [&inName](const Res<AnimationClip> &inClip) { return inClip->m_Name == inName; }); };
	clip->m_Name = MakeName(inFrom.name, "Clip", isTaken);
	std::map<int, AnimationClip::NodeTrack> tracks;
	auto take = [&clip](auto &outCurve, auto inCurve, auto inTurn)
	{
		clip->m_Length = std::max(clip->m_Length, inCurve.m_Times.back());
		for (auto &value : inCurve.m_Values) value = inTurn(value);
		if (std::count(inCurve.m_Values.begin(), inCurve.m_Values.end(), inCurve.m_Values[0]) == ptrdiff_t(inCurve.m_Values.size()))
		{
			inCurve.m_Times.resize(1);										// Programs like to write keys for all that stands still
			inCurve.m_Values.resize(1);
		}
		outCurve = std::move(inCurve);
	};
	for (const tinygltf::AnimationChannel &channel : inFrom.channels)
	{
		if (channel.target_node < 0) continue;
		const int node = At(m_NodeOf, channel.target_node, "node");
		if (node < 0) continue;
		const tinygltf::AnimationSampler &sampler = At(inFrom.samplers, channel.sampler, "sampler");
		if (channel.target_path == "translation") take(tracks[node].m_Positions, ReadCurve<Vec3>(sampler), [](const Vec3 &inPosition) { return Flip(inPosition); });
		else if (channel.target_path == "rotation") take(tracks[node].m_Rotations, ReadCurve<Quat>(sampler), [](const Quat &inRotation) { return Flip(inRotation); });
		else if (channel.target_path == "scale") take(tracks[node].m_Scales, ReadCurve<Vec3>(sampler), [](const Vec3 &inScale) { return inScale; });
	}
	for (auto &[node, track] : tracks)
	{
		track.m_Node = m_Model.GetPath(node);
		clip->m_Nodes.push_back(std::move(track));
	}
	clip->AddLines(ReadExtra(inFrom.extras, "clip"), Text(m_Path, ": clip \"", clip->m_Name, "\""));
	m_Model.m_Clips.push_back(clip);
}
