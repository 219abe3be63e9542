using Stagix;
using Varnolo.Avatars.Rig;

namespace Varnolo.Art.Avatars;

/// <summary>The one rig that everybody is built on: places for pieces, and the motions that all of them follow.</summary>
public static class AvatarRig
{
    public static readonly Stagemold Mold = new(static () => Build());

    /// <summary>A new avatar that wears nothing yet.</summary>
    public static AvatarControl Create()
    {
        var node = Mold.Instantiate();
        RigStagelet.CreateAll(node);
        return node.Get<AvatarControl>()!;
    }

    /// <summary>Somebody in all that an outfit names.</summary>
    public static AvatarControl Dress(Outfit outfit)
    {
        var avatar = Create();
        avatar.TraitProvider = outfit;
        avatar.SetAvatarComponents(outfit.Pieces.Select(static piece => AvatarPieces.All[piece]));
        return avatar;
    }

    /// <summary>A boss, who wears a crown on top of everything else.</summary>
    public static AvatarControl Crown(Outfit outfit)
    {
        var avatar = Dress(outfit);
        avatar.SetAvatarComponent(PieceBuilder.CreateTemplate(CrownPiece.At(AvatarPieces.HeightOf(outfit))));
        return avatar;
    }

    private static Stagenode Build()
    {
        var blenders = new Stagenode("Motions") { new BlendManager(), new BlenderSet() };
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
