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

    private SyncRelation CloudRelation
    {
        get
        {
            // Earlier versions of the game don't record which saves they include, so only the time can tell. It increases with every
            // save in the cloud, even if a clock is wrong. If it's earlier than at the last sync, an older save was restored.
            if (cloud.IsOfEarlierVersion && cloud.Time < lastSync.CloudTime) return SyncRelation.Restored;
            if (cloud.History.Includes(lastSync.CloudSave)) return SyncRelation.Continues;
            return cloud.History.MayInclude(lastSync.CloudSave) ? SyncRelation.ProbablyContinues : SyncRelation.Diverged;
        }
    }

    private bool CloudContinuesLastSync => CloudRelation is SyncRelation.Continues or SyncRelation.ProbablyContinues;

    private bool LocalContinuesLastSync => local.GetLikelyHistory(lastSync).Includes(lastSync.CloudSave);

    public SaveDecision Decide()
    {
        if (CloudIncludesLocal())
        {
            // Keep a copy if the local state has something permanent that the cloud's lacks. The player may have
            // given it up on another machine, or the cloud may have lost it.
            return localContents.HasMorePermanentThingsThan(cloudContents) ? SaveDecision.UseCloudAndKeepLocal : SaveDecision.UseCloud;
        }

        // The two have diverged. Use the one whose loss would cost the player something.
        var isLocalNeeded = localContents.FindSurplusOver(cloudContents).Any(IsLostWithoutLocal);
        var isCloudNeeded = cloudContents.FindSurplusOver(localContents).Any(IsLostWithoutCloud);
        if (isLocalNeeded && isCloudNeeded) return SaveDecision.AskPlayer;
        if (isLocalNeeded) return SaveDecision.UseLocalAndKeepCloud;
        if (isCloudNeeded) return SaveDecision.UseCloudAndKeepLocal;

        // The player would lose nothing either way. Use the later state, in which they have spent more.
        var hasSpentMoreInCloud = localContents.FindSurplusOver(cloudContents).Any();
        return hasSpentMoreInCloud ? SaveDecision.UseCloudAndKeepLocal : SaveDecision.UseLocalAndKeepCloud;
    }

    private bool CloudIncludesLocal()
    {
        // The local state may have been uploaded even if this machine never received the confirmation.
        var isUploaded = local.Id is { } localSave && cloud.History.Includes(localSave);
        var isUnchangedSinceSync = local.Time <= lastSync.LocalTime;
        return isUploaded || (isUnchangedSinceSync && CloudContinuesLastSync);
    }

    /// <summary>Whether the player would lose something if they continued with the cloud's state, which has less of it.</summary>
    private bool IsLostWithoutLocal(Possession thing)
    {
        if (thing.CanBeSpent) return !WasReducedSinceSync(thing);
        // For example, the player had reached level 40 at the last sync, but then chose a save with level 35 on another machine.
        var wasGivenUpElsewhere = WasReducedSinceSync(thing) && CloudRelation == SyncRelation.Continues;
        return !wasGivenUpElsewhere;
    }

    /// <summary>Whether the player would lose something if they continued with the local state, which has less of it.</summary>
    private bool IsLostWithoutCloud(Possession thing)
    {
        if (!thing.CanBeSpent) return true;
        // For example, the player had 50 gems yesterday and has 20 now, but the cloud has gone back to yesterday's save.
        var wasSpentBeforeRestore = CloudRelation == SyncRelation.Restored;
        return !wasSpentBeforeRestore && !WasReducedSinceSync(thing);
    }

    /// <summary>
    /// Whether one of the states has less of something only because the player has spent it or given it up there. For example,
    /// they had 50 gems at the last sync and still have 50 in one of the states, but only 20 in the other.
    /// </summary>
    /// <param name="thing">The higher of the two amounts.</param>
    private bool WasReducedSinceSync(Possession thing)
    {
        var hadSameAmount = lastSync.Amounts?.GetValueOrDefault(thing.SyncKey) == thing.Amount;
        // If both states also include a later save, for example because its upload was never confirmed, they have continued
        // from there. The amount in that save is unknown.
        var hasLaterCommonSave = local.History.SharesSaveAfter(lastSync.CloudSave, cloud.History);
        return hadSameAmount && CloudContinuesLastSync && LocalContinuesLastSync && !hasLaterCommonSave;
    }
}
