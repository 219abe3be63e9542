using Stagix;
using Varnolo.Art;
using Varnolo.Sound;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Match.Stars;

/// <summary>One star beside the bar.</summary>
internal sealed class StarAnimator : Stagelet
{
    // Quieter, because it plays together with the sound of the move that won the star.
    private readonly Noise _wonSound = Noise.Afar(UiSounds.Reached);
    private readonly ClipPlayer _motion = new(Motions.Pop);
    private readonly Picture _star = new(TreasureArt.EmptyStar);
    private readonly Stagenode _icon = new Stagenode("Star") { Active = false }.Fill();

    /// <summary>The star's empty slot. It doesn't move when the star is animated.</summary>
    public Stagenode Place { get; }

    public StarAnimator()
    {
        _icon.Add(_motion);
        _icon.Add(_star);
        Place = new("Place", Rect.Around(0, 0, 96, 96)) { this, _icon };
    }

    public void PlayShowAnimation() => Show(TreasureArt.EmptyStar);
    public void PlayYellowAnimation() => Win(TreasureArt.Star);
    public void PlayTripleAnimation() => Win(TreasureArt.TripleStar);
    public void PlayBlueAnimation() => Win(TreasureArt.SuperbStar);
    public void PlayPinkAnimation() => Win(TreasureArt.PerfectStar);

    /// <summary>Hides the star with an animation, when the third star replaces it.</summary>
    public void PlayHideAnimation() => _motion.Play(speed: -1.5f, ended: _ => _icon.Active = false);

    /// <summary>Hides the star immediately.</summary>
    public void PlayOffAnimation() => _icon.Active = false;

    private void Win(Sprite star)
    {
        Show(star);
        _wonSound.Play();
    }

    private void Show(Sprite star)
    {
        _star.Sprite = star;
        // A hidden bar plays nothing, so the star would keep the size at which it was last hidden.
        _motion.Pose(atEnd: true);
        _icon.Active = true;
        _motion.Play();
    }
}
