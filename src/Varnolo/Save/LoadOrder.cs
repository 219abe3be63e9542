namespace Varnolo.Save;

/// <summary>Where a saved state can lie.</summary>
public enum SaveSource { Cloud = 0, Local = 1, Backup = 2, None = 3 }

public enum SourceCondition
{
    /// <summary>Nothing was ever saved there.</summary>
    Empty,

    /// <summary>It cannot be read: damaged, or away.</summary>
    Unreadable,

    Readable,
}

/// <param name="Time">When the state was saved; the smallest time when that is not known.</param>
/// <param name="HasWallet">Of two states of one time the one that has the player's wallet is the whole one.</param>
public readonly record struct SourceState(SaveSource Source, SourceCondition Condition, DateTime Time, bool HasWallet = true);

/// <summary>Decides where the player's state comes from at start-up.</summary>
internal static class LoadOrder
{
    /// <summary>The sources to try, the newest first. The backup is never newer than the file that it stands behind.</summary>
    public static IReadOnlyList<SaveSource> Of(IReadOnlyCollection<SourceState> sources)
    {
        var local = sources.FirstOrDefault(static state => state is { Source: SaveSource.Local, Condition: SourceCondition.Readable });
        return
        [
            .. from state in sources
               where state.Condition == SourceCondition.Readable
               let time = state.Source == SaveSource.Backup && local.Condition == SourceCondition.Readable && state.Time > local.Time ? local.Time : state.Time
               // What lies here needs nobody's word.
               orderby time descending, state.HasWallet descending, state.Source != SaveSource.Local, state.Source
               select state.Source,
        ];
    }

    /// <summary>
    /// Whether this machine and the cloud have gone ways of their own since they last held the same, so that the one
    /// that is not taken holds progress of its own.
    /// </summary>
    public static bool HaveParted(DateTime local, DateTime cloud, SyncPoint last) => local != last.Local && cloud != last.Cloud && local != cloud;
}

/// <summary>The times that the local save and the cloud's had when they last held the same state.</summary>
/// <param name="Chosen">The time of a state in the cloud with which the player wants to go on from the next start.</param>
/// <param name="Purse">What the player could spend then, by its id in the wallet; null where an earlier version of the game has not noted it.</param>
public readonly record struct SyncPoint(DateTime Local, DateTime Cloud, DateTime? Chosen = null, Dictionary<string, int>? Purse = null);
