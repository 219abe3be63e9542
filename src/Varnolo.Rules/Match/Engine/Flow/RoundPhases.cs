namespace Varnolo.Match.Engine;

/// <summary>Sets up the board of the next round, if there is one.</summary>
internal sealed class SetupRoundPhase() : Phase(next: [RoundPhase.PreTurn])
{
    public override bool CanEnter(MatchData match) =>
        match.PlayedRounds.Count < match.MatchParameters.RoundParameters.Length
        && (match.PlayedRounds.Count == 0 || LastMoveType(match) == MoveType.EndRound)
        && !MatchScore.HasPlayerWonMajority(match);

    public override bool IsComplete(MatchData match) => match.TryGetLastTurn(out var turn) && turn.Index == 0;

    public override void Enter(MatchStateService service) => service.CreateRound();
}

/// <summary>Starts a turn for the player who moves next.</summary>
internal sealed class PreTurnPhase() : Phase(next: [RoundPhase.InTurn])
{
    public override bool CanEnter(MatchData match) =>
        LastMoveType(match) is MoveType.StartRound or MoveType.EndTurn or MoveType.KeepPlaying or MoveType.ScoreDraw;

    public override bool IsComplete(MatchData match) => LastMoveType(match) == MoveType.StartTurn;

    public override void Enter(MatchStateService service) => service.CreateTurn();
}

/// <summary>Waits for the turn player to move or run out of time.</summary>
internal sealed class InTurnPhase() : Phase(next: [RoundPhase.EndTurn])
{
    /// <summary>The moves that the phase waits for.</summary>
    public static bool IsTurnMove(string moveType) =>
        moveType is MoveType.Sow or MoveType.Boost or MoveType.VictoryCheat or MoveType.TurnTimedOut;

    public override bool CanEnter(MatchData match) => LastMoveType(match) is MoveType.StartTurn or MoveType.ExtraMove or MoveType.ContinueMove;

    public override bool IsComplete(MatchData match) => IsTurnMove(LastMoveType(match));
}

/// <summary>Applies the rules to the move.</summary>
internal sealed class EndTurnPhase() : Phase(next: [RoundPhase.EndRound, RoundPhase.InTurn, RoundPhase.PreTurn])
{
    public override bool CanEnter(MatchData match) => InTurnPhase.IsTurnMove(LastMoveType(match));

    public override bool IsComplete(MatchData match) => true;

    public override void Enter(MatchStateService service) => service.EvaluateRules();
}

/// <summary>
/// Ends a decided round. A local player who has lost and has a token can first choose whether to continue the round. The phase is complete when
/// it has recorded what happens next: the round's end, another move of the same player, or only the player's decision to continue.
/// </summary>
internal sealed class EndRoundPhase() : Phase(next: [RoundPhase.SetupRound, RoundPhase.InTurn, RoundPhase.PreTurn])
{
    public override bool CanEnter(MatchData match) => match.TryGetLastTurn(out var turn) && turn.IsRoundDecided();

    public override bool IsComplete(MatchData match) =>
        LastMoveType(match) is MoveType.EndRound or MoveType.ExtraMove or MoveType.ContinueMove || WasContinued(match);

    public override void Update(MatchStateService service)
    {
        var match = service.CurrentMatchData!;
        var isPlayerDeciding = match.CanKeepPlayingBeUsed();
        if (isPlayerDeciding) return;

        if (WasContinued(match)) ResumeTurn(service, match);
        else if (!IsComplete(match)) service.AddEndRoundMove();
    }

    /// <summary>Lets the same player move again if they may. Otherwise it adds nothing, and the other player's turn begins.</summary>
    private static void ResumeTurn(MatchStateService service, MatchData match)
    {
        if (!match.TryGetLastTurn(out var turn)) return;

        // A boost doesn't end the turn, so a player who lost the round by their own boost and continues still has to sow.
        if (turn.TurnPlayerId == match.MatchParameters.PlayerId && turn.HasJustBoosted()) service.AddContinueMove();
        else if (turn.HasEarnedExtraMove(match)) service.AddExtraMove();
    }

    /// <summary>Whether the player has just decided to continue the round.</summary>
    private static bool WasContinued(MatchData match) =>
        match.TryGetLastMove(out var move) && move.MovePlayed.MoveData is KeepPlayingMoveData { KeepPlaying: true };
}
