using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Ui.Navigation;

/// <summary>A popup whose content differs each time, so it is rebuilt whenever it is shown.</summary>
public abstract partial class FreshPopup : View, IView<PopupMenu>
{
    [Injected] private partial UIService UIService { get; }

    protected FreshPopup() => Content = new Stagenode("Content").Fill();

    public abstract PopupMenu ViewType { get; }

    protected abstract IEnumerable<Stagenode> Build();

    protected override void EnableView()
    {
        Refresh();
        base.EnableView();
    }

    /// <summary>Closes the popup if it has no content. Otherwise, it would only darken the screen.</summary>
    protected override void UpdateView()
    {
        if (Content!.Children.Count == 0) UIService.ClosePopup(ViewType);
    }

    /// <summary>Rebuilds the content while the popup is showing.</summary>
    protected void Refresh()
    {
        foreach (var child in Content!.Children.ToArray()) child.DestroyNow();
        foreach (var part in Build()) Content.Add(part);
        Content.Get<Curtain>()?.Lower();
    }
}
