namespace Varnolo.Players.Mercantile;

/// <summary>A <see cref="MultiWare"/> without its count.</summary>
internal readonly record struct MultiWareBase(string? Tag, Ware? Ware)
{
    public MultiWare OfAmount(int amount) => new(Tag, Ware, amount);
}
