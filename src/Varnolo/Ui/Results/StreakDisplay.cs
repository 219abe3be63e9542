using System.Numerics;
using Stagix;
using Varnolo.LiveOps.Streaks;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results;

/// <summary>Shows how the match has changed the player's streak. The bar below the panel fills or empties with an animation.</summary>
internal sealed class StreakDisplay : Widget
{
    public static readonly Rect Place = Rect.Around(0, -796, 620, 88);

    private readonly Stagenode _bar = new("Bar");
    private readonly ClipPlayer _arrival = new(Motions.Pop);
    private (int Goal, int Before, int After) _streak;

    public override Vector2 PreferredSize => new(Place.Width, Place.Height);

    /// <summary>Whether there is a change to show.</summary>
    public bool IsPrepared => _streak.Goal > 0;

    /// <summary>Prepares the change that the match has made. Uses the streak from before the match, because the event may have ended since.</summary>
    public void Prepare(IStreakFusionService streaks, bool isVictory)
    {
        var canShow = isVictory ? streaks.CanShowOnVictoryScreen() : streaks.CanShowOnDefeatScreen();
        var previous = canShow ? streaks.StreakStateBeforeResult : null;
        // Show each change only once.
        streaks.StreakStateBeforeResult = null;
        if (previous == null) Hide();
        else Prepare(previous.StreakGoal, previous.CurrentStreak, isVictory ? previous.StreakAfterWin : previous.StreakAfterLoss);
    }

    public void Prepare(int goal, int before, int after)
    {
        _bar.Active = false;
        _streak = (goal, before, after);
    }

    public void Play()
    {
        if (_streak.Goal == 0) return;
        foreach (var child in _bar.Children.ToArray()) child.DestroyNow();
        var bar = StreakFusionInfoPanel.BuildBar(_streak.Goal, _streak.Before);
        _bar.Add(bar.In(Rect.Around(0, 0, Place.Width, Place.Height)));
        _bar.Active = true;
        _arrival.Play();
        bar.FillTo(_streak.After);
    }

    private void Hide()
    {
        _bar.Active = false;
        _streak = default;
    }

    protected override void Build()
    {
        _bar.Add(_arrival);
        _bar.Active = false;
        Node.Add(_bar.Fill());
    }
}
