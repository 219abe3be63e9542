/*
 * Runs a duel as a simulation driven by a queue of timed actions. Run takes the earliest action,
 * sets the clock to its time and executes it, which may schedule more. A side plays a move on its
 * own board and hands it to its DuelClient; OnSend carries it through Transmit to Receive, where
 * the referee rules, and recorded actions go back to both clients through SendAction. The trial
 * and its sides share the random generator, the clock and the record. At the end, Run compares
 * both boards with the referee's result.
 */
using Varnolo.Match.Duels;
using Varnolo.Match.Engine;
using Varnolo.Online.Referee;

namespace Varnolo.Tests.Match.Duels;

/// <summary>
/// Simulates two players and the referee on a bad network: messages arrive late, twice or never, connections break and come back, and
/// players dawdle, leave, or send illegal requests. Time is simulated too, so a whole match takes a millisecond.
/// </summary>
internal sealed class DuelTrial
{
    /// <summary>
    /// Events from this time on are not run, so it also serves as a leaving time that is never
    /// reached.
    /// </summary>
    private const double MaxMatchSeconds = 4000;

    private static readonly DateTime Start = new(2026, 1, 1, 12, 0, 0, DateTimeKind.Utc);

    private readonly System.Random _random;
    /// <summary>
    /// PriorityQueue promises no order among equal priorities. The number makes actions with the
    /// same time run in the order they were scheduled.
    /// </summary>
    private readonly PriorityQueue<Action, (double Time, long Number)> _events = new();
    private readonly List<RecordedAction> _record = [];
    private readonly DuelTerms _terms;
    private readonly Side[] _sides;
    private double _now;
    private long _eventCount;

    public DuelTrial(int seed)
    {
        // An added or removed call to this generator shifts the later draws, so the same seed then
        // stands for a different match.
        _random = new(seed);
        string[] boosts = [BoostType.Swap, BoostType.BackOne, BoostType.Incinerate, BoostType.TakeOne];
        _terms = new()
        {
            MatchId = $"Match {seed}",
            Player1 = "Ada",
            Player2 = "Bo",
            StartingPlayer = _random.Next(2) == 0 ? "Ada" : "Bo",
            Board = DuelTerms.CreateRandomBoard(_random),
            AfterDraw = DuelTerms.CreateStonesAfterDraw(_random),
            Boosts1 = [.. boosts.Where(_ => _random.Next(2) == 0)],
            Boosts2 = [.. boosts.Where(_ => _random.Next(2) == 0)],
        };
        // Created last, because Side reads the terms and the generator in its constructor.
        _sides = [new(this, "Ada"), new(this, "Bo")];
    }

    public int Moves => _record.Count;

    /// <summary>Plays the match to its end and returns what went wrong, or null.</summary>
    public string? Run()
    {
        foreach (var side in _sides) side.Begin();
        while (_events.TryDequeue(out var work, out var priority) && priority.Time < MaxMatchSeconds)
        {
            _now = priority.Time;
            work();
        }
        var winner = CreateReferee().FindWinner();
        if (winner == null) return "it never ended";
        foreach (var side in _sides)
        {
            if (side.Board.Winner != winner) return $"{side.Player} sees {side.Board.Winner ?? "no end"}, the referee {winner}";
            if (!side.Board.Stones.SequenceEqual(side.Client.Replay().Stones)) return $"{side.Player}'s board differs from the record";
        }
        // Each side has its own slots at 0 to 5, so one board must be rotated before the two can
        // be compared.
        return _sides[0].Board.Stones.SequenceEqual(Seat.Rotate(_sides[1].Board.Stones)) ? null : "the two boards differ";
    }

    /// <summary>
    /// The referee is rebuilt for each question, so only the record carries one ruling over to the
    /// next.
    /// </summary>
    private DuelReferee CreateReferee() => new(_terms, Start, _record, outageEnd: Start, now: Start.AddSeconds(_now));

    private void Schedule(double seconds, Action work) => _events.Enqueue(work, (_now + seconds, _eventCount++));

    /// <summary>Sends a message to or from a player. Some messages are lost, many are duplicated.</summary>
    private void Transmit(Side side, Action message)
    {
        // The connection matters only when a message is sent. One already under way still arrives
        // after the side goes offline.
        if (side.IsOffline || _random.Next(20) == 0) return;
        // Each copy draws its own delay of up to 2 seconds, so a message can overtake an earlier
        // one.
        for (var copies = _random.Next(5) == 0 ? 2 : 1; copies > 0; copies--) Schedule(_random.NextDouble() * 2, message);
    }

    private void Receive(Side side, int number, DuelAction request)
    {
        var ruling = CreateReferee().Judge(side.Player, number, request);
        if (ruling.Verdict == Verdict.Refused) Transmit(side, () => side.Client.OnRefused(number));
        if (ruling.ActionToRecord == null) return;
        // Adding comes before sending, because an action's number is its index in the record.
        _record.Add(new(ruling.ActionToRecord, Start.AddSeconds(_now)));
        foreach (var recipient in _sides) SendAction(recipient, _record.Count - 1);
    }

