using Stagix;
using Varnolo.Avatars.Rig;

namespace Varnolo.Art.Avatars;

/// <summary>All pieces that avatars can wear, by id.</summary>
public static class AvatarPieces
{
    private static readonly Lazy<Dictionary<string, AvatarComponent>> Templates = new(static () =>
    {
        // Pieces need to know their drawing order when they're created.
        AvatarSpaces.Order.Initialize();
        return Drawings.ToDictionary(static piece => piece.Id, PieceBuilder.CreateTemplate);
    });

    public static IReadOnlyDictionary<string, AvatarComponent> All => Templates.Value;

    /// <summary>Returns how far an outfit extends above the middle of the face, in units of half a frame.</summary>
    public static float HeightOf(Outfit outfit) => outfit.Pieces.Select(static piece => piece switch
    {
        "hat_wizard" => 1.22f, "hat_party" => 1.1f, "hat_top" => 1.04f, "hair_fan" or "hair_sticks" => .9f,
        "hat_frog" or "hat_felt" or "hat_cowboy" or "hair_quiff" or "hair_bun" or "hair_afro" or "hat_beanie" or "hat_sunscarf" => .84f,
        _ => .7f,
    }).Append(0).Max();

    /// <summary>Returns the vertical centre and the scale that show a piece best.</summary>
    internal static (float Middle, float Scale) ViewOf(string piece) => All[piece].Space switch
    {
        AvatarSpaces.Clothes => (.48f, .86f),
        AvatarSpaces.Hats => piece switch { "hat_wizard" or "hat_party" => (-.38f, 1.02f), "hat_top" => (-.3f, 1.1f), _ => (-.16f, 1.14f) },
        AvatarSpaces.Hair => piece is "hair_long" or "hair_mane" or "hair_braids" or "hair_locs" or "hair_waves" ? (.1f, 1.1f) : (-.14f, 1.16f),
        AvatarSpaces.Jewelry => piece is "jewelry_medal" or "jewelry_pearls" or "jewelry_beads" ? (.44f, .92f) : (.04f, 1.5f),
        AvatarSpaces.FacialHair => (.14f, 1.22f),
        AvatarSpaces.Glasses => (-.04f, 1.55f),
        AvatarSpaces.Body => (0, 1.7f),
        _ => (.08f, 1.85f),
    };

    /// <summary>Returns an outfit with this piece, and default pieces in the other required spaces. Only parts of the face are shown without hair.</summary>
    /// <param name="colour">The colour of the piece, or null for the default one.</param>
    internal static Outfit TryOn(string piece, Color skin, Color? colour)
    {
        string[] face = ["body_round", "eyes_round", "nose_round", "mouth_smile"];
        var space = All[piece].Space;
        var isPartOfFace = face.Any(id => All[id].Space == space);
        string[] defaultPieces = isPartOfFace ? [.. face, "clothes_tee"] : [.. face, "clothes_tee", "hair_short"];
        var otherPieces = defaultPieces.Where(id => All[id].Space != space);
        var traitOfPiece = space == AvatarSpaces.FacialHair ? "Hair" : space;
        // All pieces are shown in the colours of the same character.
        var defaultTraits = Cast.Find("Ada")!.Outfit.Traits;
        return new Outfit([.. otherPieces, piece], defaultTraits).With("Skin", skin).With(traitOfPiece, colour);
    }

    internal static IEnumerable<PieceDrawing> Drawings => [.. FacePieces.All, .. HairPieces.All, .. HatPieces.All, .. ClothesPieces.All, .. SmallPieces.All];
}
