using Varnolo.Core.Timing;
using Varnolo.Match.Older;
using Varnolo.Match.Older.Sync;
using Varnolo.Ui.Toolkit;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>
/// The main loop of the older board. A move is submitted, accepted, played and shown, and then the next turn begins unless something
/// halts it. The state is always ahead of the display. Callbacks from earlier games and rounds are ignored.
/// </summary>
internal sealed class BoardFlow
{
    private const float RoundBreak = .6f, HaltCheckInterval = .2f;

    private readonly IBoardAnimator _animator;
    private readonly AutoPlayer _autoPlayer;
    private readonly FlowScheduler _scheduler;
    private readonly Queue<StateDiff<BoardState, BoardMove>> _queuedMoves = new();
    private readonly HashSet<object> _haltSources = [];
    private readonly HashSet<(int Side, string Powerup)> _usedPowerups = [];
    private BoardRules _rules = new();
    private NetworkedGameModule<BoardState, BoardMove>? _module;
    private GameTerms? _terms;
    private string? _lastPlayerId;
    private bool _isTurn, _isOfferOpen;

    public BoardFlow(IBoardAnimator animator)
    {
        _animator = animator;
        Standings = new(this);
        _scheduler = new(() => IsPlaying);
        _autoPlayer = new(this, move => _module?.SubmitMove(move), _scheduler.Wait);
    }

    /// <summary>Called with a key and a value to add to crash reports: the last board and the last move.</summary>
    public Action<string, string>? Report { get; set; }

    /// <summary>The local player and the opponent, in this order.</summary>
    public Player[] Players { get; private set; } = [];

    public Standings Standings { get; }
    public PointRank Points { get; } = new();
    public TurnClock Clock { get; } = new();
    public Encouragements Encouragements { get; } = new();
    public BoardState State { get; private set; }
    public int NumberOfTurns { get; private set; }

    /// <summary>How many times the player has accepted an offer to continue this round.</summary>
    public int Continues { get; private set; }

    public ILastChance? LastChance { get; set; }

    /// <summary>
    /// Called with the powerup that the opponent is about to use. Each listener returns how many seconds it needs to show it.
    /// </summary>
    public List<Func<string, float>> UsePowerupListeners { get; } = [];

    public GameTerms? Terms => _terms;
    public bool IsPlaying => _terms != null;
    public bool IsHalted => _haltSources.Count > 0;

    /// <summary>Whether the active player can move now.</summary>
    public bool IsTurn => _isTurn && !IsHalted;

    /// <summary>Whether the local player can move now.</summary>
    public bool IsOwnTurn => IsTurn && ActivePlayer == Players[0];

    /// <summary>Whether the local player's turn begins as soon as the current animations have ended.</summary>
    public bool IsPlayerNext =>
        !_isTurn && !_isOfferOpen && _queuedMoves.Count == 0 && ActivePlayer == Players[0] && Standings.Verdict == null;

    public Player? ActivePlayer => _terms == null ? null : Players[0].Id == State.ActivePlayedId ? Players[0] : Players[1];

    /// <summary>Raised once, when the game has been won.</summary>
    public event Action<Player>? OnWon;

    /// <summary>Raised when the player has let too many turns time out.</summary>
    public event Action? OnGivenUp;

    /// <summary>Raised when the opponent on another machine has left an undecided game.</summary>
    public event Action? OnOpponentLeft;

    /// <summary>Raised when the opponent still hasn't moved some time after their turn ran out.</summary>
    public event Action? OnOpponentSilent;

    /// <summary>Raised when this machine has lost its connection.</summary>
    public event Action? OnDisconnected;

    /// <summary>Raised after each move, with all steps that result from it.</summary>
    public event Action<Player, BoardMove, IReadOnlyList<BoardStep>>? OnPlayed;

    public event Action<Player>? OnRoundWon;
    public event Action? OnAiTimedOut;

    /// <summary>Raised when something visible has changed: the turn, a score, the target or a player's powerups.</summary>
    public event Action? OnChanged;

