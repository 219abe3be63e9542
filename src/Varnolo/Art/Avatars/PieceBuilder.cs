using System.Numerics;
using Stagix;
using Varnolo.Avatars.Rig;
namespace Varnolo.Art.Avatars;

/// <summary>Converts the parts of a drawing to a component of the rig.</summary>
static class PieceBuilder
{
    /// <summary>Creates the template for a piece. It isn't drawn: each avatar that wears the piece gets a node that the template's mold builds.</summary>
    public static AvatarComponent CreateTemplate(PieceDrawing piece)
    {
        var template = CreateComponent(piece, mold: new(() => BuildNode(piece)));
        // A component can't be used without a node, not even a template.
        var node = new Stagenode(piece.Id);
        node.Add(template);
        return template;
    }

    /// <summary>Adds blenders that move the avatar's pieces along with the avatar's own motions.</summary>
    /// <param name="blends">The moving nodes for each motion.</param>
    public static void AddBlenders(Stagenode root, IReadOnlyDictionary<string, List<Blend>> blends)
    {
        var set = new Stagenode("Blenders") { new BlenderSet() };
        foreach (var (motion, blendsOfMotion) in blends)
        {
            var blender = new Blender($"Propagate {motion}") { Blends = blendsOfMotion, Ratio = Gestures.Rest[motion] };
            set.Add(new Stagenode(motion) { blender });
        }
        root.Add(set);
    }

    /// <param name="mold">Builds the piece's node. Only templates have one.</param>
    private static AvatarComponent CreateComponent(PieceDrawing piece, Stagemold? mold) =>
        new(piece.Space) { Id = piece.Id, Mold = mold, Type = TypeOf(piece.Space) };

    private static AvatarComponentSet.Type TypeOf(string space) =>
        space is AvatarSpaces.Hats or AvatarSpaces.Glasses or AvatarSpaces.Jewelry ? AvatarComponentSet.Type.Accessory : AvatarComponentSet.Type.Feature;

    private static Stagenode BuildNode(PieceDrawing piece)
    {
        var builder = new NodeBuilder(piece);
        var traits = builder.FindTraits(piece.Parts).Distinct().Select(static name =>
            new TraitDefinition { Name = name, Color = AvatarColours.Traits[name].Colors[0], ColorSet = AvatarColours.Traits[name] });
        var root = new Stagenode(piece.Space)
        {
            CreateComponent(piece, mold: null),
            // The colours that players can choose
            new TraitDefiner(traits),
            // The layer in which the whole piece is drawn
            new SortingGroup(), new RenderIndex(piece.LayerSpace),
        };
        var origin = Vector2.Zero;
        if (piece.Follows is { } joint)
        {
            root.Add(new Attach(joint, AvatarSpaces.Body));
            origin = Joints.Places[joint];
        }
        builder.AddParts(root, piece.Parts, origin);
        if (builder.Blends.Count > 0) AddBlenders(root, builder.Blends);
        return root;
    }

    /// <summary>Converts a position in a drawing, where y points down, to the coordinates of the node at the origin, where y points up.</summary>
    public static Vector2 ToNodePosition(Vector2 position, Vector2 origin) =>
        new((position.X - origin.X) * AvatarDrawList.Unit, (origin.Y - position.Y) * AvatarDrawList.Unit);

    private sealed class NodeBuilder(PieceDrawing piece)
    {
        /// <summary>The name of the body's <see cref="Holder"/> for other pieces' parts behind the shoulders.</summary>
        private const string HolderName = "Behind";

        /// <summary>The node with the <see cref="Submission"/>s for the body's holder. Null if the piece has none so far.</summary>
        private Stagenode? _submissions;

        /// <summary>The moving nodes for each motion.</summary>
        public Dictionary<string, List<Blend>> Blends { get; } = [];

        public IEnumerable<string> FindTraits(IEnumerable<Part> parts) => parts.SelectMany(part => part switch
        {
            Flat { Ink.Trait.Length: > 0 } flat => [flat.Ink.Trait],
            Grouped group => FindTraits(group.Parts),
            Regional region => FindTraits(region.Parts),
            BehindShoulders behindShoulders => FindTraits(behindShoulders.Parts),
            Jointed joint => FindTraits(joint.Parts),
            InOtherLayer otherLayer => FindTraits(otherLayer.Parts),
            _ => (IEnumerable<string>)[],
        });

        /// <param name="origin">The node's position in the avatar.</param>
        public void AddParts(Stagenode node, IEnumerable<Part> parts, Vector2 origin)
        {
            foreach (var part in parts) AddPart(node, part, origin);
        }

