namespace Stagix;

/// <summary>
/// Hides its node until all that it could show has been painted on other threads: the first frame of a popup or a piece
/// of the map then costs no more than the next one. Meanwhile taps are caught and not answered. Begin the motion with
/// which it comes when the curtain is <see cref="Raised"/>. To paint something long before anybody asks for it, build it
/// behind a curtain and destroy it then.
/// </summary>
public sealed class Curtain : Stagelet
{
    private bool _isLaidOut;

    /// <summary>True as long as nothing can be seen.</summary>
    public bool IsDown { get; private set; } = true;

    /// <summary>Told once a fall, before the first picture.</summary>
    public Action? Raised { get; set; }

    /// <summary>Art that is to be painted now and seen later. The node is destroyed when that is done.</summary>
    public static Stagenode PaintAhead(params IEnumerable<Stagenode> art)
    {
        var ahead = new Stagenode("Ahead") { new Group { CatchesInput = false }, art };
        ahead.Add(new Curtain { Raised = ahead.Destroy });
        return ahead;
    }

    /// <summary>Falls again, over something new.</summary>
    public void Lower()
    {
        IsDown = true;
        _isLaidOut = false;
    }

    /// <summary>Something seen before may have made room for others, and has to be painted again.</summary>
    protected override void OnEnable()
    {
        if (!IsDown && Stage.PaintsAhead) IsDown = !LookAhead.IsReady(Node, Stage);
    }

    protected override void LateUpdate()
    {
        if (!IsDown) return;

        // Sizes are known after the first layout.
        if (!_isLaidOut)
        {
            _isLaidOut = true;
            return;
        }
        if (Stage.PaintsAhead && !LookAhead.IsReady(Node, Stage)) return;
        IsDown = false;
        Raised?.Invoke();
    }
}
