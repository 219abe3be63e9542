namespace Varnolo.Save;

/// <summary>Identifies a save by its time and by the run of the game that made it. Stored as text, such as "2026-03-14T15:09:26 5f1c…".</summary>
/// <param name="Time">When the save was made, in whole seconds.</param>
/// <param name="Origin">
/// The ID of the run of the game that made the save, such as "5f1c…". For a partial save, the name of its last record follows:
/// "5f1c…#WalletData". Null if an earlier version of the game made the save.
/// </param>
public readonly record struct SaveId(DateTime Time, string? Origin)
{
    private const char RecordSeparator = '#';

    public DateTime Time { get; } = SaveDateTimeUtils.ToWholeSeconds(Time);

    private string? Run => Origin?.Split(RecordSeparator)[0];

    /// <summary>For a partial save, the complete save that it belongs to. Any other save itself.</summary>
    public SaveId CompleteSave => this with { Origin = Run };

    public static SaveId Parse(string text)
    {
        var parts = text.Split(' ');
        var time = SaveDateTimeUtils.ParseStringAsDateTime(parts[0]);
        return new(time, Origin: parts.ElementAtOrDefault(1));
    }

    public override string ToString() => $"{SaveDateTimeUtils.ToText(Time)} {Origin}".TrimEnd();

    /// <summary>
    /// Returns the ID of a partial save. If the cloud rejects a save, its records are sent one by one, and the cloud has a partial save after each of them.
    /// </summary>
    /// <param name="lastRecord">The name of the record that was sent last.</param>
    public SaveId ToPartialSave(string lastRecord) => this with { Origin = $"{Origin}{RecordSeparator}{lastRecord}" };

    /// <summary>Whether this save contains everything from the other one.</summary>
    public bool Includes(SaveId other)
    {
        var isSame = this == other;
        var isOtherPartOfThis = this == other.CompleteSave;
        var isOtherEarlierInSameRun = IsFromSameRun(other) && IsLaterThan(other);
        return isSame || isOtherPartOfThis || isOtherEarlierInSameRun;
    }

    /// <summary>Whether the same run of the game made both saves. False if an earlier version of the game made them, because their runs are unknown.</summary>
    public bool IsFromSameRun(SaveId other) => Run != null && Run == other.Run;

    public bool IsLaterThan(SaveId other) => Time > other.Time;
}
