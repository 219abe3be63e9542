using Varnolo.Match.Older;
using Varnolo.Match.Older.Sync;
using Varnolo.Ui.Toolkit;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>
/// The course of a game on the older board. <see cref="BeginRound"/> lays out the stones, and <see cref="BeginTurn"/> lets a player
/// move. <see cref="Play"/> applies and shows the move, and <see cref="Advance"/> begins the next turn when it has been shown. Once
/// the stones decide the round, <see cref="EndRound"/> begins the next one or ends the game. The state is always ahead of the
/// display. Callbacks from earlier games and rounds are ignored.
/// </summary>
internal sealed class BoardFlow
{
    private const float RoundBreak = .6f;

    private readonly IBoardAnimator _animator;
    private readonly AutoPlayer _autoPlayer;
    private readonly FlowScheduler _scheduler;
    private readonly Queue<StateDiff<BoardState, BoardMove>> _queuedMoves = new();
    private readonly HashSet<object> _haltSources = [];
    private BoardRules _rules = new();
    private Phase _phase;

    /// <summary>Whether <see cref="BeginTurn"/> will begin a new turn. Otherwise, the same player gets an extra move.</summary>
    private bool _startsNewTurn = true;

    public BoardFlow(IBoardAnimator animator)
    {
        _animator = animator;
        Standings = new(this);
        Powerups = new(this);
        _scheduler = new(() => IsPlaying);
        _autoPlayer = new(this, _scheduler);
        Bot = new(this, _scheduler);
        Exchange = new(this);
        Exchange.OnMove += OnMove;
        // A player who sends an invalid move loses.
        Exchange.OnInvalidMove += () => Win(LocalPlayer);
    }

    /// <summary>What a running game is waiting for.</summary>
    private enum Phase
    {
        /// <summary>The next turn, which begins when all animations have ended and nothing halts the game.</summary>
        BetweenTurns,

        /// <summary>The active player's move.</summary>
        Turn,

        /// <summary>The local player's decision whether to continue the round that they have just lost.</summary>
        Offer,
    }

    /// <summary>The local player and the opponent, in this order.</summary>
    public Player[] Players { get; private set; } = [];
    public Player LocalPlayer => Players[0];
    public Player Opponent => Players[1];

    public Standings Standings { get; }
    public PointRank Points { get; } = new();
    public PowerupUse Powerups { get; }
    public BotPlayer Bot { get; }
    public MoveExchange Exchange { get; }
    public TurnClock Clock { get; } = new();
    public Encouragements Encouragements { get; } = new();
    public BoardState State { get; private set; }

    /// <summary>How many times a player could move in this game. Here, each extra move counts as a turn.</summary>
    public int NumberOfTurns { get; private set; }

    /// <summary>How many times the player has accepted an offer to continue this round.</summary>
    public int Continues { get; private set; }

    public ILastChance? LastChance { get; set; }

    /// <summary>The terms of the running game, or null if there is none.</summary>
    public GameTerms? Terms { get; private set; }

    public bool IsPlaying => Terms != null;
    public bool IsHalted => _haltSources.Count > 0;

    /// <summary>Whether the active player can move now.</summary>
    public bool IsTurn => _phase == Phase.Turn && !IsHalted;

    /// <summary>Whether the local player can move now.</summary>
    public bool IsOwnTurn => IsTurn && ActivePlayer == LocalPlayer;

    /// <summary>Whether the local player's turn begins as soon as the current animations have ended.</summary>
    public bool IsPlayerNext =>
        _phase == Phase.BetweenTurns && _queuedMoves.Count == 0 && ActivePlayer == LocalPlayer && Standings.Verdict == null;

    public Player? ActivePlayer
    {
        get
        {
            if (!IsPlaying) return null;
            return LocalPlayer.Id == State.ActivePlayerId ? LocalPlayer : Opponent;
        }
    }

    /// <summary>Raised once, when the game has been won.</summary>
    public event Action<Player>? OnWon;

    /// <summary>Raised when the player has let too many turns time out.</summary>
    public event Action? OnGivenUp;

    /// <summary>Raised after each move, with all steps that result from it.</summary>
    public event Action<Player, BoardMove, IReadOnlyList<BoardStep>>? OnPlayed;

    public event Action<Player>? OnRoundWon;

    /// <summary>Raised when something visible has changed: the turn, a score, the target or a player's powerups.</summary>
    public event Action? OnChanged;

    public void SetPlayers(Player localPlayer, Player opponent) => Players = [localPlayer, opponent];

    public int SideOf(Player player) => _rules.SideOf(player.Id);

    /// <summary>Returns the number of stones in a player's store, or 0 before the first game.</summary>
    public int CountStore(Player player) => State.Player1Slots.Slots == null ? 0 : State[BoardRing.StoreOf(player.Side)].CountStones();

