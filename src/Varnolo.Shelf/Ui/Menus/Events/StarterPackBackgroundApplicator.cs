using Stagix;

namespace Varnolo.Ui.Menus.Events;

/// <summary>
/// Refers to the pictures in the background of a starter pack, so that code that changes the look of an offer doesn't have to search its nodes. A background
/// doesn't need all of them.
/// </summary>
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
