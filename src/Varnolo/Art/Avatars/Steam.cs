using System.Numerics;
using SkiaSharp;
using Stagix;
using Varnolo.Avatars.Rig;
using static Varnolo.Art.Avatars.Outlines;

namespace Varnolo.Art.Avatars;

/// <summary>Steam from the ears of someone who is very angry.</summary>
static class Steam
{
    private const int PuffsPerEar = 3;

    /// <summary>Listed as a piece of the angry expression. Its mold builds the steam that really appears, each time that someone gets angry.</summary>
    public static readonly ExpressionComponent Template = new(ExpressionComponent.Lifetimes.Expression) { Mold = new(Build) };

    private static readonly (int Side, SKPath Cloud)[] Clouds = [(-1, BuildCloud(-1)), (1, BuildCloud(1))];

    private static SKPath BuildCloud(int side) => All(Dot(side * .5, -.02, .09), Dot(side * .5 + .07, .01, .07), Dot(side * .5 - .07, .015, .065));

    private static Stagenode Build()
    {
        var blends = new List<Blend>();
        var root = new Stagenode("Steam")
        {
            new ExpressionComponent(ExpressionComponent.Lifetimes.Expression), new Attach("Head", AvatarSpaces.Body),
            new SortingGroup(), new RenderIndex(AvatarSpaces.Jewelry),
        };
        var head = Joints.Places["Head"];
        foreach (var (side, cloud) in Clouds)
        {
            var ear = new Vector2(side * .5f, -.02f);
            var earOnHead = PieceBuilder.ToNodePosition(ear, head);
            for (var i = 0; i < PuffsPerEar; i++)
            {
                var puff = new Stagenode("Puff") { Position = earOnHead };
                puff.Add(new AvatarShape(cloud, origin: ear) { Color = Color.White with { A = .9f }, IsLit = false });
                root.Add(puff);
                blends.Add(new(puff) { Poses = [.. BuildMovement(side, i)] });
            }
        }
        PieceBuilder.AddBlenders(root, new Dictionary<string, List<Blend>> { [Gestures.Steam] = blends });
        return root;
    }

    // The puffs appear in turn. Each is small at the ear, grows as it rises and vanishes.
    private static IEnumerable<(float Ratio, BlendEnd Pose)> BuildMovement(int side, int puff)
    {
        var delay = .14f * puff;
        return
        [
            Key(0, x: 0, y: 0, size: 0),
            Key(.1f + delay, x: 0, y: 0, size: 0),
            Key(.3f + delay, x: side * 11, y: 16, size: .9f),
            Key(.55f + delay, x: side * (15 + 4 * puff), y: 52, size: 1.25f),
            Key(.7f + delay, x: side * (17 + 5 * puff), y: 76, size: 0),
            Key(1, x: 0, y: 0, size: 0),
        ];

        static (float, BlendEnd) Key(float ratio, float x, float y, float size) => (ratio, BlendEnd.Flat(x, y, degrees: 0, size, size));
    }
}