    public void Begin(GameTerms terms)
    {
        End();
        Terms = terms;
        NumberOfTurns = 0;
        Standings.Begin();
        _rules = new()
        {
            HasCaptures = terms.HasCaptures,
            HasFreeTurns = terms.HasFreeTurns,
            FindTerms = terms.FindPowerup,
            HasPowerup = (playerId, powerup) => Powerups.IsAvailable(FindPlayer(playerId), powerup),
        };
        Exchange.Begin(_rules, terms);
        Clock.Begin(terms.TimePerTurn, terms.OpponentTimeBuffer);
        Bot.Begin(terms.Ai);
        BeginRound();
    }

    /// <summary>Ends the game, and cancels its halts, searches, delays and animations.</summary>
    public void End()
    {
        Terms = null;
        _startsNewTurn = true;
        Standings.End();
        _phase = Phase.BetweenTurns;
        Exchange.End();
        _queuedMoves.Clear();
        _haltSources.Clear();
        _scheduler.Clear();
        LastChance?.Withdraw();
        Bot.Stop();
        _animator.Stop();
    }

    /// <summary>Submits a move and returns whether it was accepted.</summary>
    public bool SubmitMove(BoardMove move)
    {
        _autoPlayer.Stop();
        return IsTurn && Exchange.Submit(move);
    }

    /// <summary>Whether the rules allow a move on the current board.</summary>
    public bool IsValid(BoardMove move) => IsPlaying && _rules.IsMoveValid(State, move);

    /// <summary>Returns the steps that a move would result in, or none if it's invalid.</summary>
    public IReadOnlyList<BoardStep> Preview(BoardMove move) => IsValid(move) ? _rules.Play(State, move) : [];

    /// <summary>Prevents further turns until <see cref="Proceed"/> is called with the same object.</summary>
    public void Halt(object source) => _haltSources.Add(source);

    public void Proceed(object source)
    {
        var wasLastHalt = _haltSources.Remove(source) && !IsHalted;
        if (wasLastHalt && IsPlaying && _phase == Phase.BetweenTurns && !_scheduler.IsAnimating) BeginTurn();
    }

    /// <summary>Advances the game's time. All waiting happens here, so that tests can play a whole game instantly.</summary>
    public void Update(float seconds)
    {
        _scheduler.Update(seconds);
        if (!IsTurn || ActivePlayer is not { } player) return;
        if (Clock.Tick(seconds)) TimeOut(player);
        else if (player == Opponent) Bot.Update();
    }

    /// <summary>Continues the round that the player has just lost, with more stones and another target.</summary>
    /// <param name="stones">The stones added to each slot.</param>
    public void ContinueRound(int[] stones, int target)
    {
        if (!TryCloseOffer()) return;
        Continues++;
        Bot.WeakenAfterLoss();
        SetVictoryBallAmount(target);
        ChangeBoard(BoardRules.AddStones(State, stones, Terms!.StoneNames));
        OnChanged?.Invoke();
    }

    /// <summary>Lets the round end, because the player doesn't continue it.</summary>
    public void AcceptLoss()
    {
        if (!TryCloseOffer()) return;
        Advance();
        OnChanged?.Invoke();
    }

    /// <summary>Sets the number of stones that wins a round, or 0 for no target.</summary>
    public void SetVictoryBallAmount(int amount)
    {
        Standings.Target = amount;
        _animator.SetTarget(amount);
    }

    /// <summary>
    /// Changes the board without a move, for example to add the stones that a player has bought. Once the change has been shown, the game continues.
    /// </summary>
    public void ChangeBoard(BoardStep step)
    {
        _phase = Phase.BetweenTurns;
        State = step.State;
        Exchange.ReplaceBoard(State);
        AdvanceAfter(_animator.Play([step], null));
    }

    /// <summary>Ends the round, or adds stones if it's a tie.</summary>
    public void Decide(Player? winner, VictoryType type)
    {
        _phase = Phase.BetweenTurns;
        if (winner == null) ChangeBoard(BoardRules.BreakTie(State, Terms!.StoneNames));
        else EndRound(winner, type);
    }

    private void BeginRound()
    {
        Powerups.BeginRound();
        _startsNewTurn = true;
        Continues = 0;
        Standings.Target = Terms!.Match.BallCountGoal;
        State = Terms.CreateBoard(Standings.Round);
        Log.Info($"Starting game with board state:\n {State}");
        Encouragements.Begin();
        Exchange.BeginRound(Terms.Match, State);
        if (Standings.Round == 0) Points.Begin(Terms.Stars, Standings.Target, CountStore(LocalPlayer));
        OnChanged?.Invoke();
        AdvanceAfter(_animator.LayOut(State, Standings.Target, Standings.Round));
    }

