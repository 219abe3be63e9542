using Varnolo.Core.Services;

namespace Varnolo.Match.Session.Levels;

/// <summary>All that a level is made of, looked up by their names.</summary>
/// <param name="BoardLayouts">One for each round of the match, as are the difficulties.</param>
public sealed record LevelParameters(
    int Level,
    string? BossId,
    string? Backdrop,
    CharacterConfigItem Character,
    MatchConfigItem Match,
    LoadoutConfigItem Loadout,
    BotProfileConfigItem BotProfile,
    IReadOnlyList<BoardLayoutConfigItem> BoardLayouts,
    IReadOnlyList<AIDifficultyConfigItem> AIDifficulties);

public interface ILevelParametersProvider : IService
{
    LevelConfigItem GetLevelConfig(int level);
    CharacterConfigItem GetCharacterConfig(string? characterId);
    MatchConfigItem GetMatchConfig(string? matchConfigId);
    LoadoutConfigItem GetLoadoutConfig(string? loadoutId);
    BoardLayoutConfigItem GetBoardLayoutConfig(string? layoutId);
    BotProfileConfigItem GetBotProfileConfig(string? profileId);
    AIDifficultyConfigItem GetAIDifficultyConfig(string? difficultyId);

    /// <summary>Where a row is missing, a usable one takes its place.</summary>
    LevelParameters GetLevelParameters(int level);
}

public sealed class LevelParametersProvider() : BaseService(autoInitialize: false), ILevelParametersProvider
{
    private ILevelsConfigProvider _levels = null!;
    private ICharacterConfigProvider _characters = null!;
    private IMatchConfigProvider _matches = null!;
    private ILoadoutConfigProvider _loadouts = null!;
    private IBoardLayoutConfigProvider _boardLayouts = null!;
    private IBotProfileConfigProvider _botProfiles = null!;
    private IAiDifficultyConfigProvider _difficulties = null!;

    public LevelConfigItem GetLevelConfig(int level) => _levels.GetLevelConfig(level);

    public CharacterConfigItem GetCharacterConfig(string? characterId) => _characters.GetCharacterConfig(characterId);

    public MatchConfigItem GetMatchConfig(string? matchConfigId) => _matches.GetMatchConfig(matchConfigId);

    public LoadoutConfigItem GetLoadoutConfig(string? loadoutId) => _loadouts.GetLoadoutConfig(loadoutId);

    public BoardLayoutConfigItem GetBoardLayoutConfig(string? layoutId) => _boardLayouts.GetBoardLayoutConfig(layoutId);

    public BotProfileConfigItem GetBotProfileConfig(string? profileId) => _botProfiles.GetBotProfileConfig(profileId ?? "");

    public AIDifficultyConfigItem GetAIDifficultyConfig(string? difficultyId) => _difficulties.GetAIDifficultyConfig(difficultyId);

    public LevelParameters GetLevelParameters(int level)
    {
        var row = GetLevelConfig(level);
        var match = GetMatchConfig(row.MatchId);
        var rounds = match.Rounds ?? [];
        return new(
            level, row.BossId, row.Backdrop, string.IsNullOrEmpty(row.CharacterId) ? new() : GetCharacterConfig(row.CharacterId), match, GetLoadoutConfig(row.LoadoutId),
            GetBotProfileConfig(row.BotProfileId), [.. rounds.Select(round => GetBoardLayoutConfig(round.BoardLayoutId))], [.. rounds.Select(round => GetAIDifficultyConfig(round.AiDifficultyId))]);
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _levels);
        dependencyResolver.Inject(out _characters);
        dependencyResolver.Inject(out _matches);
        dependencyResolver.Inject(out _loadouts);
        dependencyResolver.Inject(out _boardLayouts);
        dependencyResolver.Inject(out _botProfiles);
        dependencyResolver.Inject(out _difficulties);
    }

    protected override Task OnInitialize() => Task.WhenAll(
        _levels.Initialize(), _characters.Initialize(), _matches.Initialize(), _loadouts.Initialize(), _boardLayouts.Initialize(), _botProfiles.Initialize(), _difficulties.Initialize());
}