    public void SetPlayers(Player localPlayer, Player opponent) => Players = [localPlayer, opponent];

    public int SideOf(Player player) => _rules.SideOf(player.Id);

    /// <summary>Returns the number of stones in a player's store, or 0 before the first game.</summary>
    public int CountStore(Player player) => State.Player1Slots.Slots == null ? 0 : State[BoardRing.StoreOf(player.Side)].GetBallCount();

    public void Begin(GameTerms terms)
    {
        End();
        _terms = terms;
        NumberOfTurns = 0;
        Standings.Begin();
        _rules = new() { HasCaptures = terms.HasCaptures, HasFreeTurns = terms.HasFreeTurns, FindTerms = terms.FindPowerup, HasPowerup = CanUse };
        _module = new(_rules, Players[0].Id, terms.Network, Report)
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
            Log.Error($"[BoardFlow] {move.PlayerId} sent an invalid move: {move.ToJson()}");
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

    /// <summary>Ends the game, and cancels its halts, searches, delays and animations.</summary>
    public void End()
    {
        _terms = null;
        _lastPlayerId = null;
        Standings.End();
        _isTurn = false;
        _isOfferOpen = false;
        _module?.GameEnded();
        _module = null;
        _queuedMoves.Clear();
        _haltSources.Clear();
        _scheduler.Clear();
        _usedPowerups.Clear();
        LastChance?.Withdraw();
        foreach (var player in Players) (player.Controller as AIController)?.Stop();
        _animator.Stop();
    }

    /// <summary>Ends the game early, because one of the players has left or lost the connection.</summary>
    public void CutShort(bool isWon)
    {
        // If the game is already decided, leaving doesn't change the result.
        if (Standings.Victor == null) (isWon ? OnOpponentLeft : OnDisconnected)?.Invoke();
    }

    /// <summary>Informs the opponent's machine that the local player is leaving.</summary>
    public void Abort() => _module?.AbortMatch();

    /// <summary>Submits a move and returns whether it was accepted.</summary>
    public bool SubmitMove(BoardMove move)
    {
        _autoPlayer.Stop();
        return IsTurn && _module?.SubmitMove(move) == true;
    }

    /// <summary>Returns the steps that a move would result in, or none if it's invalid.</summary>
    public IReadOnlyList<BoardStep> Preview(BoardMove move) => _terms != null && _rules.IsMoveValid(State, move) ? _rules.Play(State, move) : [];

    /// <summary>Prevents further turns until <see cref="Proceed"/> is called with the same object.</summary>
    public void Halt(object source) => _haltSources.Add(source);

    public void Proceed(object source)
    {
        if (_haltSources.Remove(source) && !IsHalted && IsPlaying && !_scheduler.IsAnimating && !_isTurn && !_isOfferOpen) BeginTurn();
    }

    /// <summary>Whether a player can use a powerup now. A boost can be used once per turn, the perk once per round.</summary>
    public bool CanUse(string playerId, string powerup)
    {
        var player = Players.First(player => player.Id == playerId);
        return player.Stock?.Count(powerup) > 0 && !_usedPowerups.Contains((player.Side, powerup));
    }

    /// <summary>Returns the slots where the powerup would have an effect now.</summary>
    public IEnumerable<int> FindTargets(Player player, string powerup)
    {
        if (PowerupRule.Find(powerup) is not { } rule || _terms?.FindPowerup(powerup) is not { } terms || !CanUse(player.Id, powerup)) return [];
        var stones = State.ToCounts();
        var side = player.Side;
        return Enumerable.Range(0, BoardState.SlotCount).Where(slot => BoardRules.CanUse(stones, rule, terms.Cost, side, slot));
    }

    /// <summary>Advances the game's time. All waiting happens here, so that tests can play a whole game instantly.</summary>
    public void Update(float seconds)
    {
        _scheduler.Update(seconds);
        if (!IsTurn || ActivePlayer is not { } player) return;
        if (Clock.Tick(seconds))
        {
            TimeOut(player);
            return;
        }
        if (player.Controller is AIController ai && ai.Update(_scheduler.Now, action => _rules.IsMoveValid(State, action.ToMove(player))) is { } next)
            MakeBotMove(player, ai, next.ToMove(player));
    }

    /// <summary>Applies the player's decision whether to continue after a loss.</summary>
    /// <param name="stones">The stones added to each slot, or null if the player accepts the loss.</param>
    public void ApplyOfferDecision(int[]? stones, int target)
    {
        if (!_isOfferOpen || _terms == null) return;
        _isOfferOpen = false;
        _animator.Unfreeze();
        if (stones != null)
        {
            Continues++;
            (Players[1].Controller as AIController)?.DecreaseDifficulty(_terms.KeepPlayingDifficultyReduce);
            SetVictoryBallAmount(target);
            Override(BoardRules.AddStones(State, stones, _terms.StoneNames));
        }
        else if (!_scheduler.IsAnimating) Advance();
        OnChanged?.Invoke();
    }

    /// <summary>Sets the number of stones that wins a round, or 0 for no target.</summary>
    public void SetVictoryBallAmount(int amount)
    {
        Standings.Target = amount;
        _animator.SetTarget(amount);
    }

    /// <summary>Changes the board without a move, for example to add the stones that a player has bought.</summary>
    public void Override(BoardStep step)
    {
        _isTurn = false;
        State = step.State;
        _module?.OverrideLocalState(State);
        WaitFor(_animator.Play([step], null));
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
        _usedPowerups.Clear();
        _lastPlayerId = null;
        Continues = 0;
        Standings.Target = _terms!.Match.BallCountGoal;
        State = _terms.CreateBoard(Standings.Round);
        Log.Info($"Starting game with board state:\n {State}");
        Encouragements.Begin();
        _module!.GameEnded();
        _module.StartGame(_terms.Match, State);
        if (Standings.Round == 0) Points.Begin(_terms.Stars, Standings.Target, CountStore(Players[0]));
        OnChanged?.Invoke();
        WaitFor(_animator.LayOut(State, Standings.Target, Standings.Round));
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
        var isNewTurn = _lastPlayerId != player.Id;
        _lastPlayerId = player.Id;
        NumberOfTurns++;
        if (isNewTurn)
        {
            _usedPowerups.RemoveWhere(static use => use.Powerup != PowerupRule.Perk);
            Clock.Restart(player.IsPlayerControlled);
            _autoPlayer.Stop();
            RateMoves(player);
        }
        else
        {
            Clock.Extend(_terms!.TimeExtension);
            _autoPlayer.OnExtraTurn(player);
        }
        _isTurn = true;
        Encouragements.BeginTurn(player.IsPlayerControlled, Players[0].Score);
        _animator.BeginTurn(player.Side);
        (player.Controller as AIController)?.BeginTurn(
            this.CreateMindBoard(player, usePowerups: true), isNewTurn, _scheduler.Now, Clock.IsRunning ? Clock.Remaining : null);
        if (Clock.IsRunning) _module!.StartDisconnectTimeout(TimeSpan.FromSeconds(Math.Min(Clock.Remaining, Clock.TimePerTurn)));
        OnChanged?.Invoke();
    }

    private void RateMoves(Player player)
    {
        if (Players[0] is not { Ranker: MindRanker ranker, Controller: PlayerController controller } localPlayer) return;
        if (player == localPlayer) controller.ComputeMindBoards(this.CreateMindBoard(localPlayer, usePowerups: false));
        else controller.RateTurn(localPlayer.Score, ranker).LogFailure("[BoardFlow] Could not rate a turn");
    }

    private void OnMove(StateDiff<BoardState, BoardMove> diff)
    {
        _isTurn = false;
        if (_scheduler.IsAnimating) _queuedMoves.Enqueue(diff);
        else Play(diff);
    }

    private void Play(StateDiff<BoardState, BoardMove> diff)
    {
        var move = diff.StateUpdateAction;
        var steps = _rules.Play(diff.RootState, move);
        var mover = Players.First(player => player.Id == move.PlayerId);
        State = diff.ResultingState;
        // If this move ends the player's turn, their next turn must count as a new one, even if the opponent's move is already queued.
        if (State.ActivePlayedId != mover.Id) _lastPlayerId = null;
        if (mover.IsPlayerControlled) Points.Count(steps);
        if (!move.IsSow)
        {
            mover.Stock?.Use(move.PowerupId!);
            _usedPowerups.Add((mover.Side, move.PowerupId!));
            // The bot gets weaker with each powerup that the player uses: by one step for the perk, by two for a boost.
            if (mover.IsPlayerControlled)
                (Players[1].Controller as AIController)?.DecreaseDifficulty((move.PowerupId == PowerupRule.Perk ? 1 : 2) * _terms!.BoostUsageDifficultyReduce);
        }
        _isOfferOpen = Standings.Verdict?.Winner == Players[1] && LastChance?.HasOffer(this) == true;
        OnPlayed?.Invoke(mover, move, steps);
        WaitFor(_animator.Play(steps, move));
        if (mover.IsPlayerControlled) Encouragements.OnMoved(steps);
        if (_isOfferOpen) _scheduler.WhenShown(_animator.Freeze(), OfferToContinue);
        OnChanged?.Invoke();
    }

    /// <summary>Makes the bot's move. A powerup is shown first. If it's no longer valid after that, the bot chooses another move.</summary>
    private void MakeBotMove(Player player, AIController ai, BoardMove move)
    {
        var seconds = move.IsSow ? 0 : UsePowerupListeners.Sum(listener => listener(move.PowerupId!));
        if (seconds > 0) _scheduler.Wait(seconds, Submit);
        else Submit();

        void Submit()
        {
            if (IsHalted) _scheduler.Wait(HaltCheckInterval, Submit);
            else if (!SubmitMove(move) && IsTurn && ActivePlayer == player)
                ai.BeginTurn(this.CreateMindBoard(player, usePowerups: true), isNewTurn: true, _scheduler.Now, Clock.IsRunning ? Clock.Remaining : null);
        }
    }

    private void OfferToContinue()
    {
        if (LastChance?.Ask(this) != true) ApplyOfferDecision(null, Standings.Target);
    }

    private void Advance()
    {
        // Don't continue while the player is deciding on an offer, even if all stones have come to rest.
        if (_isOfferOpen || _scheduler.IsAnimating) return;
        if (_queuedMoves.TryDequeue(out var next)) Play(next);
        else BeginTurn();
    }

    private void BreakTie()
    {
        var step = BoardRules.BreakTie(State, _terms!.StoneNames);
        State = step.State;
        _module!.OverrideLocalState(State);
        WaitFor(_animator.Play([step], null));
    }

    private void EndRound(Player winner, VictoryType type)
    {
        var isLastRound = Standings.CountRound(winner);
        OnRoundWon?.Invoke(winner);
        if (winner.IsPlayerControlled && Standings.GetRoundScore(winner) == 1)
            Points.CountVictory(winner.Score, Players[1].Score, Standings.Target);
        OnChanged?.Invoke();
        _scheduler.WhenShown(_animator.EndRound(winner.Side, type, isLastRound), () =>
        {
            if (isLastRound) Win(winner);
            else
                _scheduler.Wait(RoundBreak, () =>
                {
                    Standings.BeginNextRound();
                    BeginRound();
                });
        });
    }

    private void TimeOut(Player player)
    {
        _animator.ShowTimeOut(player.Side);
        if (!player.IsPlayerControlled) return;
        if (Clock.IgnoreTurn())
        {
            OnGivenUp?.Invoke();
            return;
        }
        _autoPlayer.Move(player);
    }

    /// <summary>Delays the next turn until the animation has ended.</summary>
    private void WaitFor(Callback animation) => _scheduler.Show(animation, Advance);
}
