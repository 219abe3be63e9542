using Varnolo.Match.Older;
using Varnolo.Ui.Toolkit;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>
/// Shows what the game has decided. Each returned handle settles exactly once, even if the animation is cut short. The
/// game then continues.
/// </summary>
internal interface IBoardAnimator
{
    /// <summary>Shows the stones at the start of a round.</summary>
    /// <param name="round">Zero-based.</param>
    Callback LayOut(BoardState state, int target, int round);

    /// <summary>Shows the results of a move, or stones that are added without one.</summary>
    Callback Play(IReadOnlyList<BoardStep> steps, BoardMove? move);

    void BeginTurn(int side);

    /// <summary>Slows the stones down to a standstill and shows what's about to happen when the player loses.</summary>
    Callback Freeze();
    void GoOn();

    void SetTarget(int target);

    /// <param name="isLast">Whether no other round follows.</param>
    Callback EndRound(int winner, VictoryType type, bool isLast);

    /// <summary>Shows that the time for a side's turn has run out.</summary>
    void TellTimeOut(int side);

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
    bool HasOffer(BoardFlow board);

    /// <summary>Returns whether the player is being asked. If so, the game waits for <see cref="BoardFlow.GoOn"/>.</summary>
    bool Ask(BoardFlow board);

    /// <summary>Withdraws the offer because the answer isn't needed any more.</summary>
    void Withdraw();
}
