using Stagix;

namespace Varnolo.Ui.Navigation;

/// <summary>A popup about something else every time: it is built anew whenever it comes.</summary>
public abstract class FreshPopup : View, IView<PopupMenu>
{
    protected FreshPopup() => Content = new Stagenode("Content").Fill();

    public abstract PopupMenu ViewType { get; }

    protected abstract IEnumerable<Stagenode> Build();

    protected override void EnableView()
    {
        Refresh();
        base.EnableView();
    }

    /// <summary>Builds it anew while it stands there.</summary>
    protected void Refresh()
    {
        foreach (var child in Content!.Children.ToArray()) child.DestroyNow();
        foreach (var part in Build()) Content.Add(part);
        Content.Get<Curtain>()?.Lower();
    }
}
