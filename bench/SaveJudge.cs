using Varnolo.Save;

namespace Bench;

/// <summary>The player's level and coins in a save, and the unique names of everything they have done.</summary>
sealed record SavedProgress(int Level, int Coins, HashSet<string> Deeds)
{
    public bool HasMoreThan(SavedProgress other) => Level > other.Level || Coins > other.Coins;

    public bool IsSameAs(SavedProgress other) => Deeds.SetEquals(other.Deeds);

    public override string ToString() => $"[level {Level}, {Coins} coins, deeds … {string.Join(' ', Deeds.TakeLast(6))}]";
}

/// <summary>A start of the game: the saves that existed, and what the game did with them.</summary>
/// <param name="LocalSave">The save on the machine, or null if there is none.</param>
/// <param name="CloudSave">The save in the cloud, or null if there is none or the machine is offline.</param>
/// <param name="IsAsked">Whether the game asks the player to choose one of the two saves.</param>
sealed record GameStart(SavedProgress Loaded, SavedProgress? LocalSave, SavedProgress? CloudSave, bool IsAsked);

/// <summary>
/// Finds starts at which the game treats the player's saves wrongly. Judges by what the player has done and not by the saves'
/// history, so that it finds mistakes in <see cref="SaveConflict"/>. Change it if the rules in docs/saves.md change.
/// </summary>
/// <param name="hasBackups">Whether the operator sometimes restores an earlier state of the cloud.</param>
sealed class SaveJudge(bool hasBackups)
{
    /// <summary>The levels and coins that each deed has brought the player. Coins are negative if the player spent them.</summary>
    private readonly Dictionary<string, (int Levels, int Coins)> _gains = [];

    /// <summary>The deeds that the player has lost, either by choice or because they were worth nothing.</summary>
    private readonly HashSet<string> _givenUpDeeds = [];

    /// <summary>The lost deeds that the cloud also knows to be lost, so that the player needn't be asked again.</summary>
    private readonly HashSet<string> _settledDeeds = [];

    /// <summary>Whether a save may have reached the cloud although the game never got the confirmation.</summary>
    public bool HasUnconfirmedSave { get; set; }

    public void AddDeed(string deed, int levels, int coins) => _gains[deed] = (levels, coins);

    /// <summary>Records that the player was asked and has chosen a save.</summary>
    /// <param name="isInCloud">Whether the cloud now has the chosen save.</param>
    public void AddChoice(SavedProgress chosen, SavedProgress rejected, bool isInCloud)
    {
        var lostDeeds = rejected.Deeds.Except(chosen.Deeds).ToArray();
        _givenUpDeeds.UnionWith(lostDeeds);
        if (!isInCloud) return;
        _givenUpDeeds.ExceptWith(chosen.Deeds);
        _settledDeeds.UnionWith(lostDeeds);
    }

    /// <summary>Records which deeds were lost by a start without a fault. They were worth nothing, so later starts may lose them, too.</summary>
    public void AddCorrectStart(GameStart start)
    {
        if (start is not { LocalSave: { } localSave, CloudSave: { } cloudSave, IsAsked: false }) return;
        var (chosen, rejected) = start.Loaded.IsSameAs(cloudSave) ? (cloudSave, localSave) : (localSave, cloudSave);
        var lostDeeds = FindLostDeeds(rejected, chosen);
        if (lostDeeds.Length == 0) return;
        _givenUpDeeds.ExceptWith(FindReturnedDeeds(rejected, chosen));
        _givenUpDeeds.UnionWith(lostDeeds);
    }

    /// <summary>Returns what the game did wrong, or null.</summary>
    public string? FindFault(GameStart start)
    {
        if (start is not { LocalSave: { } localSave, CloudSave: { } cloudSave }) return FindFaultWithOneSave(start);
        return start.IsAsked ? FindFaultInQuestion(start.Loaded, localSave, cloudSave) : FindFaultInDecision(start.Loaded, localSave, cloudSave);
    }

    private static string? FindFaultWithOneSave(GameStart start)
    {
        if (start.IsAsked) return "asked although there is only one save";
        var onlySave = start.LocalSave ?? start.CloudSave;
        return onlySave != null && !start.Loaded.IsSameAs(onlySave) ? "the only save is not used" : null;
    }

    /// <summary>The game may only ask if the player would lose something either way.</summary>
    private string? FindFaultInQuestion(SavedProgress loaded, SavedProgress localSave, SavedProgress cloudSave)
    {
        if (!loaded.IsSameAs(localSave)) return "asked, but does not use the local save in the meantime";
        var bothHaveMore = localSave.HasMoreThan(cloudSave) && cloudSave.HasMoreThan(localSave);
        // If a backup was restored, the player may prefer either save. And if a save was never confirmed, the game can't know that the missing coins have
        // simply been spent.
        if (bothHaveMore && (hasBackups || HasUnconfirmedSave)) return null;
        if (localSave.Deeds.Except(cloudSave.Deeds).All(_settledDeeds.Contains)) return "asked although the cloud save has everything";
        if (cloudSave.Deeds.Except(localSave.Deeds).All(_settledDeeds.Contains)) return "asked although the local save has everything";
        return bothHaveMore ? null : "asked although one save has neither more levels nor more coins";
    }

    /// <summary>If the game doesn't ask, it must use the save that has everything of value.</summary>
    private string? FindFaultInDecision(SavedProgress loaded, SavedProgress localSave, SavedProgress cloudSave)
    {
        var usesCloud = loaded.IsSameAs(cloudSave);
        if (!usesCloud && !loaded.IsSameAs(localSave)) return "neither save is used";
        var (chosen, rejected) = usesCloud ? (cloudSave, localSave) : (localSave, cloudSave);
        var rejectedName = usesCloud ? "local save" : "cloud save";
        var lostDeeds = FindLostDeeds(rejected, chosen);
        if (lostDeeds.Length == 0) return null;

        // If the rejected save only has more coins because the player has since spent them, nothing was lost. The chosen save may also return
        // coins that were given up for the rejected one.
        var lostLevels = lostDeeds.Sum(deed => _gains[deed].Levels);
        var lostCoins = lostDeeds.Sum(deed => _gains[deed].Coins) - FindReturnedDeeds(rejected, chosen).Sum(deed => _gains[deed].Coins);
        var losesLevels = rejected.Level > chosen.Level && lostLevels > 0;
        var losesCoins = rejected.Coins > chosen.Coins && lostCoins > 0;
        if (!losesLevels && !losesCoins) return null;
        var isRejectedLater = FindLostDeeds(chosen, rejected).Length == 0;
        return $"the {rejectedName} {(isRejectedLater ? "is later, but is not used" : "has more, but is given up without asking")}";
    }

    /// <summary>Returns what the player loses with the rejected save, except deeds that were given up before.</summary>
    private string[] FindLostDeeds(SavedProgress rejected, SavedProgress chosen) => [.. rejected.Deeds.Except(chosen.Deeds).Except(_givenUpDeeds)];

    /// <summary>Returns deeds that were given up before, but that the chosen save brings back.</summary>
    private string[] FindReturnedDeeds(SavedProgress rejected, SavedProgress chosen) =>
        [.. chosen.Deeds.Except(rejected.Deeds).Intersect(_givenUpDeeds)];
}
