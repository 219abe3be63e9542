using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Older;
using Varnolo.Match.Session.Sagas;
using Varnolo.Save.Providers;

namespace Varnolo.LegacyBoard.Tutorials;

/// <summary>One thing that the older board explains while a level is played, until the player has done it.</summary>
/// <param name="Key">Under which it counts as learned; also names its slides.</param>
/// <param name="IsValid">Whether it has its place in this level.</param>
/// <param name="Shows">Whether a move does what is taught.</param>
internal sealed record BoardTutorial(string Key, Func<BoardFlow, int, bool> IsValid, Func<IReadOnlyList<BoardStep>, bool> Shows)
{
    /// <summary>The level with the last rule.</summary>
    public const int LastRule = 3;

    /// <summary>The first boss with a boost is watched, not copied.</summary>
    public static readonly BoardTutorial BossPowerup =
        new(
            "BossBoost",
            static (board, level) => Saga.IsBoss(level) && board.Players[1].Hand is { } hand && hand.Powerups.Any(id => hand.Count(id) > 0),
            static _ => false)
        {
            DisableTutorial = false,
        };

    public static readonly BoardTutorial[] All =
    [
        Rule("Sow", 1, static steps => steps.Count > 0),
        Rule("ExtraTurn", 2, static steps => steps.Any(static step => step.Kind == BoardStepKind.FreeTurn)),
        Rule("Capture", LastRule, static steps => steps.Any(static step => step.Kind == BoardStepKind.Capture)),
        Use("TakeOnePerk", PowerupRule.Perk),
        Use("Incinerate", "boost_incinerate"),
        Use("Swap", "boost_swap"),
        Use("BackOne", "boost_back_one"),
    ];

    /// <summary>What it lets the player use; null for what sowing brings about.</summary>
    public string? Powerup { get; private init; }

    /// <summary>Where it has its place; null for powerups, which come along.</summary>
    public int? Level { get; private init; }

    /// <summary>Whoever is still being told the rules gets his stars more easily.</summary>
    public float ScoreMultiplier => Level == null ? 1 : 2;

    /// <summary>The newer lessons teach the same; where they are on, this one stays away.</summary>
    public bool DisableTutorial { get; private init; } = true;

    public bool IsLearned(IProgressDataProvider progress) => progress.IsBoardRuleTutorialCompleted(Key);

    private static BoardTutorial Rule(string key, int first, Func<IReadOnlyList<BoardStep>, bool> shows) =>
        new(key, (_, level) => level == first, shows) { Level = first };

    private static BoardTutorial Use(string key, string powerup) =>
        new(key, (board, _) => board.Players[0].Hand?.Count(powerup) > 0, static steps => steps.Any(static step => step.Kind == BoardStepKind.Powerup))
        {
            Powerup = powerup,
        };
}
