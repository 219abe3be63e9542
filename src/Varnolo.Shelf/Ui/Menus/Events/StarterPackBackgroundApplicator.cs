using Stagix;

namespace Varnolo.Ui.Menus.Events;

/// <summary>Gives access to the pictures in the background of a starter pack, so that they can be changed.</summary>
internal sealed class StarterPackBackgroundApplicator : Stagelet
{
    public Picture? PanelBase { get; init; }
    public Picture? OverlayGradient { get; init; }
    public Picture? BackgroundMask { get; init; }
    public Picture? PanelBaseBorder { get; init; }
    public Picture? BackgroundLeft { get; init; }
    public Picture? BackgroundRight { get; init; }
    public Picture? CurtainLeft { get; init; }
    public Picture? CurtainRight { get; init; }
}
