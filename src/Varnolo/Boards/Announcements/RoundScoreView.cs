using Stagix;
using Varnolo.Match.Engine;

namespace Varnolo.Boards.Announcements;

public enum RoundState { UpComing, Current, Win, Loss }

/// <summary>The marker of one round.</summary>
public sealed class RoundStateView : Stagelet
{
    public required IReadOnlyList<Label> RoundText { get; init; }

    /// <summary>What is shown in each state.</summary>
    public required IReadOnlyDictionary<RoundState, Stagenode> States { get; init; }

    public void SetRoundText(int round)
    {
        foreach (var label in RoundText) label.SetNumber(round);
    }

    public void UpdateRoundState(RoundState state)
    {
        if (!States.ContainsKey(state)) throw new ArgumentOutOfRangeException(nameof(state));
        foreach (var (candidate, node) in States) node.Active = candidate == state;
    }

    public void ResetRoundStates()
    {
        foreach (var node in States.Values) node.Active = false;
    }
}

/// <summary>A marker for each round of a match that has several.</summary>
/// <param name="roundStateMold">Builds a marker; used ones are kept for the next match.</param>
public sealed class RoundScoreView(Stagemold roundStateMold) : MatchFollower
{
    private readonly List<RoundStateView> _roundStates = [];
    private int _totalRounds;
    private int _currentRoundIndex;

    /// <summary>Holds the markers side by side.</summary>
    public required Stagenode ViewPanel { get; init; }

    public override void OnMove(ProcessedMove processedMove)
    {
        switch (processedMove.MovePlayed.MoveData)
        {
            case StartMatchMoveData start:
                SetUp(start.MatchParameters.RoundParameters.Length);
                break;
            case StartRoundMoveData start:
                _currentRoundIndex = start.RoundIndex;
                for (var i = _currentRoundIndex; i < _totalRounds; i++)
                    _roundStates[i].UpdateRoundState(i == _currentRoundIndex ? RoundState.Current : RoundState.UpComing);
                break;
            case EndRoundMoveData end when _currentRoundIndex < _totalRounds:
                _roundStates[_currentRoundIndex].UpdateRoundState(end.PlayerScore > end.OpponentScore ? RoundState.Win : RoundState.Loss);
                break;
        }
    }

    public void Show() => ViewPanel.Active = true;

    public void Hide() => ViewPanel.Active = false;

    protected override void Awake()
    {
        base.Awake();
        Hide();
    }

    private void SetUp(int rounds)
    {
        _totalRounds = rounds > 1 ? rounds : 0;
        while (_roundStates.Count < _totalRounds) _roundStates.Add(roundStateMold.Instantiate(ViewPanel).Get<RoundStateView>()!);
        for (var i = 0; i < _roundStates.Count; i++)
        {
            _roundStates[i].Node.Active = i < _totalRounds;
            _roundStates[i].SetRoundText(i + 1);
            _roundStates[i].UpdateRoundState(i == 0 ? RoundState.Current : RoundState.UpComing);
        }
        if (_totalRounds > 0) Show();
        else Hide();
    }
}
