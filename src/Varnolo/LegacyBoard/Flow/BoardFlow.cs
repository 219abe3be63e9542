using Varnolo.Core.Timing;
using Varnolo.Match.Older;
using Varnolo.Match.Older.Sync;
using Varnolo.Ui.Toolkit;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>
/// The main loop of the older board. A move is submitted, accepted, played and settled, and then the next turn begins unless something
/// halts it. The state is always ahead of the display. Callbacks from earlier games and rounds are ignored.
/// </summary>
internal sealed class BoardFlow
{
    private const float RoundBreak = .6f, HaltedPause = .2f;

    private readonly IBoardAnimator _show;
    private readonly AutoPlayer _autoPlayer;
    private readonly Waits _waits;
    private readonly Queue<StateDiff<BoardState, BoardMove>> _queue = new();
    private readonly HashSet<object> _halters = [];
    private readonly HashSet<(int Side, string Powerup)> _used = [];
    private BoardRules _rules = new();
    private NetworkedGameModule<BoardState, BoardMove>? _module;
    private GameTerms? _terms;
    private string? _lastPlayer;
    private bool _isTurn, _isAsked;

    public BoardFlow(IBoardAnimator show)
    {
        _show = show;
        Standings = new(this);
        _waits = new(() => IsPlaying);
        _autoPlayer = new(this, move => _module?.SubmitMove(move), _waits.Wait);
    }

    /// <summary>Receives the last board and the last move for crash reports, as key and value.</summary>
    public Action<string, string>? Report { get; set; }

    /// <summary>The local player and the opponent, in this order.</summary>
    public Player[] Players { get; private set; } = [];

    public Standings Standings { get; }
    public PointRank Points { get; } = new();
    public TurnClock Clock { get; } = new();
    public Encouragements Encouragements { get; } = new();
    public BoardState State { get; private set; }
    public int NumberOfTurns { get; private set; }

    /// <summary>How often the player has bought a continuation in this round.</summary>
    public int Continues { get; private set; }

    public ILastChance? LastChance { get; set; }

    /// <summary>
    /// Called with the powerup that the opponent is about to use. Each listener returns how many seconds it needs to show it.
    /// </summary>
    public List<Func<string, float>> UsePowerupListeners { get; } = [];

    public GameTerms? Terms => _terms;
    public bool IsPlaying => _terms != null;
    public bool IsHalted => _halters.Count > 0;

    /// <summary>Whether the active player can move now.</summary>
    public bool IsTurn => _isTurn && !IsHalted;

    /// <summary>Whether the local player can move now.</summary>
    public bool IsOwnTurn => IsTurn && ActivePlayer == Players[0];

    /// <summary>Whether the local player's turn follows the moves being shown.</summary>
    public bool LeadsToOwnTurn =>
        !_isTurn && !_isAsked && _queue.Count == 0 && ActivePlayer == Players[0] && Standings.Verdict == null;

    public Player? ActivePlayer => _terms == null ? null : Players[0].Id == State.ActivePlayedId ? Players[0] : Players[1];

    /// <summary>Raised once, when the game has been won.</summary>
    public event Action<Player>? OnWon;

    /// <summary>Raised when the player has let too many turns time out.</summary>
    public event Action? OnGivenUp;

    /// <summary>Raised when the opponent on another machine has left an undecided game.</summary>
    public event Action? OnOpponentLeft;

    /// <summary>Raised when the opponent's time has been over for long.</summary>
    public event Action? OnOpponentSilent;

    /// <summary>Raised when this machine has lost its connection.</summary>
    public event Action? OnDisconnected;

    /// <summary>Raised after each move, with all steps that result from it.</summary>
    public event Action<Player, BoardMove, IReadOnlyList<BoardStep>>? OnPlayed;

    public event Action<Player>? OnRoundWon;
    public event Action? OnAiTimedOut;

    /// <summary>Raised when something visible has changed: the turn, a score, the target or a player's powerups.</summary>
    public event Action? OnChanged;

    public void Sit(Player one, Player other) => Players = [one, other];

    public int SideOf(Player player) => _rules.SideOf(player.Id);

