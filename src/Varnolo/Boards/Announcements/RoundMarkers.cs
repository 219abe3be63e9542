using Stagix;

namespace Varnolo.Boards.Announcements;

/// <summary>A marker for each round of a match that has several, side by side. Used ones are kept for the next match.</summary>
/// <param name="mold">Builds a marker.</param>
public sealed class RoundMarkers(Stagemold mold, Stagenode panel)
{
    private readonly List<RoundStateView> _markers = [];

    /// <summary>0 where nobody speaks of rounds.</summary>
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

    /// <param name="round">From 0.</param>
    public void Begin(int round)
    {
        for (var i = round; i < Count; i++) _markers[i].UpdateRoundState(i == round ? RoundState.Current : RoundState.UpComing);
    }

    public void End(int round, bool isWon)
    {
        if (round < Count) _markers[round].UpdateRoundState(isWon ? RoundState.Win : RoundState.Loss);
    }
}
