namespace Varnolo.Save;

/// <summary>The saves that a state includes: the last one of each run of the game, ending with the state's own.</summary>
/// <param name="saves">The saves as text, in the format of <see cref="SaveStamp"/>.</param>
public sealed class SaveHistory(params IReadOnlyList<string> saves)
{
    /// <summary>The maximum number of runs in the list.</summary>
    private const int MaxRuns = 50;

    public IReadOnlyList<string> Saves => saves;

    public bool Includes(string save) => saves.Any(other => SaveStamp.Includes(other, save));

    /// <summary>
    /// Whether the state certainly doesn't include the save. False if the save is older than every entry in the list, because
    /// its entry may have been removed.
    /// </summary>
    public bool Lacks(string save) => !Includes(save) && saves.Any(other => !SaveStamp.IsLater(other, save));

    /// <summary>Whether both states include a save that is later than the given one.</summary>
    public bool SharesSaveAfter(string save, SaveHistory other)
    {
        return Saves.Any(candidate => IsLaterAndIn(other, candidate)) || other.Saves.Any(candidate => IsLaterAndIn(this, candidate));

        bool IsLaterAndIn(SaveHistory history, string candidate) => SaveStamp.IsLater(candidate, save) && history.Includes(candidate);
    }

    /// <summary>Adds saves. Keeps the last save of each run. If there are too many runs, drops those added first.</summary>
    public SaveHistory With(params IReadOnlyList<string> newSaves)
    {
        var latestRuns = saves.Concat(newSaves).Reverse().GroupBy(SaveStamp.FindRun).Take(MaxRuns);
        return new([.. latestRuns.Select(FindLast).Reverse()]);
    }

    private static string FindLast(IEnumerable<string> savesOfOneRun) =>
        savesOfOneRun.Aggregate(static (last, other) => SaveStamp.Includes(other, last) ? other : last);
}