    public int CountStore(Player player) => State.Player1Slots.Slots == null ? 0 : State[BoardRing.StoreOf(player.Side)].GetBallCount();

    public void Begin(GameTerms terms)
    {
        End();
        _terms = terms;
        NumberOfTurns = 0;
        Standings.Begin();
        _rules = new() { HasCaptures = terms.HasCaptures, HasFreeTurns = terms.HasFreeTurns, FindTerms = terms.FindPowerup, IsHeld = CanUse };
        _module = new(_rules, Players[0].Id, terms.Line, Report)
        {
            RoundLength = TimeSpan.FromSeconds(terms.TimePerTurn),
            DisconnectBuffer = TimeSpan.FromSeconds(terms.Match.DisconnectBufferSeconds),
        };
        _module.OnMoveTriggered += OnMove;
        _module.OnOpponentAborted += () => CutShort(isWon: true);
        _module.OnOpponentDisconnected += () => OnOpponentSilent?.Invoke();
        _module.OnLocalPlayerDisconnected += () => CutShort(isWon: false);
        _module.OnStateSyncError += (_, move) =>
        {
            // A player who sends an invalid move loses.
            Log.Error($"[BoardFlow] {move.PlayerId} has sent {move.ToJson()}");
            Win(Players[0]);
        };
        Clock.Begin(terms.TimePerTurn, terms.OpponentTimeBuffer);
        foreach (var ai in Players.Select(static player => player.Controller).OfType<AIController>())
        {
            ai.Begin(terms.Ai);
            ai.OnTimedOut = () => OnAiTimedOut?.Invoke();
        }
        BeginRound();
    }

    /// <summary>Ends the game and drops everything that belongs to it: halts, searches, delays and animations.</summary>
    public void End()
    {
        _terms = null;
        _lastPlayer = null;
        Standings.End();
        _isTurn = false;
        _isAsked = false;
        _module?.GameEnded();
        _module = null;
        _queue.Clear();
        _halters.Clear();
        _waits.Forget();
        _used.Clear();
        LastChance?.Withdraw();
        foreach (var player in Players) (player.Controller as AIController)?.Stop();
        _show.Stop();
    }

    /// <summary>Ends the game without a move, because one of the players has left.</summary>
    public void CutShort(bool isWon)
    {
        // If the game is already decided, leaving doesn't change the result.
        if (Standings.Victor == null) (isWon ? OnOpponentLeft : OnDisconnected)?.Invoke();
    }

    /// <summary>Informs the opponent's machine that the local player is leaving.</summary>
    public void Abort() => _module?.AbortMatch();

    /// <summary>Returns whether the move was made.</summary>
    public bool SubmitMove(BoardMove move)
    {
        _autoPlayer.Leave();
        return IsTurn && _module?.SubmitMove(move) == true;
    }

    /// <summary>Returns the steps that a move would result in, or none if it's invalid.</summary>
    public IReadOnlyList<BoardStep> Foresee(BoardMove move) => _terms != null && _rules.IsMoveValid(State, move) ? _rules.Play(State, move) : [];

    public void Halt(object halter) => _halters.Add(halter);

    public void Proceed(object halter)
    {
        if (_halters.Remove(halter) && !IsHalted && IsPlaying && !_waits.IsShowing && !_isTurn) BeginTurn();
    }

    /// <summary>Whether a player can use a powerup now. A boost can be used once per turn, the perk once per round.</summary>
    public bool CanUse(string playerId, string powerup)
    {
        var player = Players.First(player => player.Id == playerId);
        return player.Stock?.Count(powerup) > 0 && !_used.Contains((player.Side, powerup));
    }

    /// <summary>Returns the slots where the powerup would have an effect now.</summary>
    public IEnumerable<int> FindTargets(Player player, string powerup)
    {
        if (PowerupRule.Find(powerup) is not { } rule || _terms?.FindPowerup(powerup) is not { } terms || !CanUse(player.Id, powerup)) return [];
        var stones = State.ToCounts();
        var side = player.Side;
        return Enumerable.Range(0, BoardState.SlotCount).Where(slot => BoardRules.CanUse(stones, rule, terms.Cost, side, slot));
    }

