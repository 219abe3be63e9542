using Stagix;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Menus.Collection;

/// <summary>The tabs of the collection, from left to right.</summary>
internal enum CollectionView { Avatar = 0, Board = 1, Stones = 2 }

/// <summary>Switches between the tabs below its node. They slide to the left when the player opens a tab further right.</summary>
internal sealed class CollectionViewController : Stagelet
{
    private ViewController<CollectionView>? _views;

    public CollectionView CurrentTab { get; private set; }

    public bool IsViewTransitioning => _views?.IsTransitioning == true;

    /// <summary>Opens the first tab. Call this when all tabs have been added.</summary>
    public void Init(CollectionView start = CollectionView.Avatar)
    {
        CurrentTab = start;
        _views = new(Node.AllBelow<IView<CollectionView>>(onlyActive: false), start);
        // Show the first tab now, because it must be ready when the collection appears.
        _views.UpdateViewController();
    }

    /// <summary>Opens a tab. Does nothing during a transition, unless <paramref name="atOnce"/> is true.</summary>
    public void ShowTabView(CollectionView tab, bool atOnce = false)
    {
        if (_views == null || tab == CurrentTab) return;
        if (atOnce)
        {
            if (_views.Show(tab, onClip: null, offClip: null, immediate: true)) CurrentTab = tab;
            return;
        }
        if (IsViewTransitioning) return;
        var direction = tab > CurrentTab ? ViewTransition.SlideLeft : ViewTransition.SlideRight;
        var slide = ViewTransitions.Default.GetTransition(direction.ForReadingDirection());
        if (_views.Show(tab, slide.OnClip, slide.OffClip, immediate: false)) CurrentTab = tab;
    }

    protected override void Update() => _views?.UpdateViewController();
}
