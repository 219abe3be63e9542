using Stagix;
using Varnolo.Players.Mercantile;

namespace Varnolo.Players.Loadouts;

/// <summary>What a stone does for who plays with it.</summary>
public sealed record PlayerBuff(Sprite Icon, CombinedText Description);

/// <summary>A kind of stone to play with.</summary>
public class Ball(string id) : Stagelet, Ware.Content
{
    public string ID { get; } = id;

    public IReadOnlyList<PlayerBuff> Buffs { get; init; } = [];

    public string GetTag() => "Ball";
}
