using System.Numerics;
using SkiaSharp;
using Stagix;
using Varnolo.Avatars.Rig;
using static Varnolo.Art.Avatars.Outlines;

namespace Varnolo.Art.Avatars;

/// <summary>Steam from the ears of someone who is very angry.</summary>
static class Steam
{
    public static readonly ExpressionComponent Template = new(ExpressionComponent.Lifetimes.Expression) { Mold = new(Build) };

    private static readonly (int Side, SKPath Cloud)[] Clouds =
        [.. ((int[])[-1, 1]).Select(static side => (side, All(Dot(side * .5, -.02, .09), Dot(side * .5 + .07, .01, .07), Dot(side * .5 - .07, .015, .065))))];

    private static Stagenode Build()
    {
        var blends = new List<Blend>();
        var root = new Stagenode("Steam") { new ExpressionComponent(ExpressionComponent.Lifetimes.Expression), new Attach("Head", AvatarSpaces.Body), new SortingGroup(), new RenderIndex(AvatarSpaces.Jewelry), new BlendManager() };
        var head = Joints.Places["Head"];
        foreach (var (side, cloud) in Clouds)
            for (var i = 0; i < 3; i++)
            {
                var position = new Vector2(side * .5f, -.02f);
                var puff = new Stagenode("Puff")
                {
                    Position = new((position.X - head.X) * AvatarDrawList.Unit, (head.Y - position.Y) * AvatarDrawList.Unit),
                };
                puff.Add(new AvatarShape(cloud, position) { Color = Color.White with { A = .9f }, IsLit = false });
                root.Add(puff);
                // The puffs appear in turn. Each is small at the ear, grows as it rises and vanishes.
                blends.Add(new(puff)
                {
                    BlendEnds = new([Key(0, 0, 0, 0), Key(.1f + .14f * i, 0, 0, 0), Key(.3f + .14f * i, side * 11, 16, .9f), Key(.55f + .14f * i, side * (15 + 4 * i), 52, 1.25f), Key(.7f + .14f * i, side * (17 + 5 * i), 76, 0), Key(1, 0, 0, 0)]),
                });
            }
        root.Add(new Stagenode("Blenders") { new BlenderSet(), new Stagenode("Steam") { new Blender($"Propagate {Gestures.Steam}") { Blends = blends, Ratio = 0 } } });
        return root;

        static OvrinaU.DictumPairFB Key(float ratio, float x, float y, float size) => new(ratio, BlendEnd.Flat(x, y, 0, size, size));
    }
}
