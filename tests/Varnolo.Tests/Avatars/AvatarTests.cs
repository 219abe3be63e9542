/*
 * Checks the avatar system at several depths: the shipped data files, single avatars built in
 * memory, and avatars running in a headless host. The content test compares the piece table with
 * the JSON files under Resources, so both must change together. Tests of timing drive a
 * HeadlessHost by hand, since transitions and expressions move on only while the host runs. The
 * others call the engine, player or picture code directly and read the result. Each test builds
 * its own fixture, and those that own a host, log or bitmap release it through a using
 * declaration.
 */
using Newtonsoft.Json.Linq;
using SkiaSharp;
using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Avatars;
using Varnolo.Avatars.Rig;
using Varnolo.Economy.Chests;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players.Looks;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Profiles;
using Varnolo.Tests.Match;
using Varnolo.Tests.Players;
using Varnolo.Tests.Ui.Match;
using Varnolo.Ui.Menus.Wardrobe;
using Backdrop = Varnolo.Players.Looks.Backdrop;

namespace Varnolo.Tests.Avatars;

public sealed class AvatarTests
{
    /// <summary>Tables, outfits and expressions refer only to existing content. A wrong name would fail in the middle of a frame.</summary>
    [Fact]
    public void All_referenced_avatar_content_exists()
    {
        // Each piece is tried on alone over a plain white body, so a failure points at one piece
        // and not at a combination of them.
        var pieces = AvatarPieces.All;
        foreach (var piece in pieces.Values)
        {
            // The index is not used. The call is here so that a piece whose space the sorting
            // lookup rejects fails in the test.
            AvatarSpaces.Order.GetSortingIndex(piece.Space);
            var avatar = AvatarRig.Dress(AvatarPieces.TryOn(piece.Id, Color.White, null));
            // Attaching fails if the target is missing.
            Assert.NotNull(avatar.GetAvatarComponent(piece.Space));
            // Colours are looked up by trait name, so a trait in the drawing needs an entry of the
            // same name in the colour table.
            Assert.All(avatar.Node.AllBelow<ColorTrait>(), static trait => Assert.Contains(trait.Name, AvatarColours.Traits.Keys));
            Assert.All(avatar.Node.AllBelow<Attach>(), static attach => Assert.True(attach.IsAttached()));
        }

        var cosmetics = JObject.Parse(File.ReadAllText("Resources/Data/Cosmetics.json"));
        string[] items = [.. cosmetics["cosmetics"]!.Select(static item => (string)item["itemId"]!)];
        // Both lists are sorted and compared whole, so a piece without a cosmetic, a cosmetic
        // without a piece and an item listed twice each fail.
        Assert.Equal(pieces.Keys.Order(), items.Order());
        Assert.All(cosmetics["groups"]!.SelectMany(static group => group["itemNames"]!), id => Assert.Contains((string)id!, items));
        string[] groups = [.. cosmetics["groups"]!.Select(static group => (string)group["name"]!)];
        // The path finds cosmeticGroups at any depth of the chest file. Each name in it must be a
        // group defined in Cosmetics.json.
        Assert.All(
            JToken.Parse(File.ReadAllText("Resources/Data/Chests.json")).SelectTokens("$..cosmeticGroups[*]"), name => Assert.Contains((string)name!, groups));
        foreach (var boss in Cast.Bosses)
        {
            // Both Single calls are checks as well: a boss needs exactly one group named after its
            // id, for example boss_x for the id x, and that group must hold exactly one item.
            var bossItem = (string)cosmetics["groups"]!.Single(group => (string)group["name"]! == $"boss_{boss.Id}")["itemNames"]!.Single()!;
            Assert.Contains(bossItem, boss.Outfit.Pieces);
            // A boss item is a trophy of that boss, so no other member of the cast, newcomers
            // included, may wear it.
            Assert.DoesNotContain(Cast.All.Concat(Cast.Newcomers), other => other != boss && other.Outfit.Pieces.Contains(bossItem));
        }

        foreach (var character in JObject.Parse(File.ReadAllText("Resources/Data/LevelParameters/CharacterConfig.json"))["characters"]!)
        {
            Assert.All(character["wares"]!, id => Assert.Contains((string)id!, pieces.Keys));
            Assert.All(character["traits"]!, static trait => Assert.Contains((string)trait["name"]!, AvatarColours.Traits.Keys));
        }
        // The type is passed as the message too, so a failure names the missing expression.
        Assert.All(Expressions.Types, static type => Assert.True(Expressions.All.HasExpression(type), type));
        Assert.Empty(Expressions.All.FindFaults());
    }

