namespace Varnolo.Save;

/// <summary>What a player would miss if a save were lost, in the order in which he is told of it.</summary>
public enum PossessionKind { Level, Stars, Gems, Coins, Boost, Look, Purchase }

/// <summary>So many of something that the player has reached or owns.</summary>
/// <param name="Id">Tells it from others of its kind.</param>
public readonly record struct Possession(PossessionKind Kind, string Id, int Amount)
{
    /// <summary>Who has less of it than before need not have lost any.</summary>
    public bool CanBeSpent => Kind is PossessionKind.Gems or PossessionKind.Coins or PossessionKind.Boost;

    public override string ToString() => $"{Kind} {Id} {Amount}";
}

/// <summary>A provider that knows some of what the player would miss.</summary>
public interface IPossessions : ISaveDataProvider
{
    /// <summary>As they are now, though they may only be found out when somebody looks at them.</summary>
    IEnumerable<Possession> Possessions { get; }
}

/// <summary>All that a player would miss of a save.</summary>
public sealed class SaveContents(IEnumerable<Possession> possessions)
{
    private readonly Dictionary<(PossessionKind, string), Possession> _possessions =
        possessions.DistinctBy(static thing => (thing.Kind, thing.Id)).ToDictionary(static thing => (thing.Kind, thing.Id));

    public int Count(PossessionKind kind, string id = "") => _possessions.GetValueOrDefault((kind, id)).Amount;

    /// <summary>How much of everything there is, as a <see cref="SyncPoint"/> notes it.</summary>
    public Dictionary<string, int> GetAmounts() => _possessions.Values.ToDictionary(Name, static thing => thing.Amount);

    /// <summary>What there is more of than in the other save, with the amounts here.</summary>
    public IEnumerable<Possession> FindMoreThan(SaveContents other) => _possessions.Values.Where(thing => thing.Amount > other.Count(thing.Kind, thing.Id));

    /// <summary>Whether something is lost for good when the player goes on with the other save.</summary>
    /// <param name="shared">
    /// What he had when both saves last were the same, if that is known. Where it still lies untouched here, the other save has only spent it.
    /// </param>
    /// <param name="isGivenUp">Whether the other save certainly goes on from there: it lacks what cannot be spent because the player wanted it so.</param>
    public bool HasOwn(SaveContents other, Dictionary<string, int>? shared, bool isGivenUp = false) =>
        FindMoreThan(other).Any(thing => !thing.CanBeSpent && !isGivenUp || shared?.GetValueOrDefault(Name(thing)) != thing.Amount);

    /// <summary>What can be spent has its id in the wallet, where no two have the same.</summary>
    private static string Name(Possession thing) => thing.CanBeSpent ? thing.Id : $"{thing.Kind} {thing.Id}";
}

/// <summary>Two saves between which only the player can choose: the one here, with which he goes on meanwhile, and the cloud's.</summary>
public sealed record SaveChoice(SaveContents Here, SaveContents InCloud);
