namespace Bench;

/// <summary>Defines what can happen in a story.</summary>
sealed record SaveStoryMode(string Name, int Machines)
{
    /// <summary>Whether the player closes the game on one machine before starting it on another.</summary>
    public bool TakesTurns { get; init; }

    public bool IsAlwaysOnline { get; init; }

    /// <summary>Whether each machine is offline when the game first starts on it.</summary>
    public bool BeginsOffline { get; init; }

    /// <summary>The possible errors of a machine's clock, in seconds.</summary>
    public int[] Clocks { get; init; } = [0];

    /// <summary>Whether clocks also change during the story.</summary>
    public bool SetsClocks { get; init; }

    /// <summary>Whether games can crash at any file operation.</summary>
    public bool HasCrashes { get; init; }

    /// <summary>The maximum number of coins that the player earns at once. If it is low, different saves often have the same amount by chance.</summary>
    public int MaxCoins { get; init; } = 10_000;

    /// <summary>Whether the operator sometimes restores an earlier state of the cloud.</summary>
    public bool HasBackups { get; init; }
}
