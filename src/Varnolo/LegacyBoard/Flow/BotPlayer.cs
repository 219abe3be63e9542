using Varnolo.Match.Older;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>
/// Plays for the bot: lets it think before each move, and shows a powerup before it's used. Does nothing if the opponent
/// is a person.
/// </summary>
internal sealed class BotPlayer(BoardFlow flow, FlowScheduler scheduler)
{
    private const float HaltCheckInterval = .2f;

    /// <summary>Called with the powerup that the bot is about to use. Each listener returns how many seconds it needs to show it.</summary>
    public List<Func<string, float>> UsePowerupListeners { get; } = [];

    /// <summary>Raised when the time is up before the bot has finished its search.</summary>
    public event Action? OnTimedOut;

    private Player Player => flow.Opponent;

    /// <summary>The bot's mind, or null if there is no opponent yet or it's a person.</summary>
    private AIController? Ai => flow.Players.Length == 0 ? null : Player.Controller as AIController;

    public void Begin(AiTerms terms)
    {
        if (Ai is not { } ai) return;
        ai.Begin(terms);
        ai.OnTimedOut = () => OnTimedOut?.Invoke();
    }

    public void Stop() => Ai?.Stop();

    /// <summary>Lets the bot think about its next move.</summary>
    /// <param name="isNewTurn">Whether to drop the rest of the bot's old plan.</param>
    public void BeginMove(bool isNewTurn)
    {
        float? secondsLeft = flow.Clock.HasTimeLimit ? flow.Clock.Remaining : null;
        Ai?.BeginMove(flow.CreateMindBoard(Player, usePowerups: true), isNewTurn, scheduler.Now, secondsLeft);
    }

    /// <summary>Makes the bot's move as soon as it has decided on one. Called in every frame of its turn.</summary>
    public void Update()
    {
        var action = Ai?.Update(scheduler.Now, planned => flow.IsValid(planned.ToMove(Player)));
        if (action is not { } next) return;
        var move = next.ToMove(Player);
        var announcementSeconds = move.IsSow ? 0 : AnnouncePowerup(move.PowerupId!);
        if (announcementSeconds > 0) scheduler.Wait(announcementSeconds, () => Submit(move));
        else Submit(move);
    }

    /// <summary>Makes the bot weaker because the player has used a powerup: by one step for the perk, by two for a boost.</summary>
    public void WeakenAfterPowerup(string powerup)
    {
        var steps = powerup == PowerupRule.Perk ? 1 : 2;
        Ai?.DecreaseDifficulty(steps * flow.Terms!.BoostUsageDifficultyReduce);
    }

    /// <summary>Makes the bot weaker because the player has continued a lost round.</summary>
    public void WeakenAfterLoss() => Ai?.DecreaseDifficulty(flow.Terms!.KeepPlayingDifficultyReduce);

    /// <summary>Shows the powerup that the bot is about to use. Returns how many seconds that takes.</summary>
    private float AnnouncePowerup(string powerup) => UsePowerupListeners.Sum(listener => listener(powerup));

    private void Submit(BoardMove move)
    {
        if (flow.IsHalted)
        {
            scheduler.Wait(HaltCheckInterval, () => Submit(move));
            return;
        }
        var isPlayed = flow.SubmitMove(move);
        // The move may have become invalid while it was announced. In that case, the bot chooses another one.
        if (!isPlayed && flow.IsTurn && flow.ActivePlayer == Player) BeginMove(isNewTurn: true);
    }
}
