/*
 * Shows the icons of rewards and the states of chests on a map. The icons are a plain grid built
 * from the sprite collection. The chests need a running game: Chests starts it, adds its nodes to
 * the main scene, steps the host and only then sets their graphics. ChestNode supplies the state
 * that a map would otherwise decide.
 */
using System.Diagnostics.CodeAnalysis;
using Stagix;
using Varnolo.App;
using Varnolo.Art;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;
using Varnolo.Ui.Map;
using Varnolo.Ui.Results.Chests;
using Varnolo.Ui.Toolkit.Pages;
using Varnolo.Ui.Widgets.Touchables;

namespace Gallery;

static class RewardEntries
{
    private const int Columns = 3;

    public static readonly Entry[] All =
    [
        new("reward-icons", "the icons of prizes and offers, with their names", Icons),
        new("chest-nodes", "chests on a map: locked, next and opened, and one for sale", GameEntries.BuildGame, 1) { Play = Chests },
    ];

    /// <summary>
    /// The three nodes cover locked, next and opened. Their x positions are 360 * i - 360, so -360,
    /// 0 and 360, with the chest for sale centred below.
    /// </summary>
    private static void Chests(HeadlessHost host)
    {
        GameEntries.Start(host);
        ChestNode[] nodes = [new(isReached: false, isTaken: false), new(isReached: true, isTaken: false), new(isReached: true, isTaken: true)];
        var chestForSale = new ChestDisplay();
        var container = new Stagenode("Shown")
        {
            ArtEntries.Backdrop(), nodes.Select(static (node, i) => node.Build(360 * i - 360)), chestForSale.In(Rect.Around(0, -360, 320, 320)),
        }.Fill();
        container.Order = 2;
        host.Stage.Scenes.Find(MainScene.BuildIndex)!.Add(container);
        // Lets the host run with the new nodes in the scene before their displays are changed
        // below.
        host.Step(2);
        foreach (var node in nodes)
        {
            node.SetChestDisplayGraphic("boss");
            node.UpdateDisplay(isReached: node.IsReached);
        }
        chestForSale.DisplayChest("star");
        chestForSale.SetPrice(new Currency("jewel", "Jewel") { CurrencyInfos = [new("Icon", GemArt.Gem)] }.OfAmount(300));
    }

    private static IEnumerable<Stagenode> Icons()
    {
        yield return ArtEntries.Backdrop();
        var index = 0;
        foreach (var (name, sprite) in RewardSprites.Create().SpriteAssets)
        {
            // Fills rows from left to right: index 4 is column 1 of row 1, at x = -320 + 320 = 0
            // and y = 720 - 340 = 380.
            yield return new(name, Rect.Around(-320 + index % Columns * 320, 720 - index / Columns * 340, 300, 300))
            {
                new Stagenode("Icon", Rect.Around(0, 30, 190, 190)) { new Picture(sprite) },
                new Stagenode("Name", Rect.Around(0, -110, 300, 50)) { new Label(CombinedText.Untranslated(name), BoardTypography.Name with { Size = 30 }) },
            };
            index++;
        }
    }
}

/// <summary>A chest that isn't on a map.</summary>
file sealed class ChestNode : ChestMapNodeDisplay
{
    private readonly bool _isTaken;

    /// <summary>
    /// The attribute lets callers leave out the required members, and the compiler doesn't check
    /// that the constructor sets them. A required member added to the base class must be set here
    /// by hand.
    /// </summary>
    [SetsRequiredMembers]
    public ChestNode(bool isReached, bool isTaken)
    {
        Locked = new();
        Unlocked = new();
        Completed = new();
        IsReached = isReached;
        _isTaken = isTaken;
    }

    public bool IsReached { get; }

    /// <summary>
    /// Places the component itself in the node next to its three pages, so call it once for each
    /// instance.
    /// </summary>
    public Stagenode Build(float x) => new("Chest", Rect.Around(x, 300, 320, 320))
    {
        new Book(), this, BuildPage(Locked, new LockDisplay()), BuildPage(Unlocked), BuildPage(Completed),
    };

    protected override bool IsAvailable() => IsReached;
    protected override bool IsCompleted() => _isTaken;
    protected override void OnOpenNode() { }
    protected override void OnUpdateDisplay() { }

    /// <summary>
    /// Only the locked page passes a padlock; the others hold just the chest.
    /// </summary>
    private static Stagenode BuildPage(Page page, LockDisplay? padlock = null)
    {
        var node = new Stagenode("Page") { page, new ChestDisplay().In(Rect.Around(0, 0, 320, 320)) }.Fill();
        if (padlock != null) node.Add(new Stagenode("Lock", Rect.Around(96, -96, 96, 96)) { padlock });
        return node;
    }
}
