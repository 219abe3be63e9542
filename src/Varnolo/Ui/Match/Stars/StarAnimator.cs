using Stagix;
using Varnolo.Art;
using Varnolo.Sound;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Match.Stars;

/// <summary>One star beside the bar.</summary>
internal sealed class StarAnimator : Stagelet
{
    // What has won it is heard at the same time, and comes first.
    private readonly Noise _won = Noise.Afar(UiSounds.Reached);
    private readonly ClipPlayer _motion = new(Motions.Pop);
    private readonly Picture _star = new(TreasureArt.EmptyStar);
    private readonly Stagenode _icon = new Stagenode("Star") { Active = false }.Fill();

    /// <summary>Its place beside the bar; what moves is the star on it.</summary>
    public Stagenode Place { get; }

    public StarAnimator()
    {
        _icon.Add(_motion);
        _icon.Add(_star);
        Place = new("Place", Rect.Around(0, 0, 96, 96)) { this, _icon };
    }

    public void PlayShowAnimation() => Show(TreasureArt.EmptyStar);
    public void PlayYellowAnimation() => Win(TreasureArt.Star);
    public void PlayBlueAnimation() => Win(TreasureArt.SuperbStar);
    public void PlayPinkAnimation() => Win(TreasureArt.PerfectStar);

    /// <summary>Leaves its place to a greater one.</summary>
    public void PlayHideAnimation() => _motion.Play(speed: -1.5f, ended: _ => _icon.Active = false);

    /// <summary>Is away at once.</summary>
    public void PlayOffAnimation() => _icon.Active = false;

    private void Win(Sprite star)
    {
        Show(star);
        _won.Play();
    }

    private void Show(Sprite star)
    {
        _star.Sprite = star;
        _icon.Active = true;
        _motion.Play();
    }
}
