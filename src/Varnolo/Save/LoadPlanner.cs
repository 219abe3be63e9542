using Varnolo.Core.Services;

namespace Varnolo.Save;

/// <summary>The saved states in the order in which the game tries to load them at startup.</summary>
/// <param name="Choice">Set if the player has to choose between the first local state and the cloud's.</param>
internal sealed record LoadPlan(IReadOnlyList<SavedState> States, SaveChoice? Choice = null);

/// <summary>Decides whether the game continues with the cloud's state or with a local one. Keeps copies of states that would otherwise be lost.</summary>
/// <param name="lastSync">When this machine and the cloud were last in sync.</param>
internal sealed class LoadPlanner(StateLoader loader, ILocalFileSaveModule localFile, SyncPoint lastSync)
{
    /// <param name="localStates">The readable states on this machine, latest first.</param>
    public async Task<LoadPlan> Plan(SavedState cloud, IReadOnlyList<SavedState> localStates)
    {
        if (!cloud.IsReadable) return new LoadPlan(localStates);
        if (localStates.Count == 0) return new LoadPlan([cloud]);
        // The player's document may not contain a save yet.
        if (cloud.Id is not { } cloudSave) return new LoadPlan([.. localStates, cloud]);

        // Local states that include the cloud's save are later than the cloud's state. The others are earlier, such as the backup.
        SavedState[] laterStates = [.. localStates.TakeWhile(state => state.GetLikelyHistory(lastSync).Includes(cloudSave))];
        var earlierStates = localStates.Skip(laterStates.Length);
        if (laterStates.Length > 0) return new LoadPlan([.. laterStates, cloud, .. earlierStates]);

        // Not even the latest local state includes the cloud's save, so the two may have diverged.
        return await ResolveConflict(cloud, localStates);
    }

    /// <summary>
    /// Decides between the cloud's state and the latest local one by what the player has in them. To
    /// find that out, loads both into the providers, so the state that is used must be loaded again.
    /// </summary>
    private async Task<LoadPlan> ResolveConflict(SavedState cloud, IReadOnlyList<SavedState> localStates)
    {
        var cloudFirst = new LoadPlan([cloud, .. localStates]);
        var localFirst = new LoadPlan([.. localStates, cloud]);
        // Load the local state first. If the cloud's state has records that can't be read, the providers then keep the local ones.
        if (loader.TryLoadFirst(localStates)?.State is not { } local) return cloudFirst;
        var localContents = loader.GetLoadedContents();
        if (TryLoadAfterLocal(cloud, local) is not { } cloudContents)
        {
            await localFile.KeepCopy(cloud);
            return localFirst;
        }

        switch (new SaveConflict(local, localContents, cloud, cloudContents, lastSync).Decide())
        {
            case SaveDecision.UseCloud:
                return cloudFirst;
            case SaveDecision.UseCloudAndKeepLocal:
                await localFile.KeepCopy(local);
                return cloudFirst;
            case SaveDecision.AskPlayer:
                var choice = new SaveChoice(localContents, cloudContents);
                LogChoice(choice);
                await localFile.KeepCopy(cloud);
                return localFirst with { Choice = choice };
            default:
                await localFile.KeepCopy(cloud);
                return localFirst;
        }
    }

    /// <summary>Loads the cloud's state while the local one is loaded. Returns what the player has in it, or null if it can't be used.</summary>
    private SaveContents? TryLoadAfterLocal(SavedState cloud, SavedState local)
    {
        var localFirstPlayed = loader.GetFirstPlayed();
        if (loader.TryLoad(cloud) is not { } loadedCloud) return null;
        // If the cloud's state has no wallet, the local wallet is still loaded. That's right if both states belong to the same game. Otherwise, load the wallet
        // from the cloud's older game state. In the same game, that one would be outdated.
        var hasLocalWallet = local.WalletText != null;
        var isOtherGame = loader.GetFirstPlayed() != localFirstPlayed;
        if (hasLocalWallet && isOtherGame) loader.LoadMissingFromOlderGameState(loadedCloud);
        return loader.GetLoadedContents();
    }

    private static void LogChoice(SaveChoice choice)
    {
        var moreHere = string.Join(", ", choice.Local.FindSurplusOver(choice.Cloud));
        var moreInCloud = string.Join(", ", choice.Cloud.FindSurplusOver(choice.Local));
        Log.Warning($"[LoadPlanner] The player has to choose: the local save has more of {moreHere}; the cloud save has more of {moreInCloud}");
    }
}
