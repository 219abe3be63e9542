using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Online;
using Varnolo.Players.Looks;
using Varnolo.Players.OlderSave;
using Varnolo.Players.Profiles;
using Varnolo.Save;
using Varnolo.Tracking;

namespace Varnolo.Players.SaveGame;

// Loads the records at startup, or creates those of a new player.
public sealed partial class SaveGameManager
{
    [Injected] private partial SaveConverterService SaveConverterService { get; }
    [Injected] private partial GameStateServiceInitializer StartUpLoad { get; }
    [Injected] private partial IResourceLoadTask<AssetRepository> Assets { get; }
    [Injected] private partial IPlayerIdProvider PlayerIds { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial IAvatarConfigProvider Avatars { get; }
    [Injected] private partial ICosmeticItemsConfigProvider Cosmetics { get; }
    [Injected] private partial ISagaLivesConfigProvider SagaLivesConfig { get; }
    [Injected] private partial ILoadingPhaseTrackingManager LoadingPhaseTracker { get; }
    [Injected] private partial ExceptionsStore ExceptionsStore { get; }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(SaveConverterService.Initialize(), Assets.Initialize());
        _assetRepository = Assets.Resource ?? new();
        await Task.WhenAll(
            CharacterManager.Initialize(), Features.Initialize(), Avatars.Initialize(), Cosmetics.Initialize(), SagaLivesConfig.Initialize());
        // Wait until the startup load has chosen the save that all records are loaded from.
        await StartUpLoad.Initialize();
        _localPlayerId = await PlayerIds.Initialize();
        await LoadingPhaseTracker.TrackLoadingPhaseTask(
            () =>
            {
                LoadGame();
                return Task.CompletedTask;
            },
            "save_game_initialised");
    }

    private void LoadGame()
    {
        Lives.SagaLives = new();
        if (OlderGameStateService.State is { } state) LoadState(state);
        else CreateInitialSaveData();
        SubscribeToHooks();
        UpdateRecords();

        // The records are complete now, so the following changes can be saved.
        Initialized = true;
        TakeLifeForAbandonedLevel();
        OlderGameStateService.SaveFrom(GetSaveInformation, Player);
        ScheduleSave();
    }

    /// <summary>Updates the lives, which costs one if the player last left the game during a level or a duel.</summary>
    private void TakeLifeForAbandonedLevel()
    {
        var reservedLives = SagaLives!.ReservedLives;
        Lives.RegenerateOnLoad();
        if (Player.HeldDuel is not { } duel) return;
        // Only one life is taken, even if the player has left a duel and then a level. If both had reserved one, it's for the level.
        var isLifeForDuel = reservedLives == 1;
        // Remember this, because the player gets the life back if they have won the duel.
        if (isLifeForDuel) Player.HeldDuel = duel with { HasCostLife = true };
    }

    private void ConvertWalletData() => WalletMigrator.AddCurrencies(Player, Wallet);

    /// <summary>Converts what earlier versions have saved, adds what is new, and starts a session.</summary>
    private void UpdateRecords()
    {
        Player.CountSession(GameClock.Now);
        ConvertWalletData();
        MigratorManager.MigratePersistence(Player, Wallet);
        // Update the loadout's saved IDs, because InventoryManager loads it from them again, and the next save may come later.
        Player.Loadout.BeforeSave(_assetRepository);
        Player.GiveDefaultCosmetics(Avatars, Cosmetics);
        PlayerSessionData.StartCurrentSession();
    }

    /// <summary>Loads the saved records and the profile. If the profile can't be read, uses its previous version or, if there is none, a new one.</summary>
    private void LoadState(OlderGameState state)
    {
        DeserializeGameState(state);
        if (TryLoadProfile(state)) return;
        if (TryLoadProfile(OlderGameStateService.UsePreviousVersion())) return;
        // Don't overwrite the profile in the cloud, because that one may still be readable.
        OlderGameStateService.StaysLocal = true;
        SetCleanPlayerProfile();
    }

    /// <summary>Resets all records to those of a new player.</summary>
    public void CreateInitialSaveData()
    {
        Lives.SagaLives = new();
        MainSagaProgression = new(CHALLENGER_PROGRESS_ID);
        InterstitialAdsData = new();
        InterstitialNoAdsData = new();
        PlayerSessionData = new();
        PlayerStats = new();
        SetCleanPlayerProfile();
    }

    public void SetCleanPlayerProfile()
    {
        Player.Reset();
        Player.Overwrite(Stage.Current.Resources.Text("Data/CleanSave") ?? throw new FileNotFoundException("The resource Data/CleanSave is missing"));
        Player.SetDefaultCosmeticsAndEquipAvatar(Avatars, Cosmetics);
        Player.AfterLoad(_assetRepository);
        Log.Info("Clean save initialized");
        TrackingManager.ReportNonPayer();
    }

    /// <summary>Loads the records separately, so that an invalid one doesn't affect the others.</summary>
    private void DeserializeGameState(OlderGameState state)
    {
        _loadedState = state;
        SagaLives!.Deserialize(state.SagaLives);
        InterstitialAdsData.Deserialize(state.InterstitialAdsData);
        PlayerSessionData.Deserialize(state.PlayerSessionData);
        PlayerStats.Deserialize(state.PlayerStats);
        MainSagaProgression.Deserialize(state.SagaProgression);
        InterstitialNoAdsData = SavedRecord.Read<AdsBlockerSaveData>(state.InterstitialNoAdsData) ?? new();
        if (!string.IsNullOrEmpty(state.Wallet)) TryRead("wallet", () => Wallet.LoadOlderWallet(state.Wallet));
        foreach (var (name, record) in _otherRecords.ToArray()) Load(name, record);
    }

    private bool TryLoadProfile(OlderGameState? state)
    {
        if (string.IsNullOrEmpty(state?.PlayerProfile)) return false;
        return TryRead("playerProfile", () =>
        {
            Player.Overwrite(state.PlayerProfile);
            Player.AfterLoad(_assetRepository);
        });
    }

    private void Load(string fieldName, IGameStateRecord record)
    {
        var text = _loadedState.GetRecord(fieldName);
        if (string.IsNullOrEmpty(text)) return;
        var isLoaded = TryRead(fieldName, () => record.Deserialize(text));
        // Don't save a record that can't be read. Its stored text is then preserved for a version that can read it.
        if (!isLoaded) _otherRecords.Remove(fieldName);
    }

    /// <summary>Reads a record. If that fails, reports the exception and returns false.</summary>
    private bool TryRead(string fieldName, Action read)
    {
        try
        {
            read();
            return true;
        }
        catch (Exception exception)
        {
            ExceptionsStore.StoreException(
                exception, "SaveGameManagerDeserialize", $"Failed to deserialize legacy game state in SaveGameManager during loader phase: {fieldName}");
            return false;
        }
    }
}
