namespace Varnolo.Match.Engine;

/// <summary>Everything that happens in a match is a move of one of these types.</summary>
public static class MoveType
{
    /// <summary>Never a move: who listens to this hears of every one.</summary>
    public const string All = "All";

    // Players make these.
    public const string Sow = "Sow";
    public const string Boost = "Boost";
    public const string Inventory = "Inventory";
    public const string KeepPlaying = "KeepPlaying";
    public const string AbortMatch = "AbortMatch";
    public const string VictoryCheat = "VictoryCheat";

    // The course of the match makes these.
    public const string StartMatch = "StartMatch";
    public const string StartRound = "StartRound";
    public const string StartTurn = "StartTurn";
    public const string TurnTimedOut = "TurnTimedOut";
    public const string EndTurn = "EndTurn";
    public const string EndRound = "EndRound";
    public const string EndMatch = "EndMatch";

    // The rules make these.
    public const string Capture = "Capture";
    public const string ExtraMove = "ExtraMove";
    public const string ContinueMove = "ContinueMove";
    public const string EmptyBoardSide = "EmptyBoardSide";
    public const string ScoreVictory = "ScoreVictory";
    public const string ScoreDraw = "ScoreDraw";

    /// <summary>The name of a rule that changes inventories and records nothing.</summary>
    public const string ResetTakeOne = "ResetTakeOne";

    // Known by name only: nobody makes them.
    public const string Cheat = "Cheat";
    public const string Hazard = "Hazard";
}

public static class MoveOwner
{
    /// <summary>Who makes the moves that no player makes.</summary>
    public const string SystemId = "System";
}
