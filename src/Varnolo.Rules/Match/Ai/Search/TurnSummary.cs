using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai.Search;

[Flags]
internal enum TurnEvents : ushort
{
    None = 0,
    Capture = 1 << 0,
    ExtraMove = 1 << 1,

    /// <summary>The turn player has reached the target.</summary>
    ScoreVictory = 1 << 2,

    /// <summary>A side has run dry.</summary>
    EmptyBoardSide = 1 << 3,

    /// <summary>The round was won by the player who is searched for. A draw has no winner.</summary>
    Won = 1 << 4,

    Incinerate = 1 << 5,
    BackOne = 1 << 6,
    Swap = 1 << 7,
    TakeOne = 1 << 8,

    Over = ScoreVictory | EmptyBoardSide,
    Boost = Incinerate | BackOne | Swap | TakeOne,
    CaptureOrExtraMove = Capture | ExtraMove,
}

/// <summary>What a turn has brought so far, as far as a bot cares.</summary>
/// <param name="IsOwn">Whether it is the turn of the player who is searched for.</param>
/// <param name="GoesOn">Whether the same player moves on.</param>
/// <param name="ExtraMovePit">How far along its side the pit lies that earned the first extra move.</param>
internal readonly record struct TurnSummary(TurnEvents Events, bool IsOwn, bool GoesOn, byte ExtraMovePit = 0)
{
    public bool Has(TurnEvents events) => (Events & events) != 0;

    /// <summary>Whether the player who is searched for moves next.</summary>
    public bool IsOwnNext => IsOwn == GoesOn;

    public static TurnSummary Of(TurnData turn, string? player)
    {
        var events = TurnEvents.None;
        var pit = 0;
        string? winner = null;
        for (var i = 0; i < turn.Moves.Count; i++)
            switch (turn.Moves[i].MovePlayed.MoveData)
            {
                case CaptureMoveData:
                    events |= TurnEvents.Capture;
                    break;
                case ExtraMoveData:
                    if ((events & TurnEvents.ExtraMove) == 0 && i > 0 && turn.Moves[i - 1].MovePlayed.MoveData is SowMoveData sow)
                        pit = GetDistance(sow.SlotIndex);
                    events |= TurnEvents.ExtraMove;
                    break;
                case BoostMoveData boost:
                    events |= UsableBoost.EventOf(boost.BoostType);
                    break;
                case EmptyBoardSideMoveData dry:
                    events = events | TurnEvents.EmptyBoardSide;
                    winner = winner ?? dry.WinningPlayerId;
                    break;

                // Reaching the target counts before running dry.
                case ScoreVictoryMoveData victory:
                    events = events | TurnEvents.ScoreVictory;
                    winner = victory.WinningPlayerId;
                    break;
            }
        if (winner != null && winner == player) events |= TurnEvents.Won;
        return new(events, turn.TurnPlayerId == player, turn.Moves is [.., { MoveType: MoveType.ExtraMove or MoveType.ContinueMove }], (byte)pit);
    }

    /// <summary>How far along its side a pit lies, 0 to 5.</summary>
    public static int GetDistance(int pit) => pit > BoardStateData.PlayerStore ? pit - BoardStateData.PlayerStore - 1 : pit;
}
