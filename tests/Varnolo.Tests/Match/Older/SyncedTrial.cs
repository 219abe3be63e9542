/*
 * Plays a duel with random moves from a seed, in which two machines exchange moves over a fake
 * network while an OlderDuelBoard plays them too. After each move the hashes of the three boards
 * must agree. At the end an OlderReferee gets the record without the last move and must accept
 * that move and find the same winner. Failures throw with the seed in the message, so that the
 * duel can be repeated.
 */
using Varnolo.Match.Duels;
using Varnolo.Match.Older;
using Varnolo.Online.Referee;

namespace Varnolo.Tests.Match.Older;

/// <summary>Plays duels between two machines and a referee. All three must have the same board after every move.</summary>
internal static class SyncedTrial
{
    private static readonly string[] Boosts = ["Swap", "BackOne", "Incinerate", "TakeOne"];

    /// <returns>The number of powerups used.</returns>
    public static int Play(int seed)
    {
        var random = new System.Random(seed);
        var fakeNetwork = new FakeNetwork();
        // Pairs of player and powerup, so that each player can use each powerup once.
        var usedPowerups = new HashSet<(string, string)>();
        var terms = new DuelTerms
        {
            MatchId = "One", Player1 = "Ada", Player2 = "Bo", StartingPlayer = random.Next(2) == 0 ? "Ada" : "Bo", Rules = DuelTerms.OlderBoardRules,
            Board = DuelTerms.CreateRandomBoard(random), AfterDraw = [], Boosts1 = Boosts, Boosts2 = Boosts, TargetScore = Machine.Target,
        };
        var referee = new OlderDuelBoard(terms);
        var record = new Dictionary<string, RecordedMove>();
        Machine[] machines = [new("Ada", fakeNetwork), new("Bo", fakeNetwork)];
        foreach (var machine in machines) machine.Begin(terms.MatchId, referee.State);
        BoardMove lastMove = default;
        var previousHash = "";
        while (referee.Winner == null)
        {
            var mover = machines.First(machine => machine.Id == referee.State.ActivePlayerId);
            // The appended null stands for a move without a powerup. The mover's own rules then
            // filter all combinations with the slots.
            BoardMove[] validMoves = [.. PowerupRule.FromTerms(Boosts).Where(id => !usedPowerups.Contains((mover.Id, id))).Append(null)
                .SelectMany(id => Enumerable.Range(0, BoardState.SlotCount).Select(slot => new BoardMove(mover.Id, slot, id)))
                .Where(move => mover.Rules.IsMoveValid(mover.State, move))];
            // About three turns in four allow only sowing.
            var candidates = random.Next(4) == 0 ? validMoves : [.. validMoves.Where(static move => move.IsSow)];
            lastMove = candidates[random.Next(candidates.Length)];
            // Taken before the move, because the record files a move under the board it was made
            // on.
            previousHash = referee.State.GetHash();
            if (lastMove.PowerupId != null) usedPowerups.Add((mover.Id, lastMove.PowerupId));
            if (!mover.Module.SubmitMove(lastMove) || !referee.TryPlay(lastMove)) throw new InvalidOperationException($"{lastMove} was refused in duel {seed}");
            record[previousHash] = new(lastMove, default);
            if (machines.Any(machine => machine.State.GetHash() != referee.State.GetHash() || machine.RejectedMove != null))
                throw new InvalidOperationException($"The boards differ after {lastMove} in duel {seed}");
        }
        // Judge must receive the last move as a new one.
        record.Remove(previousHash);
        var verdict = new OlderReferee(terms, started: default, record, outageEnd: default, now: default)
            .Judge(lastMove.PlayerId!, previousHash, lastMove, out var winner);
        if (verdict != MoveVerdict.Accepted || winner != referee.Winner)
            throw new InvalidOperationException($"The referee found another winner in the record of duel {seed}");
        return usedPowerups.Count;
    }
}
