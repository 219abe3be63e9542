using Newtonsoft.Json;
using Varnolo.Match.Engine;
using Varnolo.Match.Older;
using Varnolo.Match.Session.Games;

namespace Bench;

/// <summary>
/// Plays the same random matches by the rules of both boards. After every move, the stones, the next player and the winner must match.
/// </summary>
static class EngineBench
{
    private const string Me = "me", Other = "other";

    public static int Run(int matches)
    {
        var folder = Path.Combine(AppContext.BaseDirectory, "Resources/Data/LevelParameters.json");
        var levels = JsonConvert.DeserializeObject<LevelParametersConfigData>(ReadTable(folder))!.LevelParameters!;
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

    private static string ReadTable(string file) => File.Exists(file) ? File.ReadAllText(file) : new StreamReader(
        typeof(LevelParameters).Assembly.GetManifestResourceStream(typeof(LevelParameters).Assembly.GetManifestResourceNames()
                .Single(static name => name.EndsWith("LevelParameters.json")))!)
            .ReadToEnd();

    private static string? Play(LevelParameters level, System.Random random, ref int sows, ref int captures, ref int draws)
    {
        var row = level.Populate(level.Level ?? 0);
        var pits1 = Fill(row.Player1Board, random);
        var pits2 = Fill(row.Player2Board, random);
        int[] board = [.. pits1, row.Player1Store, .. pits2, row.Player2Store];
        var hasCaptures = level.LeftOutRule != MatchModifierType.CaptureMode;
        var hasFreeTurns = level.LeftOutRule != MatchModifierType.ExtraMoveMode;
        var starter = random.Next(2) == 0 ? Me : Other;
        var newer = new MatchStateService();
        newer.StartMatch(new()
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
        Settle(newer);
        var match = newer.CurrentMatchData!;
        var rules = new BoardRules { HasCaptures = hasCaptures, HasFreeTurns = hasFreeTurns };
        rules.Configure(new() { Player1Id = Me, Player2Id = Other });
        // The newer engine adds stones if the starting player would have none to sow.
        var start = Count(match);
        var state = new BoardState(starter, BoardStatePlayerSlots.Of(start[..6], start[6], null), BoardStatePlayerSlots.Of(start[7..13], start[13], null), 0);
        for (var moves = 0; moves < 1000; moves++)
        {
            if (newer.GetCurrentPhase() == RoundPhase.None) return "the newer board has ended";
            if (!match.TryGetLastTurn(out var turn) || turn.TurnPlayerId != state.ActivePlayedId)
                return $"it's the turn of {turn?.TurnPlayerId} on the newer board and of {state.ActivePlayedId} on the older one";
            var side = rules.SideOf(state.ActivePlayedId);
            var counts = state.ToCounts();
            int[] full = [.. Enumerable.Range(0, 6).Where(pit => counts[side * 7 + pit] > 0)];
            if (full.Length == 0) return "there is nothing to sow";
            var pit = full[random.Next(full.Length)];
            var mover = state.ActivePlayedId!;
            var steps = rules.Play(state, new(mover, pit));
            if (!newer.TrySubmitMove(new(MoveType.Sow, new SowMoveData { PlayerId = mover, SlotIndex = side * 7 + pit })))
                return "the newer board rejects a sow";
            var played = match.PlayedRounds[^1].Turns[^1].Moves;
            Settle(newer);
            Interlocked.Increment(ref sows);
            var last = played.FindLastIndex(static move => move.MoveType == MoveType.Sow);
            if (!Count(played[last].ResultingBoardState).SequenceEqual(steps[0].State.ToCounts())) return "a sow differs";
            var capture = steps.FindIndex(static step => step.Kind == BoardStepKind.Capture);
            var captured = played.Skip(last).FirstOrDefault(static move => move.MoveType == MoveType.Capture);
            if (capture >= 0 != (captured != null)) return "only one board captures";
            if (captured != null)
            {
                Interlocked.Increment(ref captures);
                if (!Count(captured.ResultingBoardState).SequenceEqual(steps[capture].State.ToCounts())) return "a capture differs";
            }
            state = steps[^1].State;
            if (BoardVerdict.Judge(state, row.WinTargetScore) is { } verdict)
            {
                if (!verdict.IsTie)
                {
                    if (newer.GetCurrentPhase() != RoundPhase.None)
                        return $"only the older board has ended: {string.Join(' ', state.ToCounts())} for {row.WinTargetScore}";
                    var winner = match.TryGetLastScoringMove(out var end) ? (end.MovePlayed.MoveData as EndMatchMoveData)?.WinningPlayerId : null;
                    return winner == rules.PlayerAt(verdict.Winner!.Value) ? null : $"{winner} wins on the newer board and {rules.PlayerAt(verdict.Winner.Value)} on the older one";
                }
                // After a draw, each board adds its own random stones, so the older board takes those of the newer one.
                Interlocked.Increment(ref draws);
                if (newer.GetCurrentPhase() == RoundPhase.None) return "a tie ends the newer board";
                state = BoardRules.AddStones(state, [.. Count(match).Zip(state.ToCounts(), static (now, before) => now - before)], ["Pebble", "Pebble"]).State;
            }
            else if (newer.GetCurrentPhase() == RoundPhase.None) return "only the newer board has ended";
        }
        return "it never ends";
    }

    private static void Settle(MatchStateService match)
    {
        for (var step = 0; step < 100 && match.GetCurrentPhase() != RoundPhase.None && !match.IsWaitingForMove; step++) match.Update();
    }

    private static int[] Count(MatchData match) => match.TryGetLastBoardState(out var board) ? Count(board) : [];

    private static int[] Count(BoardStateData board) => [.. board.Slots.Select(static slot => slot.StoneCount)];

    private static int[] Fill(int[]? pits, System.Random random) =>
        [.. Enumerable.Range(0, 6).Select(pit => pits?.ElementAtOrDefault(pit) is >= 0 and var stones && pit < pits.Length ? stones : random.Next(3, 7))];
}
