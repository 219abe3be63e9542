namespace Varnolo.Save;

/// <summary>The saves that a state includes: the last one of each run of the game, ending with the state's own.</summary>
/// <param name="saves">The saves as text, in the format of <see cref="SaveStamp"/>.</param>
public sealed class SaveHistory(params IReadOnlyList<string> saves)
{
    /// <summary>The maximum number of runs in the list.</summary>
    private const int MaxRuns = 50;

    public IReadOnlyList<string> Saves => saves;

    public bool Includes(string save) => saves.Any(other => SaveStamp.Includes(other, save));

    /// <summary>Whether the state certainly doesn't include the save.</summary>
    public bool Lacks(string save)
    {
        // Long lists lose their oldest entries, so a save from before all of them may have been included.
        var isOlderThanList = saves.All(other => SaveStamp.IsLater(other, save));
        return !isOlderThanList && !Includes(save);
    }

    /// <summary>Whether both states include a save that is later than the given one.</summary>
    public bool SharesSaveAfter(string save, SaveHistory other)
    {
        return Saves.Any(candidate => IsLaterAndIn(other, candidate)) || other.Saves.Any(candidate => IsLaterAndIn(this, candidate));

        bool IsLaterAndIn(SaveHistory history, string candidate) => SaveStamp.IsLater(candidate, save) && history.Includes(candidate);
    }

    /// <summary>Adds saves. Keeps the last save of each run. If there are too many runs, drops those added first.</summary>
    public SaveHistory With(params IReadOnlyList<string> newSaves)
    {
        var lastSaves = new OrderedDictionary<string, string>();
        foreach (var save in saves.Concat(newSaves))
        {
            var run = SaveStamp.FindRun(save);
            // Remove the run before adding it again, so that it moves to the end.
            var isIncluded = lastSaves.Remove(run, out var last) && SaveStamp.Includes(last, save);
            lastSaves.Add(run, isIncluded ? last! : save);
        }
        return new([.. lastSaves.Values.TakeLast(MaxRuns)]);
    }
}
