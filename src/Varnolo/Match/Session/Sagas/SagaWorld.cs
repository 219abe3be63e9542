using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Levels;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;

namespace Varnolo.Match.Session.Sagas;

/// <summary>The tables and records that every saga stands on.</summary>
public sealed class SagaWorld() : BaseService(autoInitialize: false)
{
    private IFeaturesConfigProvider _features = null!;
    private IResourceLoadTask<AssetRepository> _assets = null!;
    private CharacterManager _characterManager = null!;
    private ILevelsConfigProvider _levels = null!;
    private ICharacterConfigProvider _characters = null!;
    private ILoadoutConfigProvider _loadouts = null!;
    private ILevelParametersConfigProvider _levelParameters = null!;
    private IGeneralConfigProvider _general = null!;
    private DifficultyCalculatorService _difficulty = null!;
    private SaveGameManager _saveGame = null!;
    private IWalletDataProvider _wallet = null!;

    /// <summary>Levels are made of several tables, not of one row each.</summary>
    public bool IsNewLevelFormat => IsOn("levelParamRework");

    public AssetRepository Assets => _assets.Resource!;
    public PlayerProfile Player => _characterManager.Player;
    public ILevelsConfigProvider Levels => _levels;
    public ICharacterConfigProvider Characters => _characters;
    public ILoadoutConfigProvider Loadouts => _loadouts;
    public ILevelParametersConfigProvider LevelParameters => _levelParameters;
    public GeneralConfigData General => _general.Data;
    public DifficultyCalculatorService Difficulty => _difficulty;
    public SaveGameManager SaveGame => _saveGame;
    public IWalletDataProvider Wallet => _wallet;

    public bool IsOn(string feature) => _features.GetFeatureState(feature);

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _features);
        dependencyResolver.Inject(out _assets);
        dependencyResolver.Inject(out _characterManager);
        dependencyResolver.Inject(out _levels);
        dependencyResolver.Inject(out _characters);
        dependencyResolver.Inject(out _loadouts);
        dependencyResolver.Inject(out _levelParameters);
        dependencyResolver.Inject(out _general);
        dependencyResolver.Inject(out _difficulty);
        dependencyResolver.Inject(out _saveGame);
        dependencyResolver.Inject(out _wallet);
    }

    protected override async Task OnInitialize()
    {
        await _characterManager.Initialize();
        await _saveGame.Initialize();
    }
}