    /// <summary>
    /// Compares the number of shapes in the avatar's tree before a hat is put on and after it is
    /// removed. Equal counts mean that the hair is back and that nothing of either hat remains.
    /// </summary>
    [Fact]
    public void A_hat_hides_the_hair_until_it_is_taken_off()
    {
        var avatar = AvatarRig.Dress(new(["body_round", "hair_bun"], []));
        var before = CountShapes();
        avatar.SetAvatarComponent(AvatarPieces.All["hat_cap"]);
        // Looks for parts in the Crown space that belong to a component other than the hat.
        // Finding none means that the bun no longer shows above the cap.
        Assert.DoesNotContain(
            avatar.Node.AllBelow<VisualSpace>(), static space => space.Space == "Crown" && space.Node.GetAbove<AvatarComponent>()!.Space != AvatarSpaces.Hats);
        // The scarf replaces the cap, and putting on the same scarf again must not add a second
        // one. The Single check below covers both cases.
        avatar.SetAvatarComponent(AvatarPieces.All["hat_scarf"]);
        avatar.SetAvatarComponent(AvatarPieces.All["hat_scarf"]);
        Assert.Single(avatar.GetAvatarComponents(), static component => component.Space == AvatarSpaces.Hats);
        avatar.RemoveComponent("hats");
        Assert.Equal(before, CountShapes());

        // Walks the tree anew on each call, so the two counts reflect the avatar at the time of
        // asking.
        int CountShapes() => avatar.Node.AllBelow<AvatarShape>().Count();
    }

    /// <summary>
    /// Takes the opponent from versus to victor and back to versus with another profile. The
    /// player's side must keep both its profile and the very same control object, which shows that
    /// it was not rebuilt.
    /// </summary>
    [Fact]
    public void A_rematch_replaces_only_the_opponents_avatar()
    {
        var host = new HeadlessHost(100, 100);
        var avatars = new PlayerAvatarSet();
        var player = new PlayerProfile();
        using var _ = host;
        host.Stage.Scenes.Show("Avatars", [avatars.Build()]);
        avatars.Init(AvatarRig.Mold, Backdrop.All[0]);
        avatars.PlayerAvatar.SetAvatar(player);
        var playerAvatar = avatars.PlayerAvatar.AvatarControl;
        avatars.TransitionToOpponentVersus(new NodeCharacterProfile { CharacterId = "Ada" }, 1);
        avatars.TransitionToOpponentVictor();
        var nextOpponent = new NodeCharacterProfile { CharacterId = "Ben" };
        avatars.TransitionToOpponentVersus(nextOpponent, 1);
        Assert.Equal(player, avatars.PlayerAvatar.CurrentProfile);
        Assert.Equal(nextOpponent, avatars.OpponentAvatar.CurrentProfile);
        Assert.Same(playerAvatar, avatars.PlayerAvatar.AvatarControl);

        // Of the backdrops requested during a transition, only the last one is shown afterwards.
        foreach (var backdrop in Backdrop.All.Skip(1).Take(3)) avatars.TransitionToBackdrop(backdrop);
        // Three backdrops were requested in a row. Halfway through, the first of them is still
        // fading in over the starting one: Next is number 1, not 2 or 3.
        host.Run(avatars.TransitionTime / 2);
        Assert.Equal(Backdrop.All[0].ID, avatars.Scene.Scene.Id);
        Assert.Equal(Backdrop.All[1].ID, avatars.Scene.Next?.Id);
        // Frames need not land exactly on the midpoint, so the opacity is rounded to one decimal
        // and anything near .5 passes.
        Assert.Equal(.5f, MathF.Round(avatars.Scene.NextOpacity, 1));
        // Long enough for the running transition and the one that follows it to finish. Number 3,
        // the last request, must then be active.
        host.Run(6);
        Assert.Equal(Backdrop.All[3].ID, avatars.ActiveBackdrop!.ID);
    }

