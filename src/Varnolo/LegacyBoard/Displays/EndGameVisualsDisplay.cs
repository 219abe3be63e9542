using SkiaSharp;
using Stagix;
using Varnolo.Art;
using Varnolo.LegacyBoard.Scene;

namespace Varnolo.LegacyBoard.Displays;

/// <summary>Darkens the upper and the lower edge while the player decides whether he goes on.</summary>
internal sealed class EndGameVisualsDisplay : Stagelet
{
    private const float FadeSeconds = 1, Height = 620;

    private static readonly Clip Fade = new(new ClipTrack(ClipProperty.Alpha, Curve.Between(0, 1, FadeSeconds)));

    private readonly Stagenode _vignettes;
    // The stones' time stands still then; this goes on.
    private readonly ClipPlayer _motion = new(Fade) { IsUnscaled = true };

    public EndGameVisualsDisplay(BoardShow show)
    {
        _vignettes = new Stagenode("Vignettes") { new Group { CatchesInput = false }, _motion, BuildVignette("Top", 1), BuildVignette("Bottom", 0) }.Fill();
        show.OnFrozen += Show;
    }

    public Stagenode Build() => new Stagenode("End game") { this, _vignettes }.Fill();

    protected override void Awake() => _vignettes.Active = false;

    private static Stagenode BuildVignette(string name, int edge)
    {
        var dark = new Sprite((canvas, area) =>
        {
            var (solid, clear) = (Palette.Night.WithAlpha(235), Palette.Night.WithAlpha(0));
            using var shader = SKShader.CreateLinearGradient(new(0, area.Top), new(0, area.Bottom), edge == 1 ? [solid, clear] : [clear, solid], SKShaderTileMode.Clamp);
            using var paint = new SKPaint { Shader = shader };
            canvas.DrawRect(area, paint);
        });
        return new(name, Rect.Around(0, edge == 1 ? 960 - Height / 2 : Height / 2 - 960, 1080, Height)) { new Picture(dark) };
    }

    private void Show(bool isFrozen)
    {
        if (isFrozen == _vignettes.Active) return;
        _vignettes.Active = true;
        _motion.Play(speed: isFrozen ? 1 : -1, ended: _ => _vignettes.Active = isFrozen);
    }
}
