/*
 * Builds a row of buttons from Places, each with a quiet and a raised look, of which Refresh
 * activates one. Choosing a place doesn't move the raised look: Choose only tells the owner
 * through Chosen, and the look changes when Here is set. The entries in _places link a name to its
 * nodes and badge, and they exist only after Build.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Sound;

namespace Varnolo.Ui.Widgets;

/// <summary>The bar below every screen: all signs plain lilac, the place where the player is raised and white.</summary>
public sealed class NavigationBar : Widget
{
    private const float PlaceWidth = 216;

    private readonly Noise _noise = new(UiSounds.Tab, .04f);
    private readonly List<(string Name, Stagenode Quiet, Stagenode Raised, Badge Badge)> _places = [];
    private string _here;

    public NavigationBar(string here, Action<string>? chosen = null) => (_here, Chosen) = (here, chosen);

    /// <summary>
    /// The names are also the keys: Here, SetBadge and Chosen use these exact strings.
    /// </summary>
    public static readonly IReadOnlyList<(string Name, Sprite Sign)> Places =
        [("SHOP", Signs.Shop), ("STYLE", Signs.Style), ("MAP", Signs.Map), ("DUEL", Signs.Duel), ("FRIENDS", Signs.Friends)];

    /// <summary>Told when the player wants to go elsewhere.</summary>
    public Action<string>? Chosen { get; set; }

    /// <summary>
    /// Can be set before Build. Refresh then finds no places, and the call at the end of Build
    /// applies the value.
    /// </summary>
    public string Here
    {
        get => _here;
        set
        {
            _here = value;
            Refresh();
        }
    }

    public override Vector2 PreferredSize => new(1080, 1920 - Grid.Bar);

    /// <summary>The bar at its place on the canvas.</summary>
    public Stagenode AtFoot() => At(0, Grid.Bar);

    /// <summary>Counts what waits at a place.</summary>
    public void SetBadge(string place, int count) => _places.Find(known => known.Name == place).Badge.Count = count;

    protected override void Build()
    {
        // Wider and deeper than the canvas, for windows of other shapes.
        Node.Add(new Stagenode("Bar", Rect.Around(0, -32, 3000, 240)) { new Picture(SlabArt.Slab(Coat.Frame, 48, 0)) { CatchesInput = true } });
        // Index 2 is the middle of five places, so the centres are at -432, -216, 0, 216 and 432,
        // and the row is 5 * 216 = 1080 wide. Another number of places needs another middle and
        // width.
        for (var i = 0; i < Places.Count; i++) Node.Add(BuildPlace(Places[i].Name, Places[i].Sign, (i - 2) * PlaceWidth));
        Refresh();
    }

    private Stagenode BuildPlace(string name, Sprite sign, float x)
    {
        var quiet = new Stagenode("Quiet")
        {
            new Stagenode("Sign", Rect.Around(0, 28, 80, 80)) { new Picture(sign) { Color = Words.Soft } },
            new Stagenode("Name", Rect.Around(0, -36, PlaceWidth, 40)) { new Label(name, Words.Caption) },
        };
        // The clip plays whenever this node is enabled, so Refresh starts the motion just by
        // activating it.
        var raised = new Stagenode("Raised")
        {
            new ClipPlayer(Motions.Rise) { PlaysOnEnable = true },
            new Stagenode("Tab", Rect.Around(0, 32, 200, 192)) { new Picture(SlabArt.Slab(Coat.Lilac, 48, 12)) },
            new Stagenode("Sign", Rect.Around(0, 56, 104, 104)) { new Picture(sign) },
            new Stagenode("Name", Rect.Around(0, -24, PlaceWidth, 40)) { new Label(name, Coat.Lilac.Words(Words.Tag)) },
        };
        var badge = new Badge();
        _places.Add((name, quiet, raised, badge));
        return new(name, Rect.Around(x, 0, PlaceWidth, Node.Size.Y))
        {
            new Button(() => Choose(name)), new SoundsByItself(),
            quiet.Fill(), raised.Fill(),
            badge.In(Rect.Around(56, 64, 56, 56)),
        };
    }

    /// <summary>
    /// Choosing the current place does nothing, not even a sound. Otherwise the noise plays whether
    /// or not the owner then changes Here.
    /// </summary>
    private void Choose(string name)
    {
        if (name == Here) return;
        _noise.Play();
        Chosen?.Invoke(name);
    }

    /// <summary>
    /// A name that isn't in Places leaves every place quiet.
    /// </summary>
    private void Refresh()
    {
        foreach (var (name, quiet, raised, _) in _places) (quiet.Active, raised.Active) = (name != Here, name == Here);
    }
}
