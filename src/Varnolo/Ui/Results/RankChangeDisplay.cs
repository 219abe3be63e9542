using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Match.Online;
using Varnolo.Sound;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results;

/// <summary>What a duel has done to the player's standing: trophies and coins count to what they are now, and the way to the next step fills.</summary>
public sealed class RankChangeDisplay : Widget
{
    private readonly Counter _trophies = new(LeagueArt.Trophy), _coins = new(TreasureArt.Coin);
    private readonly Label _change = new(Words.Bold(Words.Title)), _next = new(Words.Caption) { Fit = TextFit.Shrink };
    private readonly Picture _badge = new();
    private readonly ClipPlayer _bump = new(Motions.Bump);
    private readonly Noise _steppedUp = new(ResultSounds.LeagueUp);
    private readonly ProgressBar _way = new(1);
    private Stagenode _coinPlace = new("Coins");

    public override Vector2 PreferredSize => new(800, 240);

    /// <summary>Shows where somebody stands, at once.</summary>
    public void Display(int trophies)
    {
        _trophies.Number = trophies;
        (_change.Says, _coinPlace.Active) = (null, false);
        ShowWay(trophies, atOnce: true);
    }

    /// <param name="trophies">Before the duel.</param>
    /// <param name="change">By how much they have changed.</param>
    public void ChangeRank(int trophies, int change, int coins)
    {
        var after = trophies + change;
        Display(trophies);
        _trophies.CountTo(after);
        _change.Says = change == 0 ? null : change > 0 ? Phrases.DuelGain(change) : Phrases.DuelLoss(-change);
        _change.Color = change >= 0 ? Coat.Go.Top : Coat.Opponent.Top;
        _coinPlace.Active = coins > 0;
        _coins.Number = 0;
        _coins.CountTo(coins);
        var climbed = LeaguesConfig.GetLeagueFromTrophies(after) - LeaguesConfig.GetLeagueFromTrophies(trophies);
        ShowWay(after, atOnce: climbed != 0);
        if (climbed != 0) _bump.Play();
        if (climbed > 0) _steppedUp.Play();
    }

    protected override void Build()
    {
        Node.Add(_trophies.In(Rect.Around(-190, 80, 317, 72)));
        Node.Add(new Stagenode("Change", Rect.Around(60, 80, 160, 72)) { _change });
        Node.Add(_coinPlace = _coins.In(Rect.Around(260, 80, 232, 72)));
        Node.Add(new Stagenode("Badge", Rect.Around(-290, -46, 132, 132)) { _badge, _bump });
        Node.Add(_way.In(Rect.Around(76, -24, 560, 72)));
        Node.Add(new Stagenode("Next", Rect.Around(76, -82, 560, 44)) { _next });
    }

    private void ShowWay(int trophies, bool atOnce)
    {
        var step = LeagueStanding.Of(trophies);
        (_badge.Sprite, _way.Goal, _way.Text) = (LeagueArt.Badge(step.Number), step.Goal, step.IsLast ? Phrases.LeagueTop : null);
        if (atOnce) _way.Value = step.Value;
        else _way.FillTo(step.Value);
        _next.Says = step.IsLast ? null : Phrases.LeagueNext(step.Goal - step.Value);
    }
}