    /// <summary>Advances the game's time. All waiting happens here, so tests can play a game in no time.</summary>
    public void Update(float seconds)
    {
        _waits.Update(seconds);
        if (!IsTurn || ActivePlayer is not { } player) return;
        if (Clock.Tick(seconds))
        {
            TimeOut(player);
            return;
        }
        if (player.Controller is AIController ai && ai.Update(_waits.Now, action => _rules.IsMoveValid(State, action.ToMove(player))) is { } next)
            Announce(player, ai, next.ToMove(player));
    }

    /// <summary>Receives the player's decision whether to continue.</summary>
    /// <param name="stones">The stones added to each slot, or null if the player accepts the loss.</param>
    public void GoOn(int[]? stones, int target)
    {
        if (!_isAsked || _terms == null) return;
        _isAsked = false;
        _show.GoOn();
        if (stones != null)
        {
            Continues++;
            (Players[1].Controller as AIController)?.DecreaseDifficulty(_terms.KeepPlayingDifficultyReduce);
            SetVictoryBallAmount(target);
            Override(BoardRules.AddStones(State, stones, _terms.StoneNames));
        }
        else if (!_waits.IsShowing) Settle();
        OnChanged?.Invoke();
    }

    /// <summary>Sets the number of stones that wins a round, or 0 for no target.</summary>
    public void SetVictoryBallAmount(int amount)
    {
        Standings.Target = amount;
        _show.SetTarget(amount);
    }

    /// <summary>Replaces the stones on the board, as lessons do.</summary>
    public void Override(BoardStep step)
    {
        _isTurn = false;
        State = step.State;
        _module?.OverrideLocalState(State);
        Show(_show.Play([step], null));
    }

    public void Win(Player winner)
    {
        if (_terms == null) return;
        // Reset the state first, because the event's handlers end the game and may start another one.
        _isTurn = false;
        _terms = null;
        OnWon?.Invoke(winner);
    }

    /// <summary>Ends the round, or adds stones if it's a tie.</summary>
    public void Decide(Player? winner, VictoryType type)
    {
        _isTurn = false;
        if (winner == null) BreakTie();
        else EndRound(winner, type);
    }

    private void BeginRound()
    {
        _used.Clear();
        _lastPlayer = null;
        Continues = 0;
        Standings.Target = _terms!.Match.BallCountGoal;
        State = _terms.LayOut(Standings.Round);
        Log.Info($"Starting game with board state:\n {State}");
        Encouragements.Begin();
        _module!.GameEnded();
        _module.StartGame(_terms.Match, State);
        if (Standings.Round == 0) Points.Begin(_terms.Stars, Standings.Target, CountStore(Players[0]));
        OnChanged?.Invoke();
        Show(_show.LayOut(State, Standings.Target, Standings.Round));
    }

    private void BeginTurn()
    {
        _isTurn = false;
        if (IsHalted) return;
        if (Standings.Verdict is var (winner, type))
        {
            Decide(winner, type);
            return;
        }
        var player = ActivePlayer!;
        var isNewTurn = _lastPlayer != player.Id;
        _lastPlayer = player.Id;
        NumberOfTurns++;
        if (isNewTurn)
        {
            _used.RemoveWhere(static use => use.Powerup != PowerupRule.Perk);
            Clock.Restart(player.IsPlayerControlled);
            _autoPlayer.Leave();
            RateMoves(player);
        }
        else
        {
            Clock.Extend(_terms!.TimeExtension);
            _autoPlayer.GoOn(player);
        }
        _isTurn = true;
        Encouragements.BeginTurn(player.IsPlayerControlled, Players[0].Score);
        _show.BeginTurn(player.Side);
        (player.Controller as AIController)?.BeginTurn(
            this.CreateMindBoard(player, usePowerups: true), isNewTurn, _waits.Now, Clock.IsRunning ? Clock.Remaining : null);
        if (Clock.IsRunning) _module!.StartDisconnectTimeout(TimeSpan.FromSeconds(Math.Min(Clock.Remaining, Clock.TimePerTurn)));
        OnChanged?.Invoke();
    }

