using Stagix;
using Varnolo.Players.Mercantile;

namespace Varnolo.Players.Loadouts;

/// <summary>An advantage that the player gets for using a certain stone.</summary>
public record PlayerBuff(Sprite Icon, CombinedText Description);

/// <summary>Increases the amounts of a currency that the player wins in a game.</summary>
public sealed record CurrencyBonusBuff(Sprite Icon, CombinedText Description, Currency Currency, float BonusPercent) : PlayerBuff(Icon, Description);

/// <summary>A type of playing stone.</summary>
public class Ball(string id) : Stagelet, Ware.Content
{
    public string ID { get; } = id;

    public IReadOnlyList<PlayerBuff> Buffs { get; init; } = [];

    public string GetTag() => "Ball";
}