    private void SendAction(Side side, int number) => Transmit(side, () => side.Client.OnAction(number, _record[number].Action));

    private sealed class Side
    {
        private readonly DuelTrial _trial;
        private readonly double _leavesAt;

        public Side(DuelTrial trial, string player)
        {
            _trial = trial;
            Player = player;
            Client = new(trial._terms, player);
            Board = Client.Replay();
            Client.OnSend += (number, request) => trial.Transmit(this, () => trial.Receive(this, number, request));
            // A failure here leaves Run as an exception, not as a returned fault.
            Client.OnShow += action => Assert.True(Board.TryPlay(action), "An accepted move could not be played");
            Client.OnCorrect += () => Board = Client.Replay();
            // One side in ten leaves, at a time from 0 to 299 seconds.
            _leavesAt = trial._random.Next(10) == 0 ? trial._random.Next(300) : MaxMatchSeconds;
        }

        public string Player { get; }
        public DuelClient Client { get; }
        public DuelBoard Board { get; private set; }
        public bool IsOffline { get; private set; }

        public void Begin()
        {
            _trial.Schedule(_trial._random.NextDouble(), Act);
            _trial.Schedule(3, Reconnect);
            _trial.Schedule(_trial._random.Next(200), () => IsOffline = true);
        }

        private void Act()
        {
            if (Board.HasEnded) return;
            var random = _trial._random;
            // Scheduled before the side acts, so the loop goes on whatever happens below. One
            // pause in 40 lasts 45 seconds instead of 1 to 6.
            _trial.Schedule(random.Next(40) == 0 ? 45 : 1 + random.NextDouble() * 5, Act);
            // A side past its leaving time only repeats this report until its board has ended. A
            // waiting side sometimes claims that the opponent has left, whether or not that is
            // true.
            if (_trial._now > _leavesAt) Client.Report(new() { Kind = DuelActionKind.Left, Player = Player });
            else if (random.Next(15) == 0) Cheat();
            else if (Board.TurnPlayer == Player) Move();
            else if (random.Next(4) == 0) Client.Report(new() { Kind = DuelActionKind.Left, Player = _trial._terms.GetOpponent(Player) });
        }

        private void Move()
        {
            var random = _trial._random;
            // The side still tries to move after this, so a claimed timeout and a move can
            // compete.
            if (random.Next(12) == 0) Client.Report(new() { Kind = DuelActionKind.TimedOut, Player = Player });
            for (var attempt = 0; attempt < 50; attempt++)
            {
                var action = random.Next(5) == 0
                    ? new DuelAction
                    {
                        Kind = DuelActionKind.Boost,
                        Player = Player,
                        Slot = random.Next(14),
                        Boost = random.Next(2) == 0 ? BoostType.Swap : BoostType.TakeOne,
                    }
                    : new DuelAction { Kind = DuelActionKind.Sow, Player = Player, Slot = random.Next(6) };
                // TryPlay both tests and plays the guess, so the board shows the move before the
                // referee has ruled. After 50 failed guesses the side waits for its next Act.
                if (!Board.TryPlay(action)) continue;
                Client.MoveOwn(action);
                return;
            }
        }

        /// <summary>Sends an invalid request, as a manipulated game might.</summary>
        private void Cheat()
        {
            var kinds = Enum.GetValues<DuelActionKind>();
            var random = _trial._random;
            var request = new DuelAction
            {
                Kind = kinds[random.Next(kinds.Length)],
                Player = random.Next(3) == 0 ? "Eve" : _trial._terms.GetOpponent(Player),
                Slot = random.Next(-3, 20),
                Boost = random.Next(2) == 0 ? null : "Everything",
            };
            // This bypasses the client, which may therefore get a refusal for a request it never
            // made. The number is drawn on arrival, separately for each copy, and reaches from -1
            // to two past the next free one.
            _trial.Transmit(this, () => _trial.Receive(this, random.Next(-1, _trial._record.Count + 3), request));
        }

        // Sometimes restores a broken connection. Requests missed actions every few seconds, because nothing reports a lost message.
        private void Reconnect()
        {
            if (_trial._random.Next(3) == 0) IsOffline = false;
            if (!IsOffline)
            {
                Client.OnReconnected();
                for (var number = Client.Next; number < _trial._record.Count; number++) _trial.SendAction(this, number);
            }
            // When nothing is left to confirm or fetch, the loop stops, so that the queue can run
            // empty and end the match.
            if (!Board.HasEnded || Client.HasUnconfirmedMoves || Client.Next < _trial._record.Count) _trial.Schedule(3, Reconnect);
        }
    }
}