    private void RateMoves(Player player)
    {
        if (Players[0] is not { Ranker: MindRanker ranker, Controller: PlayerController controller } me) return;
        if (player == me) controller.ComputeMindBoards(this.CreateMindBoard(me, usePowerups: false));
        else controller.RateTurn(me.Score, ranker).LogFailure("[BoardFlow] A turn could not be rated");
    }

    private void OnMove(StateDiff<BoardState, BoardMove> diff)
    {
        _isTurn = false;
        if (_waits.IsShowing) _queue.Enqueue(diff);
        else Play(diff);
    }

    private void Play(StateDiff<BoardState, BoardMove> diff)
    {
        var move = diff.StateUpdateAction;
        var steps = _rules.Play(diff.RootState, move);
        var mover = Players.First(player => player.Id == move.PlayerId);
        State = diff.ResultingState;
        // The opponent may already have moved before this move is shown. The player's next turn must still count as a new one.
        if (State.ActivePlayedId != mover.Id) _lastPlayer = null;
        if (mover.IsPlayerControlled) Points.Count(steps);
        if (!move.IsSow)
        {
            mover.Stock?.Use(move.PowerupId!);
            _used.Add((mover.Side, move.PowerupId!));
            // The bot gets weaker with each powerup that the player uses: by one step for the perk, by two for a boost.
            if (mover.IsPlayerControlled)
                (Players[1].Controller as AIController)?.DecreaseDifficulty((move.PowerupId == PowerupRule.Perk ? 1 : 2) * _terms!.BoostUsageDifficultyReduce);
        }
        _isAsked = Standings.Verdict?.Winner == Players[1] && LastChance?.HasOffer(this) == true;
        OnPlayed?.Invoke(mover, move, steps);
        Show(_show.Play(steps, move));
        if (mover.IsPlayerControlled) Encouragements.Tell(steps);
        if (_isAsked) _waits.WhenShown(_show.Freeze(), AskToGoOn);
        OnChanged?.Invoke();
    }

    /// <summary>Shows a powerup before it's used. The move must still be valid after that.</summary>
    private void Announce(Player player, AIController ai, BoardMove move)
    {
        if (!move.IsSow && UsePowerupListeners.Sum(listener => listener(move.PowerupId!)) is > 0 and var seconds) _waits.Wait(seconds, Strike);
        else Strike();

        void Strike()
        {
            if (IsHalted) _waits.Wait(HaltedPause, Strike);
            else if (!SubmitMove(move) && IsTurn && ActivePlayer == player)
                ai.BeginTurn(this.CreateMindBoard(player, usePowerups: true), isNewTurn: true, _waits.Now, Clock.IsRunning ? Clock.Remaining : null);
        }
    }

    private void AskToGoOn()
    {
        if (LastChance?.Ask(this) != true) GoOn(null, Standings.Target);
    }

    private void Settle()
    {
        // The player may still be deciding when the last stone has come to rest.
        if (_isAsked || _waits.IsShowing) return;
        if (_queue.TryDequeue(out var next)) Play(next);
        else BeginTurn();
    }

    private void BreakTie()
    {
        var step = BoardRules.BreakTie(State, _terms!.StoneNames);
        State = step.State;
        _module!.OverrideLocalState(State);
        Show(_show.Play([step], null));
    }

    private void EndRound(Player winner, VictoryType type)
    {
        var isLast = Standings.CountRound(winner);
        OnRoundWon?.Invoke(winner);
        if (winner.IsPlayerControlled && Standings.GetRoundScore(winner) == 1)
            Points.CountVictory(winner.Score, Players[1].Score, Standings.Target);
        OnChanged?.Invoke();
        _waits.WhenShown(_show.EndRound(winner.Side, type, isLast), () =>
        {
            if (isLast) Win(winner);
            else
                _waits.Wait(RoundBreak, () =>
                {
                    Standings.BeginNextRound();
                    BeginRound();
                });
        });
    }

    private void TimeOut(Player player)
    {
        _show.TellTimeOut(player.Side);
        if (!player.IsPlayerControlled) return;
        if (Clock.IgnoreTurn())
        {
            OnGivenUp?.Invoke();
            return;
        }
        _autoPlayer.Move(player);
    }

    /// <summary>Delays the next turn until the animation has ended.</summary>
    private void Show(Callback shown) => _waits.Show(shown, Settle);
}
