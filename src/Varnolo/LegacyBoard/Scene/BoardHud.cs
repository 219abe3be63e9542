using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Boards;
using Varnolo.Boards.Announcements;
using Varnolo.Core.Services;
using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Ai;
using Varnolo.Match.Older;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Stars;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using Varnolo.Sound;
using Varnolo.Ui.Match.Boosts;
using Varnolo.Ui.Match.Stars;
using Varnolo.Ui.Widgets;

namespace Varnolo.LegacyBoard.Scene;

/// <summary>
/// What lies around the older board, and the way from a tap to a move: who plays, whose turn it is, the boosts of both, the
/// stars and the rounds.
/// </summary>
internal sealed class BoardHud : Stagelet
{
    private const float BoostWidth = 204, BoostHeight = 160, SmallBoost = 92, Gap = 24;

    private static readonly BoostKind[] Kinds = [.. BoostKind.All, .. BoostKind.OlderOnly];

    private const float HintSeconds = 8;
    private const int HintLevel = 3;

    private readonly Board _board;
    private readonly Reactions _reactions = new();
    private readonly MatchHeader _header = new();
    private readonly StarProgressionController _stars = new() { IsShown = static () => true };
    private readonly Stagenode _ownTurn = BoardScene.BuildTurnPanel(Phrases.BoardYourTurn, -372, Coat.Player), _theirTurn = BoardScene.BuildTurnPanel(Phrases.BoardTheirTurn, 372, Coat.Opponent);
    private readonly BoostTouchable[] _own = [.. Kinds.Select(static kind => new BoostTouchable(kind))];
    private readonly BoostTouchable[] _theirs = [.. Kinds.Select(static kind => new BoostTouchable(kind, isOpponentBoost: true))];
    private readonly Stagenode _rounds = new("Rounds", Rect.Around(0, 676, 320, 48)) { new HorizontalGroup { Spacing = 12 } };
    private readonly Stagenode _ownBoosts, _theirBoosts, _starBar;
    private readonly List<RoundStateView> _marks = [];
    private readonly Noise _refusal = new(BoardSounds.Refusal, .06f);
    private string? _selected;
    private int _round, _lastSide;
    private float _idleSeconds;

    public BoardHud(Board board, BoardNoises sounds)
    {
        _board = board;
        _starBar = _stars.Build();
        _ownBoosts = new("Boosts", Grid.Box(0, 1690, 1080, BoostHeight)) { new HorizontalGroup { Spacing = 41 }, _own.Select(static boost => new Stagenode(boost.Kind.Id, Rect.Around(0, 0, BoostWidth, BoostHeight)) { boost }) };
        _theirBoosts = new("Their boosts", Grid.Box(Grid.Margin, 344, SmallBoost, 4 * SmallBoost + 3 * Gap))
        {
            new VerticalGroup { Spacing = Gap, Align = new(.5f, 0) }, _theirs.Select(static boost => new Stagenode(boost.Kind.Id, Rect.Around(0, 0, SmallBoost, SmallBoost)) { boost }),
        };
        foreach (var boost in _own) boost.ButtonAction += _ => Select(boost);
        board.OnGameStarted += Begin;
        board.Flow.OnChanged += Refresh;
        board.OnHandChanged += Refresh;
        board.Show.OnSlotTapped += Tap;
        board.Show.OnTurn += BeginTurn;
        board.Show.OnRound += MarkRound;
        board.Show.OnStep += sounds.Tell;
    }

    /// <summary>The target stands on it, so it lies behind the board.</summary>
    public Stagenode Header => field ??= _header.Build();

    public IEnumerable<Stagenode> Build() => [new("Hud") { this }, _ownTurn, _theirTurn, _rounds, _starBar, _theirBoosts, _ownBoosts];

    /// <summary>Puts the boost in the hand down.</summary>
    public bool TryPutDown()
    {
        if (_selected == null) return false;
        Take(null);
        return true;
    }

    protected override void Update()
    {
        _stars.UpdateController();
        if (_selected != null && !_board.Flow.IsTurn) Take(null);
        if (_selected != null || !_board.Flow.IsTurn || _board.Flow.ActivePlayer != _board.Flow.Players[0]) return;
        var before = _idleSeconds;
        _idleSeconds += Stage.Clock.Delta;
        if (before < HintSeconds && _idleSeconds >= HintSeconds) Hint();
    }

    private void Begin(GameParameters parameters)
    {
        (_selected, _lastSide) = (null, -1);
        var opponent = _board.Flow.Players[1].Controller.Profile;
        _header.Scene = opponent is CharacterProfile { Level: > 0 and var level } ? AvatarScene.OfLevel(level) : null;
        _header.Introduce((opponent as CharacterProfile)?.ChallengerName ?? opponent.Username, isPerson: parameters.Type != GameType.Saga);
        (_ownTurn.Active, _theirTurn.Active) = (false, false);
        while (_marks.Count < parameters.RoundBased.Rounds) _marks.Add(RoundMarkerMold.Mold.Instantiate(_rounds).Get<RoundStateView>()!);
        for (var i = 0; i < _marks.Count; i++)
        {
            _marks[i].Node.Active = i < parameters.RoundBased.Rounds;
            _marks[i].SetRoundText(i + 1);
            _marks[i].UpdateRoundState(RoundState.UpComing);
        }
        _rounds.Active = parameters.RoundBased.Rounds > 1;
    }