        private void AddPart(Stagenode node, Part part, Vector2 origin)
        {
            switch (part)
            {
                case Flat flat:
                    node.Add(CreateShape(flat.Ink, new AvatarShape(flat.Path, origin) { Stroke = flat.Line, IsLit = piece.IsLit }));
                    break;
                case Grouped group:
                    AddParts(node, group.Parts, origin);
                    break;
                case Regional region:
                    // Hides these parts while another piece with a higher priority occupies the region.
                    var visualSpace = new VisualSpace(region.Region) { InheritPriority = false, Priority = FindPriority(region.Region) };
                    var regionNode = new Stagenode("Region") { visualSpace };
                    node.Add(regionNode);
                    AddParts(regionNode, region.Parts, origin);
                    break;
                case InOtherLayer otherLayer:
                    var layerNode = new Stagenode(otherLayer.Space) { new SortingGroup(), new RenderIndex(otherLayer.Space) };
                    node.Add(layerNode);
                    AddParts(layerNode, otherLayer.Parts, origin);
                    break;
                case HolderBehindShoulders:
                    node.Add(new Stagenode(HolderName) { new Holder() });
                    break;
                case BehindShoulders behindShoulders:
                    AddBehindShoulders(node, behindShoulders);
                    break;
                case Jointed joint:
                    var jointNode = CreateJoint(node, joint.Name, joint.Place, origin);
                    // Other pieces can follow the joints that have a fixed place, such as the head.
                    if (Joints.Places.ContainsKey(joint.Name)) jointNode.Add(new Target());
                    AddParts(jointNode, joint.Parts, joint.Place);
                    break;
                case Flushed flush:
                    AddFlush(node, flush, origin);
                    break;
                case Lips lips:
                    AddMouth(node, lips.Style, origin);
                    break;
            }
        }

        private int FindPriority(string region)
        {
            // The only hats that cover the ears are scarves. They hide earrings, although jewellery is usually in front of hats.
            var isScarf = piece.Space == AvatarSpaces.Hats && region == Regions.Ears;
            return isScarf ? int.MaxValue : AvatarSpaces.Order.GetSortingIndex(piece.Space);
        }

        /// <summary>
        /// Adds parts that belong to this piece but must be drawn behind the body's shoulders, such as long hair. The piece only gets an inactive node with a
        /// mold. When it's put on an avatar, the <see cref="SubmissionManager"/> builds the parts in the body's holder.
        /// </summary>
        private void AddBehindShoulders(Stagenode node, BehindShoulders behindShoulders)
        {
            if (_submissions == null)
            {
                _submissions = new("Submissions") { new SubmissionManager() };
                node.Add(_submissions);
            }
            var holder = new Submission.HolderAddress(HolderName, AvatarSpaces.Body);
            var submission = new Stagenode($"Behind {_submissions.Children.Count}")
            {
                new Submission(holder) { Mold = new Stagemold(() => BuildBehindShoulders(behindShoulders)) },
            };
            _submissions.Add(submission);
            submission.Active = false;
        }

        private Stagenode BuildBehindShoulders(BehindShoulders behindShoulders)
        {
            var node = new Stagenode { new SortingGroup(), new RenderIndex(AvatarSpaces.Body) };
            AddParts(node, behindShoulders.Parts, Joints.Places["Head"]);
            return node;
        }

        private Stagenode CreateJoint(Stagenode parent, string name, Vector2 position, Vector2 origin)
        {
            var joint = new Stagenode(name) { Position = ToNodePosition(position, origin) };
            parent.Add(joint);
            foreach (var (motion, keys) in Gestures.Of(name)) AddBlend(joint, motion, keys);
            return joint;
        }

        private void AddBlend(Stagenode node, string motion, IEnumerable<(float Ratio, BlendEnd Pose)> keys)
        {
            if (!Blends.TryGetValue(motion, out var blends))
            {
                blends = [];
                Blends[motion] = blends;
            }
            blends.Add(new(node) { Poses = [.. keys] });
        }

        /// <summary>
        /// Adds a colour that appears when the face flushes. Moods can only move nodes, not fade colours. So they move an invisible point, and the farther it is
        /// from its place, the more opaque the colour becomes.
        /// </summary>
        private void AddFlush(Stagenode node, Flushed flush, Vector2 origin)
        {
            var fixedPoint = new Stagenode("Calm");
            var movedPoint = CreateJoint(node, "Flush", origin, origin);
            node.Add(fixedPoint);
            node.Add(new Stagenode("Flush colour")
            {
                new AvatarShape(flush.Path, origin) { Color = flush.Ink.Color with { A = 0 }, IsLit = false },
                new AlphaFader(movedPoint, fixedPoint),
            });
        }

        private void AddMouth(Stagenode node, MouthStyle style, Vector2 origin)
        {
            var mouth = new Stagenode("Mouth") { Position = ToNodePosition(Vector2.Zero, origin) };
            var points = new Dictionary<MouthPoint, Stagenode>();
            foreach (var point in Enum.GetValues<MouthPoint>())
            {
                var pointNode = new Stagenode($"{point}");
                points[point] = pointNode;
                mouth.Add(pointNode);
                AddBlend(pointNode, Gestures.Smile, MouthMoods.Smile(point, style.Width));
                AddBlend(pointNode, Gestures.Crooked, MouthMoods.Crooked(point));
            }
            mouth.Add(CreateShape(style.Ink, new MouthShape(style, points) { IsLit = false }));
            node.Add(mouth);
        }

        private static Stagenode CreateShape(Ink ink, AvatarShape shape)
        {
            var node = new Stagenode("Shape") { shape };
            if (ink.Trait.Length > 0) node.Add(new ColorTrait(ink.Trait) { Multiplier = ink.Color });
            else shape.Color = ink.Color;
            return node;
        }
    }
}
