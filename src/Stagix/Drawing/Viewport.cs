using System.Numerics;

namespace Stagix;

/// <summary>Places the canvas in the middle of the window, as large as possible. The backdrop fills the rest of the window.</summary>
public sealed class Viewport
{
    /// <summary>How long the window must keep its size before art is painted again for it.</summary>
    private const float SecondsToSettle = .2f;

    private float _secondsUntilSettled;

    public int PixelWidth { get; private set; } = (int)Canvas.Width;
    public int PixelHeight { get; private set; } = (int)Canvas.Height;

    /// <summary>Screen pixels per canvas pixel.</summary>
    public float Scale { get; private set; } = 1;

    /// <summary>The scale at which art is painted. While the window is being resized, existing images are stretched instead.</summary>
    public float Density { get; private set; } = 1;

    /// <summary>The whole window in canvas pixels, relative to the centre of the canvas.</summary>
    public Rect Visible => Rect.Around(0, 0, PixelWidth / Scale, PixelHeight / Scale);

    /// <summary>The width and height of the pictures as a fraction of the window's. Smaller pictures are stretched when shown.</summary>
    internal float ResolutionScale { get; set; } = 1;

    internal Matrix3x2 FromWorld { get; private set; }

    /// <summary>Whether the window has just been resized and may soon change again.</summary>
    internal bool IsChanging => _secondsUntilSettled > 0;

    public Viewport() => Resize(PixelWidth, PixelHeight);

    public void Resize(int pixelWidth, int pixelHeight)
    {
        Fit(pixelWidth, pixelHeight);
        Density = Scale;
    }

    /// <summary>Adapts to a new window size that may soon change again.</summary>
    internal void Follow(int pixelWidth, int pixelHeight)
    {
        if (GetPictureSize(pixelWidth, pixelHeight) == (PixelWidth, PixelHeight)) return;
        var wasWide = Visible.IsWide;
        Fit(pixelWidth, pixelHeight);
        // Wide and upright windows show different art. Paint it for the new size at once, because the previous one may need many more pixels.
        if (Visible.IsWide != wasWide) Density = Scale;
        _secondsUntilSettled = SecondsToSettle;
    }

    internal void Advance(float seconds)
    {
        if (_secondsUntilSettled <= 0) return;
        _secondsUntilSettled -= seconds;
        if (_secondsUntilSettled <= 0) Density = Scale;
    }

    /// <summary>Converts a pixel of the window to a position in the world.</summary>
    public Vector2 ToWorld(Vector2 pixel) =>
        new Vector2(pixel.X - PixelWidth / 2f, PixelHeight / 2f - pixel.Y) / (Scale * Canvas.PixelsPerUnit);

    public Vector2 ToPixel(Vector2 world) => Vector2.Transform(world, FromWorld);

    private void Fit(int pixelWidth, int pixelHeight)
    {
        (PixelWidth, PixelHeight) = GetPictureSize(pixelWidth, pixelHeight);
        Scale = Math.Min(PixelWidth / Canvas.Width, PixelHeight / Canvas.Height);
        var pixelsPerUnit = Scale * Canvas.PixelsPerUnit;
        FromWorld = new(pixelsPerUnit, 0, 0, -pixelsPerUnit, PixelWidth / 2f, PixelHeight / 2f);
    }

    /// <summary>Returns the size of the pictures for a window of the given size.</summary>
    private (int, int) GetPictureSize(int pixelWidth, int pixelHeight) =>
        (Math.Max(1, (int)(pixelWidth * ResolutionScale)), Math.Max(1, (int)(pixelHeight * ResolutionScale)));
}
