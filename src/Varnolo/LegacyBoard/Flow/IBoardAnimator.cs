using Varnolo.Match.Older;
using Varnolo.Ui.Toolkit;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>
/// Animates what happens in the game. Each returned callback settles exactly once, even if the animation is cut short. Only
/// then does the game continue.
/// </summary>
internal interface IBoardAnimator
{
    /// <summary>Shows the stones at the start of a round.</summary>
    /// <param name="round">Zero-based.</param>
    Callback LayOut(BoardState state, int target, int round);

    /// <summary>Shows the results of a move, or stones that are added without one.</summary>
    Callback Play(IReadOnlyList<BoardStep> steps, BoardMove? move);

    void BeginTurn(int side);

    /// <summary>Slows the stones down to a standstill when the player is about to lose, and shows where they would land.</summary>
    Callback Freeze();
    void Unfreeze();

    void SetTarget(int target);

    /// <param name="isLastRound">Whether no other round follows.</param>
    Callback EndRound(int winningSide, VictoryType type, bool isLastRound);

    /// <summary>Shows that the time for a turn has run out.</summary>
    void ShowTimeOut();

    /// <summary>Cuts all animations short. The stones stay on the board until the next round is laid out.</summary>
    void Stop();
}

/// <summary>The powerups that a player has for a game, and how many of each are left.</summary>
internal interface IPowerupStock
{
    IReadOnlyList<string> Powerups { get; }
    int Count(string powerup);
    void Use(string powerup);
}

/// <summary>Offers players a way to continue when they're about to lose: additional stones and a higher target.</summary>
internal interface ILastChance
{
    /// <summary>Whether there is an offer for the player.</summary>
    bool HasOffer(BoardFlow flow);

    /// <summary>
    /// Returns whether the player is being asked. If so, the game waits for <see cref="BoardFlow.ContinueRound"/> or
    /// <see cref="BoardFlow.AcceptLoss"/>.
    /// </summary>
    bool Ask(BoardFlow flow);

    /// <summary>Withdraws the offer because the answer isn't needed any more.</summary>
    void Withdraw();
}
