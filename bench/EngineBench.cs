using Newtonsoft.Json;
using Varnolo.Match.Engine;
using Varnolo.Match.Older;
using Varnolo.Match.Session.Games;

namespace Bench;

/// <summary>Plays the same random matches on the older and the newer board. After every move, the stones, the next player and the winner must match.</summary>
static class EngineBench
{
    private const string Me = "me", Other = "other";

    public static int Run(int matches)
    {
        var path = Path.Combine(AppContext.BaseDirectory, "Resources/Data/LevelParameters.json");
        var levels = JsonConvert.DeserializeObject<LevelParametersConfigData>(File.ReadAllText(path))!.LevelParameters!;
        var sows = 0;
        var captures = 0;
        var draws = 0;
        var faults = 0;
        Parallel.For(0, matches, new() { MaxDegreeOfParallelism = 4 }, number =>
        {
            var level = levels[number % levels.Count];
            var random = new System.Random(number);
            if (Play(level, random, ref sows, ref captures, ref draws) is not { } fault) return;
            if (Interlocked.Increment(ref faults) <= 10) Console.WriteLine($"Match {number} on level {level.Level}: {fault}");
        });
        Console.WriteLine($"{matches} matches on {levels.Count} levels: {sows} sows, {captures} captures, {draws} draws, {faults} differences");
        return faults == 0 ? 0 : 1;
    }



    private static string? Play(LevelParameters level, System.Random random, ref int sows, ref int captures, ref int draws)
    {
        var row = level.Populate(level.Level ?? 0);
        var pits1 = Fill(row.Player1Board, random);
        var pits2 = Fill(row.Player2Board, random);
        int[] board = [.. pits1, row.Player1Store, .. pits2, row.Player2Store];
        var hasCaptures = level.LeftOutRule != MatchModifierType.CaptureMode;
        var hasFreeTurns = level.LeftOutRule != MatchModifierType.ExtraMoveMode;
        var starter = random.Next(2) == 0 ? Me : Other;
        var newerBoard = new MatchStateService();
        newerBoard.StartMatch(new()
        {
            PlayerId = Me,
            OpponentId = Other,
            StartingPlayerId = starter,
            RoundParameters = [new() { BoardLayout = new CustomBoardLayout(board), TargetScore = row.WinTargetScore }],
            DrawAddStonesLayout = new RandomBoardLayout(1, 2),
            MatchModifiers = [.. new IMatchModifier?[]
            {
                hasCaptures ? new CaptureModifier() : null,
                hasFreeTurns ? new ExtraMoveModifier() : null,
            }.OfType<IMatchModifier>()],
            GameMode = GameModeType.PvP,
        });
        Settle(newerBoard);
        var match = newerBoard.CurrentMatchData!;
        var olderRules = new BoardRules { HasCaptures = hasCaptures, HasFreeTurns = hasFreeTurns };
        olderRules.Configure(new() { Player1Id = Me, Player2Id = Other });
        // Copy the stones only after the match has started, because the newer engine adds some if the starting player has none to sow.
        var startCounts = Count(match);
        var olderBoard = new BoardState(
            starter, BoardStatePlayerSlots.Of(startCounts[..6], startCounts[6], null), BoardStatePlayerSlots.Of(startCounts[7..13], startCounts[13], null), 0);
        for (var moves = 0; moves < 1000; moves++)
        {
            if (newerBoard.GetCurrentPhase() == RoundPhase.None) return "the newer board has ended";
            if (!match.TryGetLastTurn(out var turn) || turn.TurnPlayerId != olderBoard.ActivePlayedId)
                return $"it's the turn of {turn?.TurnPlayerId} on the newer board and of {olderBoard.ActivePlayedId} on the older one";
            var side = olderRules.SideOf(olderBoard.ActivePlayedId);
            var counts = olderBoard.ToCounts();
            int[] fullPits = [.. Enumerable.Range(0, 6).Where(pit => counts[side * 7 + pit] > 0)];
            if (fullPits.Length == 0) return "the next player has no stones to sow";
            var pit = fullPits[random.Next(fullPits.Length)];
            var mover = olderBoard.ActivePlayedId!;
            var steps = olderRules.Play(olderBoard, new(mover, pit));
            if (!newerBoard.TrySubmitMove(new(MoveType.Sow, new SowMoveData { PlayerId = mover, SlotIndex = side * 7 + pit })))
                return "the newer board rejects a sow";
            var played = match.PlayedRounds[^1].Turns[^1].Moves;
            Settle(newerBoard);
            Interlocked.Increment(ref sows);
            var lastSowIndex = played.FindLastIndex(static move => move.MoveType == MoveType.Sow);
            if (!Count(played[lastSowIndex].ResultingBoardState).SequenceEqual(steps[0].State.ToCounts())) return "a sow differs";
            var captureIndex = steps.FindIndex(static step => step.Kind == BoardStepKind.Capture);
            var captureMove = played.Skip(lastSowIndex).FirstOrDefault(static move => move.MoveType == MoveType.Capture);
            if (captureIndex >= 0 != (captureMove != null)) return "only one board captures";
            if (captureMove != null)
            {
                Interlocked.Increment(ref captures);
                if (!Count(captureMove.ResultingBoardState).SequenceEqual(steps[captureIndex].State.ToCounts())) return "a capture differs";
            }
            olderBoard = steps[^1].State;
            if (BoardVerdict.Judge(olderBoard, row.WinTargetScore) is { } verdict)
            {
                if (!verdict.IsTie)
                {
                    if (newerBoard.GetCurrentPhase() != RoundPhase.None)
                        return $"only the older board has ended: {string.Join(' ', olderBoard.ToCounts())} for {row.WinTargetScore}";
                    var winner = match.TryGetLastScoringMove(out var end) ? (end.MovePlayed.MoveData as EndMatchMoveData)?.WinningPlayerId : null;
                    var olderWinner = olderRules.PlayerAt(verdict.Winner!.Value);
                    return winner == olderWinner ? null : $"{winner} wins on the newer board and {olderWinner} on the older one";
                }
                // After a draw, each board adds its own random stones, so copy the newer board's stones to the older one.
                Interlocked.Increment(ref draws);
                if (newerBoard.GetCurrentPhase() == RoundPhase.None) return "a draw ends the match on the newer board";
                int[] addedStones = [.. Count(match).Zip(olderBoard.ToCounts(), static (after, before) => after - before)];
                olderBoard = BoardRules.AddStones(olderBoard, addedStones, ["Pebble", "Pebble"]).State;
            }
            else if (newerBoard.GetCurrentPhase() == RoundPhase.None) return "only the newer board has ended";
        }
        return "it doesn't end within 1,000 moves";
    }

    private static void Settle(MatchStateService match)
    {
        for (var step = 0; step < 100 && match.GetCurrentPhase() != RoundPhase.None && !match.IsWaitingForMove; step++) match.Update();
    }

    private static int[] Count(MatchData match) => match.TryGetLastBoardState(out var board) ? Count(board) : [];

    private static int[] Count(BoardStateData board) => [.. board.Slots.Select(static slot => slot.StoneCount)];

    /// <summary>Returns the number of stones in each pit. It is random where the level doesn't specify it.</summary>
    private static int[] Fill(int[]? pits, System.Random random) =>
        [.. Enumerable.Range(0, 6).Select(pit => pits?.ElementAtOrDefault(pit) is >= 0 and var stones && pit < pits.Length ? stones : random.Next(3, 7))];
}
