namespace Varnolo.Save;

/// <summary>
/// The kinds of things that a player would miss if a save were lost, in the order in which they are displayed. The level is the next one to win, and purchases
/// are only those paid for with money.
/// </summary>
public enum PossessionKind { Level, Stars, Gems, Coins, Boost, Look, Purchase }

/// <summary>Something that the player owns or has achieved, with its amount.</summary>
/// <param name="Id">Distinguishes possessions of the same kind.</param>
public readonly record struct Possession(PossessionKind Kind, string Id, int Amount)
{
    /// <summary>Whether the player can spend this kind of possession, so that a lower amount may not be a loss: see <see cref="SaveConflict"/>.</summary>
    public bool CanBeSpent => Kind is PossessionKind.Gems or PossessionKind.Coins or PossessionKind.Boost;

    /// <summary>
    /// The key of its amount in a <see cref="SyncPoint"/>. It is stored, so it must stay the same even if the rules for conflicts change. The IDs of gems,
    /// coins and boosts are unique on their own.
    /// </summary>
    public string SyncKey => Kind is PossessionKind.Gems or PossessionKind.Coins or PossessionKind.Boost ? Id : $"{Kind} {Id}";

    public override string ToString() => $"{Kind} {Id} {Amount}";
}

/// <summary>A provider whose record contains some of the player's possessions.</summary>
public interface IPossessions : ISaveDataProvider
{
    /// <summary>A snapshot of the possessions. Later changes don't affect it, even if it is enumerated later.</summary>
    IEnumerable<Possession> Possessions { get; }
}

/// <summary>Everything in a save that the player would miss.</summary>
public sealed class SaveContents(IEnumerable<Possession> possessions)
{
    private readonly Dictionary<(PossessionKind, string), Possession> _possessions =
        possessions.DistinctBy(static thing => (thing.Kind, thing.Id)).ToDictionary(static thing => (thing.Kind, thing.Id));

    /// <summary>The total amount of all possessions of this kind.</summary>
    public int Count(PossessionKind kind) => _possessions.Values.Where(thing => thing.Kind == kind).Sum(static thing => thing.Amount);

    public int Count(PossessionKind kind, string id) => _possessions.GetValueOrDefault((kind, id)).Amount;

    /// <summary>The amount of each possession, in the format of <see cref="SyncPoint"/>.</summary>
    public Dictionary<string, int> GetAmounts() => _possessions.Values.ToDictionary(static thing => thing.SyncKey, static thing => thing.Amount);

    /// <summary>Returns the possessions of which this save has more than the other, with the amounts of this save.</summary>
    public IEnumerable<Possession> FindSurplusOver(SaveContents other) => _possessions.Values.Where(thing => thing.Amount > other.Count(thing.Kind, thing.Id));

    /// <summary>Whether this save has more of something that can't be spent, such as levels or purchases.</summary>
    public bool HasMorePermanentThingsThan(SaveContents other) => FindSurplusOver(other).Any(static thing => !thing.CanBeSpent);
}
