/*
 * Fades a window-wide gradient in and out as the animator's EndGame raises OnFrozen. Show plays
 * one clip forwards or backwards, and the node's Active flag also records whether the gradient is
 * on screen.
 */
using SkiaSharp;
using Stagix;
using Varnolo.Art;
using Varnolo.LegacyBoard.Scene;

namespace Varnolo.LegacyBoard.Displays;

/// <summary>Darkens the top and bottom edges while the player decides whether to continue.</summary>
internal sealed class EndGameVisualsDisplay : Stagelet
{
    private const float FadeSeconds = 1, EdgeShare = .32f;

    private static readonly Sprite DarkEdges = new(static (canvas, area) =>
    {
        var solid = Palette.Night.WithAlpha(235);
        var clear = Palette.Night.WithAlpha(0);
        // The stops run from dark at 0 to clear at .32, stay clear until .68 and end dark at 1. In
        // an area 1000 high, the middle 360 stay clear.
        using var shader = SKShader.CreateLinearGradient(
            new(0, area.Top), new(0, area.Bottom), [solid, clear, clear, solid], [0, EdgeShare, 1 - EdgeShare, 1], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = shader };
        canvas.DrawRect(area, paint);
    });

    private static readonly Clip Fade = new(new ClipTrack(ClipProperty.Alpha, Curve.Between(0, 1, FadeSeconds)));

    private readonly Stagenode _vignettes;
    private readonly ClipPlayer _motion = new(Fade) { IsUnscaled = true };

    public EndGameVisualsDisplay(BoardAnimator animator)
    {
        _vignettes = new("Vignettes") { new FillsWindow(), new Group { CatchesInput = false }, _motion, new Picture(DarkEdges) };
        animator.EndGame.OnFrozen += Show;
    }

    public Stagenode Build() => new("End game") { this, _vignettes };

    protected override void Awake() => _vignettes.Active = false;

    private void Show(bool isFrozen)
    {
        if (isFrozen == _vignettes.Active) return;
        // The node has to be active while fading out too, so it's switched off only when the
        // reversed clip has ended.
        _vignettes.Active = true;
        _motion.Play(speed: isFrozen ? 1 : -1, ended: _ => _vignettes.Active = isFrozen);
    }
}
