namespace Stagix;

/// <summary>Keeps its node as large as the whole window, also where the canvas does not reach: for backdrops and shades.</summary>
public sealed class FillsWindow : Stagelet
{
    protected override void OnEnable() => LateUpdate();

    protected override void LateUpdate()
    {
        var visible = Stage.View.Visible;
        Node.Size = visible.Size;
        Node.WorldPosition = default;
    }
}
