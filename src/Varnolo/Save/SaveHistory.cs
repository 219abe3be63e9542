namespace Varnolo.Save;

/// <summary>The saves that a state includes. It needs to list only the last save of each run of the game, because that includes the earlier ones.</summary>
/// <param name="saves">The state's own save is the last one.</param>
public sealed class SaveHistory(params IReadOnlyList<SaveId> saves)
{
    /// <summary>The maximum number of saves in the list.</summary>
    private const int MaxSaves = 50;

    public IReadOnlyList<SaveId> Saves => saves;

    public SaveId? LastSave => saves.Count > 0 ? saves[^1] : null;

    public static SaveHistory Parse(IEnumerable<string> saves) => new([.. saves.Select(SaveId.Parse)]);

    /// <summary>Returns the saves as they are stored.</summary>
    public string[] ToTexts() => [.. saves.Select(static save => $"{save}")];

    public bool Includes(SaveId save) => saves.Any(listed => listed.Includes(save));

    /// <summary>Like <see cref="Includes"/>, but also true if the save is too old to tell, because long lists lose their first entries.</summary>
    public bool MayInclude(SaveId save)
    {
        var isOlderThanList = saves.All(listed => listed.IsLaterThan(save));
        return isOlderThanList || Includes(save);
    }

    /// <summary>Whether both states include a save that is later than the given one.</summary>
    public bool SharesSaveAfter(SaveId save, SaveHistory other)
    {
        var laterSaves = saves.Concat(other.Saves).Where(listed => listed.IsLaterThan(save));
        return laterSaves.Any(later => Includes(later) && other.Includes(later));
    }

    /// <summary>Returns the history of a state that also includes the given saves.</summary>
    public SaveHistory Add(params IReadOnlyList<SaveId> newSaves)
    {
        var result = new List<SaveId>();
        foreach (var save in saves.Concat(newSaves))
        {
            var index = result.FindIndex(listed => listed == save || listed.IsFromSameRun(save));
            if (index < 0)
            {
                result.Add(save);
                continue;
            }
            // Of each run, only keep the last save, and move it to the end.
            var previous = result[index];
            result.RemoveAt(index);
            result.Add(previous.Includes(save) ? previous : save);
        }
        // If there are too many, forget those that were added first.
        return new([.. result.TakeLast(MaxSaves)]);
    }
}