    private void MarkRound(int round, int? winner)
    {
        if (winner == null) _round = round;
        if (_round < _marks.Count) _marks[_round].UpdateRoundState(winner is not { } side ? RoundState.Current : side == _board.Flow.Players[0].Side ? RoundState.Win : RoundState.Loss);
    }

    private void BeginTurn(int side)
    {
        var isOwn = side == _board.Flow.Players[0].Side;
        var panel = isOwn ? _ownTurn : _theirTurn;
        if (panel.Active) panel.Get<ClipPlayer>()?.Play(Motions.Bump);
        (_ownTurn.Active, _theirTurn.Active) = (isOwn, !isOwn);
        var players = _board.Flow.Players;
        if (_lastSide < 0) _reactions.Begin(players[1].Score - players[0].Score);
        if (_lastSide != side) _header.React(_reactions.ChangeTurn(players[1].Score - players[0].Score, !isOwn));
        _lastSide = side;
        _idleSeconds = 0;
        if (isOwn) ShowMoves();
    }

    /// <summary>Whoever hesitates gets a pit suggested.</summary>
    private void Hint()
    {
        var (flow, show) = (_board.Flow, _board.Show);
        var stones = flow.State.ToCounts();
        var pit = HintScore.GetBestMoveIndex([.. Enumerable.Range(0, stones.Length).Select(slot => stones[show.Turn(slot)])], HintLevel);
        if (pit < 0) return;
        show.Skin.GetSlotAgent(pit).ShowYNWAHint();
        show.Skin.GetSlotAgent(pit).ShowYNWAStoneHop();
    }

    /// <summary>Marks the pits that win another turn or capture.</summary>
    private void ShowMoves()
    {
        var (flow, show) = (_board.Flow, _board.Show);
        if (flow.Terms is not { } terms) return;
        var side = flow.Players[0].Side;
        for (var pit = side * BoardState.Side; pit < side * BoardState.Side + BoardState.Pits; pit++)
        {
            var (stones, end) = (flow.State.ToCounts(), pit);
            var count = stones[pit];
            if (count == 0) continue;
            stones[pit] = 0;
            for (; count > 0; count--) stones[end = BoardRing.Next(end, side)]++;
            var slot = show.Skin.GetSlotAgent(show.Turn(pit));
            if (terms.HasFreeTurns && !BoardRing.IsPit(end)) slot.ShowExtraMoveHint();
            else if (terms.HasCaptures && BoardRing.Captures(stones, side, end)) slot.ShowCaptureHint();
        }
    }

    private void Refresh()
    {
        var flow = _board.Flow;
        if (flow.Terms is not { } terms) return;
        _starBar.Active = terms.HasStarBar;
        if (_stars.Points == 0 && flow.Points.Total == 0) _stars.BeginLevel(terms.Stars == null ? null : terms.Stars with { StarThresholds = flow.Points.Thresholds });
        _stars.StartSequentialAnimation(flow.Points.Total);
        Show(_own, flow.Players[0], _ownBoosts);
        Show(_theirs, flow.Players[1], _theirBoosts);

        void Show(BoostTouchable[] boosts, Player player, Stagenode bar)
        {
            bar.Active = player.Hand?.Powerups.Any(id => player.Hand.Count(id) > 0) == true;
            if (!bar.Active) return;
            foreach (var boost in boosts)
            {
                var id = boost.Kind.PowerupId;
                boost.Node.Active = player.Hand!.Powerups.Contains(id) && (player.IsPlayerControlled || player.Hand.Count(id) > 0);
                boost.SetBoostCost(terms.FindPowerup(id)?.Cost ?? 0);
                boost.SetState(new(boost.Kind.Id)
                {
                    InventoryCount = player.Hand!.Count(id),
                    IsPlayable = flow.FindTargets(player, id).Any(),
                    IsPlayerTurn = flow.IsTurn && flow.ActivePlayer == player,
                    IsSelected = _selected == id,
                    IsOtherBoostSelected = _selected != null && _selected != id && player.IsPlayerControlled,
                });
            }
        }
    }

    private void Select(BoostTouchable boost)
    {
        if (boost.StateData.IsSelected) Take(null);
        else if (boost.StateData.IsAvailable) Take(boost.Kind.PowerupId);
        else if (boost.StateData.IsOutOfStock) _board.OfferBoost(boost.Kind.Id);
        else boost.PlayRefusal();
    }

    private void Take(string? powerup)
    {
        _selected = powerup;
        var (flow, show) = (_board.Flow, _board.Show);
        show.ClearMarks();
        if (powerup != null)
        {
            var targets = flow.FindTargets(flow.Players[0], powerup).Select(show.Turn).ToHashSet();
            foreach (var slot in show.Skin.Slots)
                if (targets.Contains(slot.SlotIndex)) slot.ShowBoostEligibleHint();
                else slot.ShowOutOfReach();
        }
        else if (flow.IsTurn && flow.ActivePlayer == flow.Players[0]) ShowMoves();
        Refresh();
    }

    private void Tap(int slot)
    {
        var flow = _board.Flow;
        var powerup = _selected;
        if (powerup != null) _selected = null;
        // Whatever sits where, the own pits lie below.
        if (flow.ActivePlayer == flow.Players[0] && flow.SubmitMove(new(flow.Players[0].Id, slot, powerup))) return;
        if (powerup != null) Take(powerup);
        _board.Show.Skin.GetSlotAgent(slot).PlayRefusal();
        _refusal.Play();
    }
}
