/*
 * Follows the match and keeps one marker per round up to date. RoundScoreView translates moves
 * into calls to RoundMarkers, which in turn sets the number and state of each RoundStateView. The
 * markers are created in Awake, so moves can be handled only after that. ViewPanel is switched by
 * Show and Hide, but also by RoundMarkers.SetUp.
 */
using Stagix;
using Varnolo.Match.Engine;

namespace Varnolo.Boards.Announcements;

internal enum RoundState { UpComing, Current, Win, Loss }

/// <summary>The marker of one round.</summary>
internal sealed class RoundStateView : Stagelet
{
    public required IReadOnlyList<Label> RoundText { get; init; }

    /// <summary>The node that is shown in each state.</summary>
    public required IReadOnlyDictionary<RoundState, Stagenode> States { get; init; }

    public void SetRoundText(int round)
    {
        foreach (var label in RoundText) label.SetNumber(round);
    }

    public void UpdateRoundState(RoundState state)
    {
        // Checked before the loop, which would otherwise hide every node for an unknown state.
        if (!States.ContainsKey(state)) throw new ArgumentOutOfRangeException(nameof(state));
        foreach (var (candidate, node) in States) node.Active = candidate == state;
    }

    public void ResetRoundStates()
    {
        foreach (var node in States.Values) node.Active = false;
    }
}

/// <summary>Shows the markers for the rounds of the running match.</summary>
/// <param name="roundStateMold">Builds a marker.</param>
internal sealed class RoundScoreView(Stagemold roundStateMold) : MatchFollower
{
    private RoundMarkers _markers = null!;
    private int _currentRoundIndex;

    /// <summary>Holds the markers side by side.</summary>
    public required Stagenode ViewPanel { get; init; }

    public override void OnMove(ProcessedMove processedMove)
    {
        switch (processedMove.MovePlayed.MoveData)
        {
            case StartMatchMoveData start:
                // Also activates ViewPanel if there are at least two rounds, and hides it
                // otherwise.
                _markers.SetUp(start.MatchParameters.RoundParameters.Length);
                break;
            case StartRoundMoveData start:
                // Remembered because the end of the round is marked by this index.
                _currentRoundIndex = start.RoundIndex;
                _markers.Begin(_currentRoundIndex);
                break;
            case EndRoundMoveData end:
                // Only a higher score counts as a win: 25 to 24 gives Win, 24 to 24 gives Loss.
                _markers.End(_currentRoundIndex, end.PlayerScore > end.OpponentScore);
                break;
        }
    }

    public void Show() => ViewPanel.Active = true;

    public void Hide() => ViewPanel.Active = false;

    protected override void Awake()
    {
        base.Awake();
        _markers = new(roundStateMold, ViewPanel);
        Hide();
    }
}