    /// <summary>Lets the active player move, or ends the round if the last move has decided it.</summary>
    private void BeginTurn()
    {
        _phase = Phase.BetweenTurns;
        if (IsHalted) return;
        if (Standings.Verdict is { } verdict)
        {
            Decide(verdict.Winner, verdict.Type);
            return;
        }
        var player = ActivePlayer!;
        var isNewTurn = _startsNewTurn;
        _startsNewTurn = false;
        NumberOfTurns++;
        if (isNewTurn)
        {
            Powerups.BeginTurn();
            Clock.Restart(player.IsPlayerControlled);
            _autoPlayer.Stop();
        }
        else
        {
            Clock.Extend(Terms!.TimeExtension);
            _autoPlayer.OnExtraTurn(player);
        }
        _phase = Phase.Turn;
        Encouragements.BeginTurn(player.IsPlayerControlled, LocalPlayer.Score);
        _animator.BeginTurn(player.Side);
        if (player == Opponent) Bot.BeginMove(isNewTurn);
        Exchange.BeginTurn(Clock);
        OnChanged?.Invoke();
    }

    /// <summary>Called when a player's time has run out. The local player's move is then made for them, but not too often.</summary>
    private void TimeOut(Player player)
    {
        _animator.ShowTimeOut();
        if (!player.IsPlayerControlled) return;
        Clock.CountIgnoredTurn();
        if (Clock.HasForfeited) OnGivenUp?.Invoke();
        else _autoPlayer.Move(player);
    }

    /// <summary>Called when a move has been applied to the state, whoever made it.</summary>
    private void OnMove(StateDiff<BoardState, BoardMove> diff)
    {
        _phase = Phase.BetweenTurns;
        if (_scheduler.IsAnimating) _queuedMoves.Enqueue(diff);
        else Play(diff);
    }

    private void Play(StateDiff<BoardState, BoardMove> diff)
    {
        var move = diff.StateUpdateAction;
        var mover = FindPlayer(move.PlayerId);
        var steps = _rules.Play(diff.RootState, move);
        UpdateGame(mover, move, steps, diff.ResultingState);
        _phase = CanContinueRound() ? Phase.Offer : Phase.BetweenTurns;
        OnPlayed?.Invoke(mover, move, steps);
        AdvanceAfter(_animator.Play(steps, move));
        if (mover.IsPlayerControlled) Encouragements.OnMoved(steps);
        // The offer doesn't wait for the stones. They stop in the air, and go on when the player has decided.
        if (_phase == Phase.Offer) _scheduler.WhenShown(_animator.Freeze(), OfferToContinue);
        OnChanged?.Invoke();
    }

    /// <summary>Updates everything that follows from a move, before the move is shown.</summary>
    private void UpdateGame(Player mover, BoardMove move, List<BoardStep> steps, BoardState newState)
    {
        State = newState;
        if (State.ActivePlayerId != mover.Id) _startsNewTurn = true;
        if (mover.IsPlayerControlled) Points.Count(steps);
        if (!move.IsSow) UsePowerup(mover, move.PowerupId!);
    }

    private void UsePowerup(Player player, string powerup)
    {
        Powerups.Use(player, powerup);
        if (player.IsPlayerControlled) Bot.WeakenAfterPowerup(powerup);
    }

    /// <summary>Called when an animation has ended. Plays the next move or begins the next turn, unless stones are still moving.</summary>
    private void Advance()
    {
        // Don't continue while the player is deciding on an offer, even if all stones have come to rest.
        if (_phase == Phase.Offer || _scheduler.IsAnimating) return;
        if (_queuedMoves.TryDequeue(out var next)) Play(next);
        else BeginTurn();
    }

    /// <summary>Whether the opponent has just won the round and the player can still continue it.</summary>
    private bool CanContinueRound() => Standings.Verdict?.Winner == Opponent && LastChance?.HasOffer(this) == true;

    private void OfferToContinue()
    {
        if (LastChance?.Ask(this) != true) AcceptLoss();
    }

    private bool TryCloseOffer()
    {
        if (_phase != Phase.Offer || !IsPlaying) return false;
        _phase = Phase.BetweenTurns;
        _animator.Unfreeze();
        return true;
    }

    private void EndRound(Player winner, VictoryType type)
    {
        var isLastRound = Standings.CountRound(winner);
        OnRoundWon?.Invoke(winner);
        // Winning earns points only once, however many rounds the game has.
        var isFirstWin = Standings.GetRoundsWon(winner) == 1;
        if (winner.IsPlayerControlled && isFirstWin) Points.CountVictory(winner.Score, Opponent.Score, Standings.Target);
        OnChanged?.Invoke();
        _scheduler.WhenShown(_animator.EndRound(winner.Side, type, isLastRound), () =>
        {
            if (isLastRound) Win(winner);
            else _scheduler.Wait(RoundBreak, BeginNextRound);
        });
    }

    private void BeginNextRound()
    {
        Standings.BeginNextRound();
        BeginRound();
    }

    private void Win(Player winner)
    {
        if (!IsPlaying) return;
        // Reset the state first, because the event's handlers end the game and may start another one.
        _phase = Phase.BetweenTurns;
        Terms = null;
        OnWon?.Invoke(winner);
    }

    private Player FindPlayer(string? id) => Players.First(player => player.Id == id);

    /// <summary>Continues the game when the animation has ended.</summary>
    private void AdvanceAfter(Callback animation) => _scheduler.Show(animation, Advance);
}
