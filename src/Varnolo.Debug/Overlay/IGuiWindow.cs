using System.Numerics;

namespace Varnolo.Debug.Overlay;

/// <summary>A window that is redrawn in every frame while it is open.</summary>
internal interface IGuiWindow
{
    bool IsOpen { get; }

    /// <summary>
    /// Whether the game gets no input at all while the window is open. Otherwise it still gets the input outside the window.
    /// </summary>
    bool KeepsInput { get; }

    /// <param name="screen">
    /// The size of the whole screen in overlay units. Its longer side is always <see cref="GuiHost.LongSide"/>.
    /// </param>
    void Draw(Vector2 screen);

    /// <summary>Called when drawing has thrown. All ImGui blocks that were open have been closed.</summary>
    void OnFailed(Exception failure);
}