    /// <summary>
    /// Levels 100 and 101 are neighbours with different landscapes, so the test pins the border
    /// between the two. Both run on the same screen, so the second case also shows that a backdrop
    /// already in place gets replaced.
    /// </summary>
    [Fact]
    public void An_opponent_appears_in_the_landscape_of_their_level()
    {
        using var screen = new MatchScreen();
        screen.Host.Run(screen.Get<GameEvent>().Initialize);
        var avatars = screen.Get<IAvatarService>();
        foreach (var (level, scene) in ((int, string)[])[(100, "backdrop_forest"), (101, "backdrop_reef")])
        {
            avatars.TransitionToOpponent(screen.Get<ISagaService>().GetLevelCharacterProfile(level));
            // Lets the transition finish. Until then, Scene still holds the previous backdrop.
            screen.Host.Run(6);
            Assert.Equal(scene, avatars.PlayerAvatarSet!.Scene.Scene.Id);
        }
    }

    /// <summary>
    /// The single stone of pit 0 lands in the empty pit 1 and captures what lies opposite, in pit
    /// 11. That pit holds capturableStones: 1 leaves the opponent calm, 5 makes them angry, so the
    /// threshold lies between the two.
    /// </summary>
    [Theory]
    [InlineData(1, false)]
    [InlineData(5, true)]
    public void Opponents_get_angry_only_when_many_stones_are_captured(int capturableStones, bool isAngry)
    {
        using var log = new ErrorLog();
        var table = new MatchTable();
        // Without an avatar to show it, the reaction is logged.
        _ = new AvatarReaction(table.Core, null);
        table.Core.StartMatch(MatchTable.On([1, 0, 0, 1, 1, 1, 9, 1, 1, 1, 1, capturableStones, 1, 9], 40, new CaptureModifier()));
        table.Settle();
        Assert.True(table.TrySubmitMove(MatchTable.SowMove(MatchTable.Me, 0)));
        table.Settle();
        Assert.Equal(isAngry, log.Warnings.Exists(static line => line.Contains("Angry")));
    }

    /// <summary>
    /// Both expressions hold the smile at a constant ratio, .5 for the default and 1 for Happy, so
    /// the ratio alone tells which of them is playing.
    /// </summary>
    [Fact]
    public void An_avatar_changes_its_default_face_even_while_the_player_is_away()
    {
        using var host = new HeadlessHost(100, 100);
        var smile = new Blender("Smile");
        var face = new ExpressionManager(new ExpressionSet { Expressions = [Smiling(ExpressionManager.DefaultExpressionType, .5f), Smiling("Happy", 1)] });
        var avatar = new Stagenode("Avatar") { new AvatarControl(), new Stagenode("Smile") { smile }, new Stagenode("Expressions") { face } };
        host.Stage.Scenes.Show("Avatar", [avatar]);
        // The clips are 5 long and loop, so running for 11 goes past two full rounds. The face
        // must still be resting on its default.
        host.Run(11);
        Assert.Equal((.5f, true), (smile.Ratio, face.IsResting));
        face.ChangeDefaultTo("Happy");
        host.Run(1);
        Assert.Equal((1, true, false), (smile.Ratio, face.IsResting, face.IsBusy));

        static Expression Smiling(string type, float ratio)
        {
            // Two keys of equal value keep the ratio flat over the whole clip, whatever moment the
            // test reads it at.
            var curve = new Curve(new CurveKey(0, ratio), new CurveKey(5, ratio));
            // The track addresses its target by the node name "Smile", which must match the node
            // that holds the Blender.
            return new Expression(type) { AnimationClip = new Clip(new ClipTrack(Blender.RatioProperty, curve, "Smile")) { Loops = true } };
        }
    }

