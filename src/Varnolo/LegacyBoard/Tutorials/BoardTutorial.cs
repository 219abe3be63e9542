using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Older;
using Varnolo.Match.Session.Sagas;
using Varnolo.Save.Providers;

namespace Varnolo.LegacyBoard.Tutorials;

/// <summary>A tutorial that explains one feature of the older board during a level, until the player has used it.</summary>
/// <param name="Key">The tutorial's id in the player's progress, and the name of its slides.</param>
/// <param name="IsValid">Whether the tutorial applies to this level.</param>
/// <param name="IsCompletedBy">Whether a move does what the tutorial teaches.</param>
internal sealed record BoardTutorial(string Key, Func<BoardFlow, int, bool> IsValid, Func<IReadOnlyList<BoardStep>, bool> IsCompletedBy)
{
    /// <summary>The level that introduces the last rule.</summary>
    public const int LastRuleLevel = 3;

    /// <summary>Explains the first boss who has a boost. The player only watches.</summary>
    public static readonly BoardTutorial BossPowerup =
        new(
            "BossBoost",
            IsValid: static (flow, level) => Saga.IsBoss(level) && flow.Opponent.Stock is { } stock && stock.Powerups.Any(id => stock.Count(id) > 0),
            IsCompletedBy: static _ => false)
        {
            DisableTutorial = false, // The newer lessons don't explain this.
        };

    public static readonly BoardTutorial[] All =
    [
        ForRule("Sow", ruleLevel: 1, static steps => steps.Count > 0),
        ForRule("ExtraTurn", ruleLevel: 2, static steps => steps.Any(static step => step.Kind == BoardStepKind.FreeTurn)),
        ForRule("Capture", LastRuleLevel, static steps => steps.Any(static step => step.Kind == BoardStepKind.Capture)),
        ForPowerup("TakeOnePerk", PowerupRule.Perk),
        ForPowerup("Incinerate", "boost_incinerate"),
        ForPowerup("Swap", "boost_swap"),
        ForPowerup("BackOne", "boost_back_one"),
    ];

    /// <summary>The powerup that the tutorial explains, or null if it explains something else.</summary>
    public string? Powerup { get; private init; }

    /// <summary>The level that introduces the rule that the tutorial explains. Null if it doesn't explain a rule.</summary>
    public int? Level { get; private init; }

    /// <summary>Doubles the points while the rules are being explained, so that stars are easier to earn.</summary>
    public float ScoreMultiplier => ExplainsRule ? 2 : 1;

    /// <summary>Whether the newer lessons replace this tutorial when they are enabled.</summary>
    public bool DisableTutorial { get; private init; } = true;

    private bool ExplainsRule => Level != null;

    public bool IsLearned(IProgressDataProvider progress) => progress.IsBoardRuleTutorialCompleted(Key);

    private static BoardTutorial ForRule(string key, int ruleLevel, Func<IReadOnlyList<BoardStep>, bool> shows) =>
        new(key, (_, level) => level == ruleLevel, shows) { Level = ruleLevel };

    private static BoardTutorial ForPowerup(string key, string powerup) =>
        new(key, (flow, _) => flow.LocalPlayer.Stock?.Count(powerup) > 0, static steps => steps.Any(static step => step.Kind == BoardStepKind.Powerup))
        {
            Powerup = powerup,
        };
}
