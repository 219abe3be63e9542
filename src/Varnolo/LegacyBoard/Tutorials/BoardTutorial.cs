using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Older;

namespace Varnolo.LegacyBoard.Tutorials;

/// <summary>One thing that the older board explains while a level is played, until the player has done it.</summary>
/// <param name="Key">Under which it counts as learned; also names its slides.</param>
/// <param name="IsValid">Whether it has its place in this level.</param>
/// <param name="Ends">What the player, or the opponent, does to end it.</param>
internal sealed record BoardTutorial(string Key, Func<BoardFlow, int, bool> IsValid, Func<Player, BoardMove, IReadOnlyList<BoardStep>, bool> Ends)
{
    private const int LevelsToABoss = 10;

    public static readonly BoardTutorial[] All =
    [
        new("Sow", static (_, level) => level == 1, static (player, move, _) => player.IsPlayerControlled && move.IsSow),
        new("ExtraTurn", static (_, level) => level == 2, static (player, _, steps) => player.IsPlayerControlled && steps.Any(static step => step.Kind == BoardStepKind.FreeTurn)),
        new("Capture", static (_, level) => level == 3, static (player, _, steps) => player.IsPlayerControlled && steps.Any(static step => step.Kind == BoardStepKind.Capture)),
        Use("TakeOnePerk", PowerupRule.Perk),
        Use("Incinerate", "boost_incinerate"),
        Use("Swap", "boost_swap"),
        Use("BackOne", "boost_back_one"),
        new("BossBoost", static (board, level) => level % LevelsToABoss == 0 && board.Players[1].Hand is { } hand && hand.Powerups.Any(id => hand.Count(id) > 0),
            static (player, move, _) => !player.IsPlayerControlled && !move.IsSow) { DisableTutorial = false },
    ];

    /// <summary>The newer lessons teach the same; where they are on, this one stays away.</summary>
    public bool DisableTutorial { get; init; } = true;

    private static BoardTutorial Use(string key, string powerup) => new(key,
        (board, _) => board.Players[0].Hand?.Count(powerup) > 0, (player, move, _) => player.IsPlayerControlled && move.PowerupId == powerup);
}
