namespace Stagix;

/// <summary>
/// Places or sizes nodes after all updates of a frame, and only when something that it depends on has changed.
/// <see cref="Rebuild"/> does it at once.
/// </summary>
public abstract class Layout : Stagelet
{
    private int? _lastLook;

    /// <summary>Arranges anew, together with whatever else has changed by now. What is hidden follows when it appears.</summary>
    public void Rebuild()
    {
        _lastLook = null;
        if (IsRunning) Stage.Layouts.Settle();
    }

    /// <summary>Notes all that the arrangement depends on.</summary>
    protected abstract void Look(ref HashCode look);

    protected abstract void Arrange();

    protected override void OnEnable()
    {
        _lastLook = null;
        Stage.Layouts.Add(this);
    }

    protected override void OnDisable() => Stage.Layouts.Remove(this);

    /// <summary>Answers whether there was something to do.</summary>
    internal bool Settle()
    {
        var hash = new HashCode();
        Look(ref hash);
        var look = hash.ToHashCode();
        if (look == _lastLook) return false;
        _lastLook = look;
        Arrange();
        return true;
    }
}

/// <summary>The layout step of a frame.</summary>
internal sealed class Layouts
{
    private const int MostRounds = 8;

    private readonly List<Layout> _all = [];

    public void Add(Layout layout) => _all.Add(layout);

    public void Remove(Layout layout) => _all.Remove(layout);

    /// <summary>What one layout arranges may be what another one looks at, so they take turns until all rest.</summary>
    public void Settle()
    {
        for (var round = 0; round < MostRounds && SettleOnce(); round++) { }
    }

    private bool SettleOnce()
    {
        var hasMoved = false;
        for (var i = 0; i < _all.Count; i++)
        {
            try
            {
                hasMoved |= _all[i].Settle();
            }
            catch (Exception exception)
            {
                Log.Exception(exception, "[Layout] Arranging failed");
            }
        }
        return hasMoved;
    }
}
