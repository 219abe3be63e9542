namespace Varnolo.Save;

/// <summary>The kinds of things that a player would miss if a save were lost, in the order in which they are displayed.</summary>
public enum PossessionKind { Level, Stars, Gems, Coins, Boost, Look, Purchase }

/// <summary>Something that the player owns or has achieved, with its amount.</summary>
/// <param name="Id">Distinguishes possessions of the same kind.</param>
public readonly record struct Possession(PossessionKind Kind, string Id, int Amount)
{
    /// <summary>Whether the player can spend this kind of possession. If so, a lower amount doesn't mean that something was lost.</summary>
    public bool CanBeSpent => Kind is PossessionKind.Gems or PossessionKind.Coins or PossessionKind.Boost;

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

    public int Count(PossessionKind kind, string id = "") => _possessions.GetValueOrDefault((kind, id)).Amount;

    /// <summary>The amount of each possession, in the format of <see cref="SyncPoint"/>.</summary>
    public Dictionary<string, int> GetAmounts() => _possessions.Values.ToDictionary(Name, static thing => thing.Amount);

    /// <summary>Returns the possessions of which this save has more than the other, with the amounts of this save.</summary>
    public IEnumerable<Possession> FindMoreThan(SaveContents other) => _possessions.Values.Where(thing => thing.Amount > other.Count(thing.Kind, thing.Id));

    /// <summary>Whether this save has more of something that can't be spent, such as levels or purchases.</summary>
    public bool HasMorePermanentThingsThan(SaveContents other) => FindMoreThan(other).Any(static thing => !thing.CanBeSpent);

    /// <summary>Whether the player would lose something if the other save replaced this one.</summary>
    /// <param name="syncedAmounts">
    /// The amounts when both saves were last in sync, if known. If this save still
    /// has the same amount of something, the other save has spent it since.
    /// </param>
    /// <param name="otherContinues">
    /// Whether the other save certainly continues from the last sync. If it lacks
    /// something that can't be spent, the player gave that up on purpose.
    /// </param>
    public bool LosesIfReplacedBy(SaveContents other, Dictionary<string, int>? syncedAmounts, bool otherContinues = false)
    {
        return FindMoreThan(other).Any(thing => !WasGivenUp(thing));

        // Whether the player has spent it or given it up in the other save since the last sync.
        bool WasGivenUp(Possession thing)
        {
            var isUnchangedHere = syncedAmounts?.GetValueOrDefault(Name(thing)) == thing.Amount;
            return isUnchangedHere && (thing.CanBeSpent || otherContinues);
        }
    }

    /// <summary>Returns the key of a possession. If it can be spent, this is its wallet ID, which is unique.</summary>
    private static string Name(Possession thing) => thing.CanBeSpent ? thing.Id : $"{thing.Kind} {thing.Id}";
}

/// <summary>The local save and the cloud's, if the player has to choose between them. The local one stays in use until then.</summary>
public sealed record SaveChoice(SaveContents Local, SaveContents Cloud);
