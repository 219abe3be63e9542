using Varnolo.Match.Duels;
using Varnolo.Match.Older;
using Varnolo.Online.Referee;

namespace Varnolo.Tests.Match.Older;

/// <summary>Duels between two machines and a referee. All three must hold the same board after every move.</summary>
internal static class SyncedTrial
{
    private static readonly string[] Boosts = ["Swap", "BackOne", "Incinerate", "TakeOne"];

    /// <returns>How many powerups were used.</returns>
    public static int Play(int seed)
    {
        var random = new System.Random(seed);
        var line = new Line();
        var used = new HashSet<(string, string)>();
        var terms = new DuelTerms
        {
            MatchId = "One", Player1 = "Ada", Player2 = "Bo", StartingPlayer = random.Next(2) == 0 ? "Ada" : "Bo", Rules = DuelTerms.OlderBoardRules,
            Board = DuelTerms.DrawBoard(random), AfterDraw = [], Boosts1 = Boosts, Boosts2 = Boosts, TargetScore = Machine.Target,
        };
        var referee = new OlderDuelBoard(terms);
        var record = new Dictionary<string, (BoardMove, DateTime)>();
        Machine[] machines = [new("Ada", line), new("Bo", line)];
        foreach (var machine in machines) machine.Begin(terms.MatchId, referee.State);
        BoardMove last = default;
        var root = "";
        while (referee.Winner == null)
        {
            var mover = machines.First(machine => machine.Id == referee.State.ActivePlayedId);
            BoardMove[] choices = [.. PowerupRule.FromTerms(Boosts).Where(id => !used.Contains((mover.Id, id))).Append(null)
                .SelectMany(id => Enumerable.Range(0, BoardState.SlotCount).Select(slot => new BoardMove(mover.Id, slot, id)))
                .Where(move => mover.Rules.IsMoveValid(mover.State, move))];
            var chosen = random.Next(4) == 0 ? choices : [.. choices.Where(static move => move.IsSow)];
            last = chosen[random.Next(chosen.Length)];
            root = referee.State.GetHash();
            if (last.PowerupId != null) used.Add((mover.Id, last.PowerupId));
            if (!mover.Module.SubmitMove(last) || !referee.TryPlay(last)) throw new InvalidOperationException($"{last} is refused in duel {seed}");
            record[root] = (last, default);
            if (machines.Any(machine => machine.State.GetHash() != referee.State.GetHash() || machine.Fault != null))
                throw new InvalidOperationException($"The boards part in duel {seed} with {last}");
        }
        record.Remove(root);
        if (OlderReferee.Judge(terms, record, last.PlayerId!, root, last, out var winner) != Verdict.Accepted || winner != referee.Winner)
            throw new InvalidOperationException($"The record of duel {seed} leads elsewhere");
        return used.Count;
    }
}
