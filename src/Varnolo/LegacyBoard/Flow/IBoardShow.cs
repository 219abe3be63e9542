using Varnolo.Match.Older;
using Varnolo.Ui.Toolkit;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>
/// Shows what has been decided. Each handle settles once, also when what it stands for is cut short; play goes on then.
/// </summary>
internal interface IBoardShow
{
    /// <summary>A round begins with these stones.</summary>
    /// <param name="round">From 0.</param>
    Callback LayOut(BoardState state, int target, int round);

    /// <summary>What a move has led to, or stones that come by themselves.</summary>
    Callback Play(IReadOnlyList<BoardStep> steps, BoardMove? move);

    void BeginTurn(int side);

    /// <summary>Slows down to a standstill, and shows what is about to come: the player loses.</summary>
    Callback Freeze();
    void GoOn();

    void SetTarget(int target);

    /// <param name="isLast">No other round follows.</param>
    Callback EndRound(int winner, VictoryType type, bool isLast);

    /// <summary>The time of the player's turn is over; a move is made for him.</summary>
    void TellTimeOut(int side);

    /// <summary>Cuts short whatever is moving. The stones lie there until the next round is laid out.</summary>
    void Stop();
}

/// <summary>The powerups that somebody brings, and how many are left.</summary>
internal interface IHand
{
    IReadOnlyList<string> Powerups { get; }
    int Count(string powerup);
    void Use(string powerup);
}

/// <summary>Asks a player who is about to lose whether he wants to go on. What he buys is stones and a higher target.</summary>
internal interface ILastChance
{
    /// <summary>Whether there is something that he could be asked.</summary>
    bool HasOffer(BoardFlow board);

    /// <summary>Answers whether somebody is asked. The flow waits for <see cref="BoardFlow.GoOn"/> then.</summary>
    bool Ask(BoardFlow board);

    /// <summary>Nobody waits for the answer any more.</summary>
    void Withdraw();
}
