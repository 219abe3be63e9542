using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Boards.Effects;
using Varnolo.Match.Online;
using Varnolo.Sound;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results;

/// <summary>
/// Shows how a duel has changed the player's league step, and the coins won. Trophies count to their new value, and the bar to the next step fills. If the
/// player reaches a new step, its prize is shown.
/// </summary>
public sealed class RankChangeDisplay : Widget
{
    private readonly Counter _trophies = new(LeagueArt.Trophy), _coins = new(TreasureArt.Coin);
    private readonly Label _change = new(Typography.Bold(FontSize.Title)), _next = new(Typography.Caption) { Fit = TextFit.Shrink };
    private readonly Picture _badge = new();
    private readonly ClipPlayer _bump = new(Motions.Bump);
    private readonly Stagenode _light = new("Light", Rect.Around(-290, -46, 360, 360)), _prizeNode = new("Prize", Rect.Around(-294, -104, 160, 60));
    private readonly Label _prize = new(ColorScheme.Sun.TextStyle(FontSize.Line)) { Fit = TextFit.Shrink };
    private readonly Noise _stepUpSound = new(ResultSounds.LeagueUp);
    private readonly ProgressBar _progressBar = new(1);
    private Stagenode _coinNode = new("Coins");

    public override Vector2 PreferredSize => new(800, 240);

    /// <summary>Shows the league step for a number of trophies, without an animation.</summary>
    public void Display(int trophies)
    {
        _trophies.Number = trophies;
        _change.Phrase = null;
        _coinNode.Active = false;
        _light.Active = false;
        _prizeNode.Active = false;
        ShowProgress(trophies, atOnce: true);
    }

    /// <summary>Shows that the game is still waiting for the cloud to report the result.</summary>
    public void Wait() => _next.Phrase = Phrases.DuelReconnecting;

    /// <param name="trophies">The number of trophies before the duel.</param>
    /// <param name="change">The number of trophies won or lost.</param>
    /// <param name="gems">The gems for new steps, including steps that were reached earlier but haven't been paid yet.</param>
    public void ChangeRank(int trophies, int change, int coins, int gems = 0)
    {
        var newTrophies = trophies + change;
        Display(trophies);
        _trophies.CountTo(newTrophies);
        _change.Phrase = DescribeChange(change);
        _change.Color = change >= 0 ? ColorScheme.Go.Top : ColorScheme.Opponent.Top;
        _coinNode.Active = coins > 0;
        _coins.Text = Phrases.DuelGain(coins);
        var oldStep = LeaguesConfig.GetLeagueFromTrophies(trophies);
        var newStep = LeaguesConfig.GetLeagueFromTrophies(newTrophies);
        if (newStep > oldStep)
        {
            _progressBar.FillTo(_progressBar.Goal, () => StepUp(newTrophies, gems));
            return;
        }

        var hasFallen = newStep < oldStep;
        ShowProgress(newTrophies, atOnce: hasFallen);
        ShowPrize(gems);
        if (hasFallen) _bump.Play();
    }

    protected override void Build()
    {
        _light.Add(new ClipPlayer(Motions.Pop) { PlaysOnEnable = true });
        _light.Add(new Picture(HaloArt.Glow) { Color = (Color)ColorScheme.Sun.Top with { A = .8f } });
        var way = new Stagenode("Way") { new RtlLayout(), _light }.Fill();
        way.Add(new Stagenode("Badge", Rect.Around(-290, -46, 132, 132)) { _badge, _bump });
        way.Add(_progressBar.In(Rect.Around(68, -24, 544, 72)));
        way.Add(new Stagenode("Next", Rect.Around(68, -82, 544, 44)) { _next });
        _prizeNode.Add(new ClipPlayer(Motions.Pop) { PlaysOnEnable = true });
        _prizeNode.Add(new Picture(SlabArt.Slab(ColorScheme.Sun, SlabArt.Pill, 6)));
        _prizeNode.Add(new Stagenode("Gem", Rect.Around(-48, 4, 72, 72)) { new Picture(GemArt.Gem) });
        _prizeNode.Add(new Stagenode("Amount", Rect.Around(26, 0, 92, 56)) { _prize });
        _prizeNode.Add(new RtlLayout());
        way.Add(_prizeNode);
        Node.Add(way);
        Node.Add(_trophies.In(Rect.Around(-200, 80, 280, 72)));
        Node.Add(new Stagenode("Change", Rect.Around(24, 80, 160, 72)) { _change });
        _coinNode = _coins.In(Rect.Around(224, 80, 232, 72));
        Node.Add(_coinNode);
        _light.Add(new Stagenode("Sparks") { EffectMolds.BuildSparks(24) });
    }

    private static CombinedText? DescribeChange(int trophies)
    {
        if (trophies == 0) return null;
        return trophies > 0 ? Phrases.DuelGain(trophies) : Phrases.DuelLoss(-trophies);
    }

    private void StepUp(int trophies, int gems)
    {
        ShowProgress(trophies, atOnce: true);
        _light.Active = true;
        ShowPrize(gems);
        _bump.Play();
        _stepUpSound.Play();
    }

    private void ShowPrize(int gems)
    {
        _prizeNode.Active = gems > 0;
        _prize.Phrase = Phrases.DuelGain(gems);
    }

    private void ShowProgress(int trophies, bool atOnce)
    {
        var step = LeagueStanding.Of(trophies);
        _badge.Sprite = LeagueArt.Badge(step.Number);
        _progressBar.Goal = step.Goal;
        _progressBar.Text = step.IsLast ? Phrases.LeagueTop : null;
        if (atOnce) _progressBar.Value = step.Value;
        else _progressBar.FillTo(step.Value);
        _next.Phrase = step.IsLast ? null : Phrases.LeagueNext(step.Goal - step.Value);
    }
}
