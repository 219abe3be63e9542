using Stagix;
using Varnolo.Avatars.Rig;

namespace Varnolo.Art.Avatars;

/// <summary>The rig that all avatars share: the places for pieces, and the motions that every piece follows.</summary>
public static class AvatarRig
{
    public static readonly Stagemold Mold = new(static () => Build());

    /// <summary>Creates an avatar without any pieces.</summary>
    public static AvatarControl Create()
    {
        var node = Mold.Instantiate();
        RigStagelet.CreateAll(node);
        return node.Get<AvatarControl>()!;
    }

    /// <summary>Creates an avatar wearing an outfit.</summary>
    public static AvatarControl Dress(Outfit outfit)
    {
        var avatar = Create();
        avatar.TraitProvider = outfit;
        avatar.SetAvatarComponents(outfit.Pieces.Select(static piece => AvatarPieces.All[piece]));
        return avatar;
    }

    /// <summary>Creates a boss, who wears a crown on top of everything else.</summary>
    public static AvatarControl Crown(Outfit outfit)
    {
        var avatar = Dress(outfit);
        avatar.SetAvatarComponent(PieceBuilder.CreateTemplate(CrownPiece.At(AvatarPieces.HeightOf(outfit))));
        return avatar;
    }

    private static Stagenode Build()
    {
        var blenders = new Stagenode("Motions") { new BlenderSet(), new Gaze() };
        foreach (var (motion, rest) in Gestures.Rest) blenders.Add(new Stagenode(motion) { new Blender(motion) { Ratio = rest } });
        return new("Avatar")
        {
            new AvatarControl(), blenders,
            new Stagenode("Expressions") { new ExpressionManager(Expressions.All) },
            new Stagenode("Features") { new AvatarComponentSet(AvatarComponentSet.Type.Feature) },
            new Stagenode("Accessories") { new AvatarComponentSet(AvatarComponentSet.Type.Accessory) },
        };
    }
}
