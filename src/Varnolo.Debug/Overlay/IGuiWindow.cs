using System.Numerics;

namespace Varnolo.Debug.Overlay;

/// <summary>Something that is drawn anew in every frame while it is open.</summary>
internal interface IGuiWindow
{
    bool IsOpen { get; }

    /// <summary>Whether the game gets no input while it is open. Any other window leaves it what lies beside.</summary>
    bool KeepsInput { get; }

    /// <param name="screen">The size of the whole picture, whose longer side always has <see cref="GuiHost.LongSide"/> units.</param>
    void Draw(Vector2 screen);

    /// <summary>Drawing has failed. Whatever it had opened is closed again.</summary>
    void OnFailed(Exception failure);
}
