/*
 * Gathers what a match needs to know about a level by following the IDs in its row through the
 * other tables. GetLevelParameters reads the level row first, then the match it names, and from
 * the rounds of that match the board layouts and bot difficulties. The remaining methods pass a
 * single lookup on to the table concerned. Initialization loads the tables and has to finish
 * before the lookups can return configured data.
 */
using Varnolo.Core.Services;

namespace Varnolo.Match.Session.Levels;

/// <summary>All data of a level, including the rows that it refers to by name.</summary>
/// <param name="BoardLayouts">One for each round of the match, like the difficulties.</param>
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

    /// <summary>Returns all data of a level. Missing rows are replaced with usable defaults.</summary>
    LevelParameters GetLevelParameters(int level);
}

internal sealed partial class LevelParametersProvider() : BaseService(autoInitialize: false), ILevelParametersProvider
{
    [Injected] private partial ILevelsConfigProvider Levels { get; }
    [Injected] private partial ICharacterConfigProvider Characters { get; }
    [Injected] private partial IMatchConfigProvider Matches { get; }
    [Injected] private partial ILoadoutConfigProvider Loadouts { get; }
    [Injected] private partial IBoardLayoutConfigProvider BoardLayouts { get; }
    [Injected] private partial IBotProfileConfigProvider BotProfiles { get; }
    [Injected] private partial IAiDifficultyConfigProvider Difficulties { get; }

    public LevelConfigItem GetLevelConfig(int level) => Levels.GetLevelConfig(level);

    public CharacterConfigItem GetCharacterConfig(string? characterId) => Characters.GetCharacterConfig(characterId);

    public MatchConfigItem GetMatchConfig(string? matchConfigId) => Matches.GetMatchConfig(matchConfigId);

    public LoadoutConfigItem GetLoadoutConfig(string? loadoutId) => Loadouts.GetLoadoutConfig(loadoutId);

    public BoardLayoutConfigItem GetBoardLayoutConfig(string? layoutId) => BoardLayouts.GetBoardLayoutConfig(layoutId);

    /// <summary>
    /// A null ID becomes an empty one here, whereas the other lookups hand null on to their tables.
    /// </summary>
    public BotProfileConfigItem GetBotProfileConfig(string? profileId) => BotProfiles.GetBotProfileConfig(profileId ?? "");

    public AIDifficultyConfigItem GetAIDifficultyConfig(string? difficultyId) => Difficulties.GetAIDifficultyConfig(difficultyId);

    public LevelParameters GetLevelParameters(int level)
    {
        var row = GetLevelConfig(level);
        var match = GetMatchConfig(row.MatchId);
        // A match without rounds gives two empty lists below, so callers can't count on a first
        // layout or difficulty.
        var rounds = match.Rounds ?? [];
        // A level without a character ID gets a blank item, whose lists are null, instead of a
        // lookup that would log an error. Layouts and difficulties are both built from the rounds
        // in order, so the same index means the same round: three rounds give three of each, even
        // if they repeat an ID.
        return new LevelParameters(
            level,
            row.BossId,
            row.Backdrop,
            Character: string.IsNullOrEmpty(row.CharacterId) ? new CharacterConfigItem() : GetCharacterConfig(row.CharacterId),
            Match: match,
            Loadout: GetLoadoutConfig(row.LoadoutId),
            BotProfile: GetBotProfileConfig(row.BotProfileId),
            BoardLayouts: [.. rounds.Select(round => GetBoardLayoutConfig(round.BoardLayoutId))],
            AIDifficulties: [.. rounds.Select(round => GetAIDifficultyConfig(round.AiDifficultyId))]);
    }

    /// <summary>
    /// The tables load concurrently, and the task completes once the last one is done. A table
    /// added to this class has to be added here too, or nothing in this class loads it.
    /// </summary>
    protected override Task OnInitialize() => Task.WhenAll(
        Levels.Initialize(), Characters.Initialize(), Matches.Initialize(), Loadouts.Initialize(), BoardLayouts.Initialize(), BotProfiles.Initialize(),
        Difficulties.Initialize());
}
