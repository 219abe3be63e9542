using System.Numerics;

namespace Varnolo.Debug.Overlay;

/// <summary>A window that is redrawn every frame while it is open.</summary>
internal interface IGuiWindow
{
    bool IsOpen { get; }

    /// <summary>Whether the open window keeps all input from the game. If false, the game still gets the input outside the window.</summary>
    bool KeepsInput { get; }

    /// <param name="screen">
    /// The size of the whole screen in overlay units. Its longer side is always <see cref="GuiHost.LongSide"/>.
    /// </param>
    void Draw(Vector2 screen);

    /// <summary>Called after drawing the window has thrown an exception. Any ImGui blocks that were still open have been closed.</summary>
    void OnFailed(Exception failure);
}
