/*
 * Shows the current display mode and lets the user change it in two ways. The upper checkbox
 * switches the window at once, while the size and the lower checkbox are only kept in _size and
 * _fillsScreen until Apply is clicked. OnEnable resets both to the window's present state, which
 * also fixes the aspect ratio that CustomSize preserves.
 */
using ImGuiNET;
using Varnolo.Debug.Overlay;

namespace Varnolo.Debug.Tools;

/// <summary>Resizes the window without changing its aspect ratio, or switches to full screen.</summary>
internal sealed class DebugScreenDisplay : DebugScreen
{
    private const int MaxPixels = 16_384;

    private CustomSize _size = new(1, 1);
    private bool _fillsScreen;

    public override string GetName() => "Tool/Display";

    public override void DrawGUI(int width, int height)
    {
        var view = Stage.View;
        var window = Stage.Window;
        Gui.Bold("Current Mode");
        Gui.Lines(
            $"App:     {ScreenShape.Describe(view.PixelWidth, view.PixelHeight, window.FillsScreen)}",
            $"Desktop: {window.Desktop.Width}x{window.Desktop.Height} @ {Stage.Screen.RefreshRate}");
        Gui.Bold("Toggle FullScreen");
        var fillsScreen = window.FillsScreen;
        if (Toggle(ref fillsScreen, "now")) window.FillsScreen = fillsScreen;
        Gui.Space(10);

        Gui.Bold("Custom Mode");
        var newWidth = _size.Width;
        var newHeight = _size.Height;
        if (Gui.Number("Width", ref newWidth, 70)) _size = _size.WithWidth(newWidth);
        Gui.Beside();
        if (Gui.Number("X", ref newHeight, 70)) _size = _size.WithHeight(newHeight);
        Gui.Beside();
        Gui.Label(ScreenShape.Ratio(_size.Width, _size.Height));
        Toggle(ref _fillsScreen, "then");
        if (!Gui.Button("Apply")) return;
        window.FillsScreen = _fillsScreen;
        window.Resize(_size.Width, _size.Height);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        _size = new(Stage.View.PixelWidth, Stage.View.PixelHeight);
        _fillsScreen = Stage.Window.FillsScreen;
    }

    /// <summary>
    /// The text changes with the state, so the part after ### gives ImGui a constant identity. It
    /// also keeps the two checkboxes apart.
    /// </summary>
    private static bool Toggle(ref bool fillsScreen, string id) => ImGui.Checkbox($"{(fillsScreen ? "FullScreen" : "Windowed")}###{id}", ref fillsScreen);

    /// <summary>A screen size that keeps its aspect ratio, even while it is typed digit by digit. Both sides are always at least 1.</summary>
    internal readonly record struct CustomSize(int Width, int Height, double Ratio)
    {
        /// <summary>
        /// The ratio is computed only here. The With methods carry it over instead of deriving it
        /// from rounded sides, so rounding errors don't add up.
        /// </summary>
        public CustomSize(int width, int height) : this(width, height, width / (double)height) { }

        /// <summary>
        /// Values outside 1 to MaxPixels leave the size as it was. Starting from 1920x1080, typing
        /// 1280 gives 1x1, 12x7, 128x72 and finally 1280x720. The Math.Max keeps the other side
        /// from being rounded down to 0.
        /// </summary>
        public CustomSize WithWidth(int width) =>
            width is < 1 or > MaxPixels ? this : this with { Width = width, Height = Math.Max(1, (int)Math.Round(width / Ratio)) };

        public CustomSize WithHeight(int height) =>
            height is < 1 or > MaxPixels ? this : this with { Width = Math.Max(1, (int)Math.Round(height * Ratio)), Height = height };
    }
}
