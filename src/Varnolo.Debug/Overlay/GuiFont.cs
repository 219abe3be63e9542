using System.Numerics;
using System.Runtime.InteropServices;
using ImGuiNET;
using SkiaSharp;

namespace Varnolo.Debug.Overlay;

/// <summary>The overlay's font atlas for one window size, with the symbols that the typeface lacks.</summary>
internal sealed unsafe class GuiFont : IDisposable
{
    private const float TextSize = 15, HeadingSize = 20;

    // The size of a symbol and its distance from the top of the line, as fractions of the text's size.
    private const float SymbolSize = .75f, SymbolTop = .2f;

    // Pairs of first and last character: Latin, Greek, Cyrillic, and the punctuation and symbols in the game's texts.
    private static readonly ushort[] CharacterRanges = [0x20, 0x17F, 0x370, 0x52F, 0x2010, 0x205E, 0x20A0, 0x20BF, 0x2190, 0x2193, 0x2200, 0x22FF, 0];
    private static readonly ushort* NativeRanges = CopyToNativeMemory(CharacterRanges);

    /// <summary>Outlines of the additional symbols, each in a square with sides of 1.</summary>
    private static readonly Dictionary<char, string> Symbols = new()
    {
        ['◄'] = "M.85,.15 V.85 L.15,.5 Z",
        ['●'] = "M.15,.5 a.35,.35 0 1 0 .7,0 a.35,.35 0 1 0 -.7,0 Z",
        ['✓'] = "M.1,.55 L.22,.43 L.4,.62 L.8,.15 L.92,.26 L.41,.86 Z",
        ['✘'] = "M.15,.27 L.27,.15 L.5,.38 L.73,.15 L.85,.27 L.62,.5 L.85,.73 L.73,.85 L.5,.62 L.27,.85 L.15,.73 L.38,.5 Z",
        ['✅'] = "M.05,.05 H.95 V.95 H.05 Z M.2,.55 L.41,.78 L.84,.28 L.74,.2 L.4,.6 L.29,.46 Z",
        ['❌'] = "M.05,.2 L.2,.05 L.5,.35 L.8,.05 L.95,.2 L.65,.5 L.95,.8 L.8,.95 L.5,.65 L.2,.95 L.05,.8 L.35,.5 Z",
        ['⭐'] = "M.5,.03 L.64,.36 L1,.39 L.73,.62 L.81,.97 L.5,.78 L.19,.97 L.27,.62 L0,.39 L.36,.36 Z",
    };

    public GuiFont(float scale)
    {
        Scale = scale;
        var io = ImGui.GetIO();
        var atlas = io.Fonts;
        atlas.Clear();
        io.FontGlobalScale = 1 / scale;
        var config = new ImFontConfigPtr(ImGuiNative.ImFontConfig_ImFontConfig()) { OversampleH = 1, OversampleV = 1, PixelSnapH = true };
        (string File, float Size)[] faces =
        [
            ("OpenSans-SemiBold.ttf", TextSize),
            ("OpenSans-ExtraBold.ttf", TextSize),
            ("OpenSans-ExtraBold.ttf", HeadingSize),
        ];
        var symbols = new List<(int RectIndex, string Path)>();
        foreach (var (file, size) in faces)
        {
            var pixels = MathF.Round(size * scale);
            var font = atlas.AddFontFromFileTTF(Path.Combine(AppContext.BaseDirectory, "Fonts", file), pixels, config, (IntPtr)NativeRanges);
            var side = (int)(pixels * SymbolSize);
            var offset = new Vector2(0, (int)(pixels * SymbolTop));
            foreach (var (symbol, path) in Symbols)
            {
                var rectIndex = atlas.AddCustomRectFontGlyph(font, symbol, width: side, height: side, advance_x: side + 1, offset);
                symbols.Add((rectIndex, path));
            }
        }
        atlas.Build();
        config.Destroy();
        Letters = CreatePicture(atlas, symbols);
        White = atlas.TexUvWhitePixel;
        atlas.ClearTexData();
    }

    /// <summary>Pixels per overlay unit.</summary>
    public float Scale { get; }

    public SKImage Letters { get; }

    /// <summary>The position of a white pixel in the atlas, which is used to draw shapes in a single colour.</summary>
    public Vector2 White { get; }

    public static ImFontPtr Bold => ImGui.GetIO().Fonts.Fonts[1];
    public static ImFontPtr Heading => ImGui.GetIO().Fonts.Fonts[2];

    public void Dispose() => Letters.Dispose();

    /// <summary>Paints the symbols into the space that the atlas has reserved for them, and returns the complete atlas.</summary>
    private static SKImage CreatePicture(ImFontAtlasPtr atlas, List<(int RectIndex, string Path)> symbols)
    {
        atlas.GetTexDataAsAlpha8(out byte* letters, out int width, out int height, out _);
        var info = new SKImageInfo(width, height, SKColorType.Alpha8);
        using (var surface = SKSurface.Create(info, (IntPtr)letters, width))
        {
            foreach (var (rectIndex, path) in symbols) Paint(surface.Canvas, atlas.GetCustomRectByIndex(rectIndex), path);
        }
        return SKImage.FromPixelCopy(info, (IntPtr)letters, width);
    }

    private static void Paint(SKCanvas canvas, ImFontAtlasCustomRectPtr area, string outline)
    {
        using var path = SKPath.ParseSvgPathData(outline);
        path.FillType = SKPathFillType.EvenOdd;
        using var paint = new SKPaint { IsAntialias = true };
        canvas.SetMatrix(SKMatrix.CreateScaleTranslation(area.Width, area.Height, area.X, area.Y));
        canvas.DrawPath(path, paint);
    }

    /// <summary>Copies the ranges to a fixed address, because ImGui reads them later. The copy is never freed.</summary>
    private static ushort* CopyToNativeMemory(ushort[] values)
    {
        var copy = (ushort*)NativeMemory.Alloc((nuint)values.Length, sizeof(ushort));
        values.CopyTo(new Span<ushort>(copy, values.Length));
        return copy;
    }
}
