/*
 * Covers how nodes are taken from the pool, given back and reused, and how a list display set
 * builds on the same mold. The constructor shows a pool that is filled in advance with two cards
 * next to an empty table, and steps once so that they exist. Tests then go through the static
 * `Pooler`, which finds its pool in the running scene.
 */
using System.Numerics;
using Stagix;
using Varnolo.Ui.Toolkit.Lists;
using Varnolo.Ui.Toolkit.Pools;

namespace Varnolo.Tests.Ui.Toolkit;

public sealed class PoolTests : IDisposable
{
    private sealed class Card : Stagelet, Pooler.IPoolObjectRecycler
    {
        public string Owner { get; set; } = "";

        /// <summary>
        /// The card clears only its own data here. Position, size and rotation are put back without
        /// its help, as the first test checks.
        /// </summary>
        public void OnPoolerRecycle(Stagenode instance) => Owner = "";
    }

    private static readonly Stagemold Mold = new(static () => new("Card", Rect.Around(0, 0, 100, 50)) { new Card() });

    private readonly HeadlessHost _host = new();
    private readonly Stagenode _table = new("Table"), _pool = new("Pool") { new Pool { MultiPrepopulates = [new(Mold, 2)] } };

    public PoolTests()
    {
        _host.Stage.Scenes.Show("Test", _pool, _table);
        _host.Step();
    }

    public void Dispose() => _host.Dispose();

    [Fact]
    public void Returned_objects_are_reset_before_they_are_reused()
    {
        Assert.Equal(2, _pool.Children.Count);
        var card = Pooler.Instantiate<Card>(Mold, _table)!;
        card.Owner = "me";
        card.Node.Position = new(300, 4);
        card.Node.Size = new(1, 1);
        card.Node.Rotation = 45;
        Pooler.Destroy(card.Node);
        Assert.False(card.Node.Active);
        var reused = Pooler.Instantiate<Card>(Mold, _table);
        // One more card was still waiting in the pool, so getting this one back shows that the
        // card returned last is reused first.
        Assert.Same(card, reused);
        Assert.Equal("", card.Owner);
        Assert.Equal(Vector2.Zero, card.Node.Position);
        Assert.Equal(new Vector2(100, 50), card.Node.Size);
        Assert.Equal(0, card.Node.Rotation);
    }

    [Fact]
    public void A_delayed_return_to_the_pool_does_not_affect_an_object_already_reused()
    {
        var card = Pooler.Instantiate(Mold, _table);
        // This return stays pending while the next two lines give the card back at once and take
        // it out again. When it falls due after 1 s, the card has a new user and must stay active.
        Pooler.Destroy(card, 1);
        Pooler.Destroy(card);
        Assert.Same(card, Pooler.Instantiate(Mold, _table));
        _host.Run(1.5f);
        Assert.True(card.ActiveInTree);
        // A delayed return requested by the new user still has to work, so the old one may not
        // have disabled delays for this card.
        Pooler.Destroy(card, 1);
        _host.Run(1.1f);
        Assert.False(card.Active);
    }

    [Fact]
    public void Unpooled_objects_are_destroyed_gradually()
    {
        // These nodes come from no mold, so they can't go back to a pool. After 1.2 s two of three
        // are gone, which shows that they are destroyed in turn and not all in one frame.
        Stagenode[] foreignNodes = [.. Enumerable.Range(0, 3).Select(static _ => new Stagenode("Foreign"))];
        _table.Add(foreignNodes);
        foreach (var node in foreignNodes) Pooler.Destroy(node);
        _host.Run(1.2f);
        Assert.Equal([true, true, false], foreignNodes.Select(static node => node.IsDestroyed));
    }

    [Fact]
    public void A_list_reuses_its_displays_and_creates_missing_ones()
    {
        // Three cards are on the table beforehand. `Initialize` hides them and adopts them as
        // displays.
        _table.Add([.. Enumerable.Range(0, 3).Select(static _ => Mold.Instantiate())]);
        var set = new ListDisplaySet<string, Card> { Mold = Mold };
        set.Initialize(_table);
        Assert.All(_table.Children, static child => Assert.False(child.Active));
        // Gets one −1 from each of the three `Show` calls, the one with the empty list included.
        var indexSum = 0;
        set.OnListDisplay += () => indexSum += set.CurrentIndex;

        // Five names need two more cards than the three adopted ones; the shorter lists hide the
        // surplus but keep it, so `Displays` still counts 5 at the end.
        foreach (var names in new string[][] { ["a", "b", "c", "d", "e"], ["f", "g"], [] })
        {
            set.Show(names, (name, card) => card.Owner = $"{set.CurrentIndex}{name}");
            Assert.Equal(names.Select(static (name, index) => $"{index}{name}"), _table.AllBelow<Card>().Select(static card => card.Owner));
        }
        // The index is −1 whenever the event is raised.
        Assert.Equal(-3, indexSum);
        Assert.Equal(5, set.Displays.Count);
    }
}
