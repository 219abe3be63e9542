using Stagix;
using Varnolo.Avatars.Rig;

namespace Varnolo.Art.Avatars;

/// <summary>The pieces and colours that a person wears. Outfits are compared by value, so equal ones share one picture.</summary>
public sealed class Outfit : TraitProvider, IEquatable<Outfit>
{
    private readonly TraitValue[] _traits;
    private readonly string _key;

    /// <param name="pieces">The pieces' ids. Unknown ones are ignored.</param>
    public Outfit(IEnumerable<string> pieces, IEnumerable<TraitValue> traits)
    {
        Pieces = [.. pieces.Where(AvatarPieces.All.ContainsKey)];
        _traits = [.. traits.Select(static trait => trait.Copy())];
        var sortedPieces = Pieces.Order(StringComparer.Ordinal);
        var sortedTraits = _traits.OrderBy(static trait => trait.Name, StringComparer.Ordinal).Select(static trait => $"{trait.Name}:{trait.ToHex()}");
        _key = $"{string.Join(' ', sortedPieces)}|{string.Join(' ', sortedTraits)}";
    }

    public IReadOnlyList<string> Pieces { get; }
    public IReadOnlyList<TraitValue> Traits => _traits;

    public TraitValue? GetTraitValue(string name) => Array.Find(_traits, trait => trait.Name == name);

    /// <summary>Returns the outfit with another colour for a trait. Null changes nothing.</summary>
    public Outfit With(string trait, Color? color) =>
        color is { } chosen ? new(Pieces, _traits.Where(existing => existing.Name != trait).Append(new() { Name = trait, Color = chosen })) : this;

    public bool Equals(Outfit? other) => other?._key == _key;

    public override bool Equals(object? other) => Equals(other as Outfit);

    public override int GetHashCode() => _key.GetHashCode();

    public override string ToString() => _key;
}
