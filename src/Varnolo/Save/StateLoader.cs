using System.Text.RegularExpressions;
using Varnolo.Core.Services;
using Varnolo.Save.Data;

namespace Varnolo.Save;

/// <summary>A state that has been loaded into the providers.</summary>
/// <param name="Result">Lists the records that were missing or invalid. If there are any, it's a failure, but the other records are in use.</param>
internal sealed record LoadedState(SavedState State, Result<ISaveResult> Result)
{
    public IReadOnlyList<string> MissingRecords => Result.Data!.MissingRecords;
}

/// <summary>Loads saved states into providers. If a state can't be used, the providers keep their previous records.</summary>
/// <param name="mayLackWallet">Whether a state without a wallet can be used, because "gamestate.json" may have one.</param>
internal sealed partial class StateLoader(IReadOnlyList<ISaveDataProvider> providers, bool mayLackWallet, ILocalFileSaveModule localFile)
{
    /// <summary>Returns what the player has, according to the records that are loaded now.</summary>
    public SaveContents GetLoadedContents() => new(providers.OfType<IPossessions>().SelectMany(static provider => provider.Possessions));

    /// <summary>Returns when the player first started to play, according to the records that are loaded now.</summary>
    public string? GetFirstPlayed() => providers.FindOlderSaveFile()?.FirstPlayed;

    /// <summary>Loads the first of the states that can be used. Returns null if there is none.</summary>
    public LoadedState? TryLoadFirst(IEnumerable<SavedState> states)
    {
        foreach (var state in states)
            if (TryLoad(state) is { } loaded) return loaded;
        return null;
    }

    /// <summary>Loads the state, or returns null if it can't be used.</summary>
    public LoadedState? TryLoad(SavedState state)
    {
        var loaded = LoadOrRestore(state);
        if (loaded == null) ProtectFromNextSave(state);
        return loaded;
    }

    /// <summary>Returns the providers that have kept their previous records, because those in the loaded state were missing or invalid.</summary>
    public IEnumerable<ISaveDataProvider> FindUnloadedProviders(LoadedState loaded)
    {
        var missingRecords = loaded.MissingRecords;
        return providers.Where(provider => missingRecords.Contains(provider.DataFieldName));
    }

    /// <summary>
    /// Loads the records that a state lacks from the older game state that was loaded with it, if there is one. Without this, their providers would keep the
    /// records of the state that was loaded before.
    /// </summary>
    public void LoadMissingFromOlderGameState(LoadedState loaded)
    {
        foreach (var provider in FindUnloadedProviders(loaded)) providers.LoadFromOlderGameState(provider);
    }

    /// <summary>Loads the state. If that fails, restores the previous records and returns null.</summary>
    private LoadedState? LoadOrRestore(SavedState state)
    {
        var previousRecords = new List<(ILocalFileSave Provider, string Text)>();
        try
        {
            foreach (var provider in providers.OfType<ILocalFileSave>()) previousRecords.Add((provider, provider.SerializeToString()));
            return ValidateLoadedData(state) ? new LoadedState(state, state.LoadInto(providers)) : null;
        }
        catch (Exception exception)
        {
            Log.Error($"[SaveGameService] Exception loading from {state.Source}: {exception.Message}");
            foreach (var (provider, text) in previousRecords) Restore(provider, text);
            return null;
        }
    }

    /// <summary>Ensures that the next save doesn't destroy a state that can't be used.</summary>
    private void ProtectFromNextSave(SavedState state)
    {
        // The next save then renames the local file instead of overwriting it.
        if (state.Source == SaveSource.Local) localFile.RejectStoredFile();
        // Another state may still be loaded without its wallet. If so, a copy of it is kept.
        else state.NeedsCopy = true;
    }

    private static void Restore(ILocalFileSave provider, string text)
    {
        try
        {
            provider.DeserializeFromString(text);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"[SaveGameService] Could not restore {provider.DataFieldName}");
        }
    }

    /// <summary>
    /// Returns false if the state's wallet is missing or has no currencies. Every player has some from the start, so the save must be damaged.
    /// </summary>
    private bool ValidateLoadedData(SavedState state)
    {
        var loadsWallet = providers.Any(static provider => provider is ILocalFileSave { DataFieldName: Constants.WalletData });
        if (!loadsWallet) return true;
        var isValid = state.WalletText is { } wallet ? HasCurrencies(wallet) : mayLackWallet;
        if (!isValid) Log.Warning($"[SaveGameService] {state.Source} save has empty wallet data - rejecting to prevent data loss");
        return isValid;
    }

    // Only an empty list means that there are none. If the text is invalid in another way, loading the wallet fails later.
    private static bool HasCurrencies(string wallet) => !Spaces().Replace(wallet, "").Contains("\"CurrencyItems\":[]", StringComparison.Ordinal);

    [GeneratedRegex(@"\s+")]
    private static partial Regex Spaces();
}
