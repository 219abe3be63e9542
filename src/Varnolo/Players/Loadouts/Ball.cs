using Stagix;
using Varnolo.Players.Mercantile;

namespace Varnolo.Players.Loadouts;

/// <summary>An advantage for the player who plays with a certain stone.</summary>
public record PlayerBuff(Sprite Icon, CombinedText Description);

/// <summary>Increases the amount of a currency among the prizes of a game.</summary>
public sealed record CurrencyBonusBuff(Sprite Icon, CombinedText Description, Currency Currency, float BonusPercent) : PlayerBuff(Icon, Description);

/// <summary>A kind of stone to play with.</summary>
public class Ball(string id) : Stagelet, Ware.Content
{
    public string ID { get; } = id;

    public IReadOnlyList<PlayerBuff> Buffs { get; init; } = [];

    public string GetTag() => "Ball";
}
