using Stagix;
using Varnolo.Core.Containers;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>
/// The backdrop, or "backcast", that darkens what is behind a popup. Popups can share one, which stays as long as any of them is open. Tapping it closes them.
/// </summary>
public partial class PopupBook
{
    /// <summary>A component on the popup's node that decides what a tap on the backdrop does.</summary>
    public interface BackcastHideReceiver { void OnBackcastHide(); }

    /// <summary>The open popups of each backdrop.</summary>
    private static readonly MultiDictionary<Animatable, PopupBook> OpenPopups = new();

    /// <summary>The animation that shows the backdrop. The first button on its node or below it receives the taps.</summary>
    public Animatable? BackCast { get; init; }

    private bool UsesBackdrop => BackCast != null && OpenPopups.ContainsPair(BackCast, this);

    protected override void OnDestroy()
    {
        if (BackCast?.Node.GetBelow<Button>(onlyActive: false) is { } button) button.Clicked -= OnBackdropTapped;
    }

    private void PrepareBackdrop()
    {
        if (BackCast == null) return;
        BackCast.SetFirstFrame();
        if (BackCast.Node.GetBelow<Button>(onlyActive: false) is { } button) button.Clicked += OnBackdropTapped;
    }

    private void ShowBackdrop()
    {
        if (BackCast == null) return;
        if (!OpenPopups.ContainsKey(BackCast)) BackCast.PlayForward();
        OpenPopups.AddUniqueTo(BackCast, this);
    }

    /// <summary>Hides the backdrop, unless another popup still needs it.</summary>
    private void ReleaseBackdrop()
    {
        if (BackCast == null) return;
        OpenPopups.RemoveFrom(BackCast, this);
        if (OpenPopups.ContainsKey(BackCast) || BackCast.IsDestroyed) return;
        if (BackCast.Node.ActiveInTree) BackCast.PlayReverse();
        else BackCast.SetFirstFrame();
    }

    private void OnBackdropTapped()
    {
        // The tap is meant for the open popups that share the backdrop.
        if (!UsesBackdrop) return;
        if (Node.Get<BackcastHideReceiver>() is { } receiver) receiver.OnBackcastHide();
        else Hide();
    }
}
