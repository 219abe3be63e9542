namespace Varnolo.Save;

/// <summary>The state that the player continues with, and the one of which a copy is kept.</summary>
internal enum SaveDecision
{
    UseCloud,
    UseCloudAndKeepLocal,
    UseLocalAndKeepCloud,

    /// <summary>The player has to choose. Until then, the local state is used, and a copy of the cloud's is kept.</summary>
    AskPlayer,
}

/// <summary>A local state that doesn't include the cloud's save. Decides which of the two the player continues with.</summary>
/// <param name="lastSync">When this machine and the cloud were last in sync.</param>
internal sealed class SaveConflict(SavedState local, SaveContents localContents, SavedState cloud, SaveContents cloudContents, SyncPoint lastSync)
{
    /// <summary>How the cloud's state relates to the save that was last synced with this machine.</summary>
    private enum SyncRelation
    {
        /// <summary>It includes that save.</summary>
        Continues,

        /// <summary>It probably includes that save, but its list of saves doesn't go back that far.</summary>
        ProbablyContinues,

        /// <summary>It lacks that save. Another machine may have continued from a restored state.</summary>
        Diverged,

        /// <summary>It is older than that save, so the cloud was restored to an earlier state.</summary>
        Restored,
    }

    private string LastSyncedSave => $"{lastSync.Stamp}";

    private SyncRelation CloudRelation
    {
        get
        {
            // Earlier versions of the game don't record which saves they include, so only the time can tell. It increases with every
            // save in the cloud, even if a clock is wrong. If it's earlier than at the last sync, an older save was restored.
            if (cloud.IsOfEarlierVersion && cloud.Time < lastSync.Cloud) return SyncRelation.Restored;
            if (cloud.History.Includes(LastSyncedSave)) return SyncRelation.Continues;
            return cloud.History.Lacks(LastSyncedSave) ? SyncRelation.Diverged : SyncRelation.ProbablyContinues;
        }
    }

    private bool CloudContinuesLastSync => CloudRelation is SyncRelation.Continues or SyncRelation.ProbablyContinues;

    /// <summary>Whether the cloud's state includes the local one, even if this machine never received confirmation of the upload.</summary>
    private bool IsUploaded => local.SaveId != null && cloud.History.Includes(local.SaveId);

    private bool BothContinueLastSync => CloudContinuesLastSync && local.GetHistory(lastSync).Includes(LastSyncedSave);

    /// <summary>
    /// Whether both states also include a save from after the last sync. The cloud may have received it
    /// without a confirmation, for example. What the player had at that time is unknown.
    /// </summary>
    private bool HasLaterCommonSave => local.History.SharesSaveAfter(LastSyncedSave, cloud.History);

    public SaveDecision Decide()
    {
        var isUnchangedHere = local.Time <= lastSync.Local;
        var cloudIncludesLocal = IsUploaded || (isUnchangedHere && CloudContinuesLastSync);
        if (cloudIncludesLocal)
        {
            // Keep a copy if the local state has something permanent that the cloud's lacks. The player may have
            // given it up on another machine, or the cloud may have lost it.
            return localContents.HasMorePermanentThingsThan(cloudContents) ? SaveDecision.UseCloudAndKeepLocal : SaveDecision.UseCloud;
        }

        // The two have diverged. Use the one whose loss would cost the player something.
        var isLocalNeeded = HasIrreplaceableThingsHere();
        var isCloudNeeded = HasIrreplaceableThingsInCloud();
        if (isLocalNeeded && isCloudNeeded) return SaveDecision.AskPlayer;
        if (isLocalNeeded) return SaveDecision.UseLocalAndKeepCloud;
        if (isCloudNeeded) return SaveDecision.UseCloudAndKeepLocal;

        // The player would lose nothing either way. Use the later state, in which they have spent more.
        var hasSpentMoreInCloud = localContents.FindMoreThan(cloudContents).Any();
        return hasSpentMoreInCloud ? SaveDecision.UseCloudAndKeepLocal : SaveDecision.UseLocalAndKeepCloud;
    }

    /// <summary>Whether the player would lose something by continuing with the cloud's state.</summary>
    private bool HasIrreplaceableThingsHere() => localContents.FindMoreThan(cloudContents).Any(thing => !WasUsedInCloud(thing));

    /// <summary>Whether the player would lose something by continuing with the local state.</summary>
    private bool HasIrreplaceableThingsInCloud() => cloudContents.FindMoreThan(localContents).Any(thing => !WasUsedHere(thing));

    /// <summary>Whether the cloud's state only has less of something because the player spent it or gave it up on another machine.</summary>
    private bool WasUsedInCloud(Possession thing)
    {
        // For example, the player had 50 gems at the last sync and still has them here, but only 20 in the cloud.
        if (thing.CanBeSpent) return IsUntouchedSinceSync(thing);
        // For example, they had reached level 40 at the last sync, but then chose a save with level 35 on another machine.
        return HasSyncedAmount(thing) && CloudRelation == SyncRelation.Continues;
    }

    /// <summary>Whether the local state only has less of something because the player spent it here.</summary>
    private bool WasUsedHere(Possession thing)
    {
        if (!thing.CanBeSpent) return false;
        // For example, they had 50 gems yesterday and have 20 now, but the cloud has gone back to yesterday's save.
        if (CloudRelation == SyncRelation.Restored) return true;
        // For example, they had 50 gems at the last sync and still have them in the cloud, but only 20 here.
        return IsUntouchedSinceSync(thing);
    }

    /// <summary>
    /// Whether the player still has as much of something as at the last sync. If both states also include a later save, this can't be told, because the amount
    /// at that time is unknown.
    /// </summary>
    private bool IsUntouchedSinceSync(Possession thing) => HasSyncedAmount(thing) && !HasLaterCommonSave;

    /// <summary>Whether the player had the same amount at the last sync, and both states continue from there.</summary>
    private bool HasSyncedAmount(Possession thing) => BothContinueLastSync && lastSync.Amounts?.GetValueOrDefault(thing.SyncKey) == thing.Amount;
}
