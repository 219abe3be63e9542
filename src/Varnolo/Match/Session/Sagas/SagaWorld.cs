/*
 * Gives the sagas and GameParametersBuilder a single access point to the level tables, the feature
 * switches and the player's data. It doesn't initialize itself: SagaService awaits its
 * initialization before it creates the main saga, whose node manager receives this object.
 */
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Levels;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Players.Wallets;

namespace Varnolo.Match.Session.Sagas;

/// <summary>The configuration and player data that all sagas share.</summary>
public sealed partial class SagaWorld() : BaseService(autoInitialize: false)
{
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial IResourceLoadTask<AssetRepository> AssetLoader { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] public partial ILevelsConfigProvider Levels { get; }
    [Injected] public partial ICharacterConfigProvider Characters { get; }
    [Injected] public partial ILoadoutConfigProvider Loadouts { get; }
    [Injected] public partial ILevelParametersConfigProvider LevelParameters { get; }
    [Injected] private partial IGeneralConfigProvider GeneralConfig { get; }
    [Injected] public partial DifficultyCalculatorService Difficulty { get; }
    [Injected] public partial PlayerState PlayerState { get; }
    [Injected] public partial IWalletDataProvider Wallet { get; }

    /// <summary>Whether levels are defined in several tables instead of one row each.</summary>
    public bool IsNewLevelFormat => IsOn("levelParamRework");

    public AssetRepository Assets => AssetLoader.Resource!;
    /// <summary>
    /// Looked up on each access rather than stored, so callers get whichever profile the manager
    /// holds at that moment.
    /// </summary>
    public PlayerProfile Player => CharacterManager.Player;
    public GeneralConfigData General => GeneralConfig.Data;

    /// <summary>
    /// Asks the provider each time, so IsNewLevelFormat and the choice of board in Saga follow the
    /// feature's current state.
    /// </summary>
    public bool IsOn(string feature) => Features.GetFeatureState(feature);

    protected override async Task OnInitialize()
    {
        // These run one after the other. If the first fails, PlayerState is not initialized.
        await CharacterManager.Initialize();
        await PlayerState.Initialize();
    }
}
