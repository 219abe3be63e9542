using Stagix;

namespace Varnolo.Boards.Announcements;

/// <summary>Shows a marker for each round of a match with several rounds, side by side. Markers are reused in the next match.</summary>
/// <param name="mold">Builds a marker.</param>
public sealed class RoundMarkers(Stagemold mold, Stagenode panel)
{
    private readonly List<RoundStateView> _markers = [];

    /// <summary>The number of markers, or 0 if the match has only one round.</summary>
    public int Count { get; private set; }

    public void SetUp(int rounds)
    {
        Count = rounds > 1 ? rounds : 0;
        while (_markers.Count < Count) _markers.Add(mold.Instantiate(panel).Get<RoundStateView>()!);
        for (var i = 0; i < _markers.Count; i++)
        {
            _markers[i].Node.Active = i < Count;
            _markers[i].SetRoundText(i + 1);
        }
        Begin(0);
        panel.Active = Count > 0;
    }

    /// <param name="round">Zero-based.</param>
    public void Begin(int round)
    {
        for (var i = round; i < Count; i++) _markers[i].UpdateRoundState(i == round ? RoundState.Current : RoundState.UpComing);
    }

    public void End(int round, bool isWon)
    {
        if (round < Count) _markers[round].UpdateRoundState(isWon ? RoundState.Win : RoundState.Loss);
    }
}