    [Fact]
    public void The_same_player_name_always_produces_the_same_outfit()
    {
        // Two calls in one run would agree even if the choice came from string.GetHashCode, which
        // .NET seeds anew for each process. The fixed outfit below therefore checks that the
        // choice also stays the same between runs.
        Assert.Equal(Faces.OutfitOf("Quentin"), Faces.OutfitOf("Quentin"));
        Assert.Equal(
            "body_long clothes_neckerchief",
            string.Join(' ', Faces.OutfitOf("Quentin").Pieces.Where(static piece => piece.StartsWith("body") || piece.StartsWith("clothes"))));
    }

    /// <summary>
    /// Runs BeforeSave and AfterLoad on the same player without writing a file. Both wares are
    /// registered as assets but only the cap is given to the player, so the crown must not turn up
    /// among the new items.
    /// </summary>
    [Fact]
    public void New_items_stay_marked_as_new_after_saving_and_loading()
    {
        var fixture = new PlayerFixture();
        var hat = new AvatarComponentPurchasable("Hats");
        // Nothing keeps the node in a variable. Building it puts the purchasable and an avatar
        // component on the same node.
        _ = new Stagenode("cap") { new AvatarComponent("Hats"), hat };
        foreach (var id in (string[])["cap", "crown"]) fixture.Assets.Add(id, new Ware(id) { Stagelet = hat, Tag = "Hats" });
        fixture.Player.AddWare(fixture.Ware("cap"));
        fixture.Player.BeforeSave(fixture.Assets);
        fixture.Player.AfterLoad(fixture.Assets);
        Assert.Equal(["cap"], fixture.Player.UndiscoveredInventory.Wares.Select(static ware => ware.ID));
    }

    [Fact]
    public void Saving_a_picture_never_overwrites_another()
    {
        var folder = Directory.CreateTempSubdirectory("varnolo").FullName;
        using var bitmap = new SkiaSharp.SKBitmap(4, 4);
        var picture = bitmap.Encode(SKEncodedImageFormat.Png, 100).ToArray();
        var saver = new PictureSaver(folder);
        // The same title is saved twice and then an empty one. Paths are taken relative to the
        // folder, so a file written elsewhere would show up in the comparison.
        string[] names = [.. new[] { "../Me: today?", "../Me: today?", "" }.Select(title => Path.GetRelativePath(folder, saver.Save(picture, title, "Übung")))];
        // Characters that do not suit a file name are dropped or become spaces: the colon leaves
        // the double space in "Me  today". The repeated title gets " (2)", and the empty one falls
        // back to "Picture".
        Assert.Equal(["Me  today.png", "Me  today (2).png", "Picture.png"], names);
        Assert.NotNull(SKBitmap.Decode(Path.Combine(folder, "Picture.png")));
        // Three arbitrary bytes are not a picture, so Save must refuse them with an exception.
        Assert.Throws<InvalidDataException>(() => saver.Save([1, 2, 3], "Me", ""));
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>
    /// With level 25 next, the bosses of levels 10 and 20 count as beaten, and their items must be
    /// in the inventory. They arrive without being marked as new, so the undiscovered inventory
    /// holds none of them.
    /// </summary>
    [Fact]
    public void Players_get_missed_rewards_for_bosses_they_have_already_beaten()
    {
        using var run = new GameRun();
        var unpacker = run.Get<ChestUnpacker>();
        run.Host.Run(() => unpacker.Initialize());
        run.Save.MainSagaProgression.NextLevel = 25;
        unpacker.GrantMissedBossCosmetics();
        // BossCosmetics maps an item id to the level of its boss, so the owned items are
        // translated into levels for the comparison.
        var owned = unpacker.BossCosmetics.Where(piece => run.Player.Inventory.Wares.Any(ware => ware.ID == piece.Key)).Select(static piece => piece.Value);
        Assert.Equal([10, 20], owned.Order());
        Assert.DoesNotContain(run.Player.UndiscoveredInventory.Wares, ware => unpacker.BossCosmetics.ContainsKey(ware.ID));
    }
}
