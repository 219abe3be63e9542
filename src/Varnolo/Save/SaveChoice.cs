namespace Varnolo.Save;

/// <summary>What a player would miss if a save were lost, in the order in which it is shown to them.</summary>
public enum PossessionKind { Level, Stars, Gems, Coins, Boost, Look, Purchase }

/// <summary>An amount of something that the player has reached or owns.</summary>
/// <param name="Id">Distinguishes possessions of the same kind.</param>
public readonly record struct Possession(PossessionKind Kind, string Id, int Amount)
{
    /// <summary>Whether the player can spend it, so that having less than before doesn't mean that any was lost.</summary>
    public bool CanBeSpent => Kind is PossessionKind.Gems or PossessionKind.Coins or PossessionKind.Boost;

    public override string ToString() => $"{Kind} {Id} {Amount}";
}

/// <summary>A provider that knows some of the player's possessions.</summary>
public interface IPossessions : ISaveDataProvider
{
    /// <summary>The possessions at the time of the call. They may be evaluated lazily.</summary>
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

    /// <summary>Whether the player would permanently lose something by continuing with the other save.</summary>
    /// <param name="syncedAmounts">
    /// The amounts at the time when both saves were last in sync, if known. If this
    /// save still has the same amount of something, the other save has merely spent it.
    /// </param>
    /// <param name="otherContinues">
    /// Whether the other save certainly continues from that time. If it lacks
    /// something that can't be spent, the player gave that up on purpose.
    /// </param>
    public bool LosesIfReplacedBy(SaveContents other, Dictionary<string, int>? syncedAmounts, bool otherContinues = false) =>
        FindMoreThan(other).Any(thing => !thing.CanBeSpent && !otherContinues || syncedAmounts?.GetValueOrDefault(Name(thing)) != thing.Amount);

    /// <summary>Possessions that can be spent use their wallet ID, which is unique there.</summary>
    private static string Name(Possession thing) => thing.CanBeSpent ? thing.Id : $"{thing.Kind} {thing.Id}";
}

/// <summary>Two saves between which only the player can choose: the local one, which stays in use until then, and the cloud's.</summary>
public sealed record SaveChoice(SaveContents Local, SaveContents Cloud);
