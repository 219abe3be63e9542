/*
 * Builds the popup before a match from the display that PreMatchService has prepared: title,
 * opponent, target, rounds and loadout. The service must be resolved first, and without an active
 * display the popup has no content. Play runs the display's own action, while closing and
 * dismissing both go through the service. Tapping a boost either equips it and refreshes the
 * popup, or leads to the purchase popup. Levels of 0 or below mark matches outside the levels,
 * which get no chapter and no rules.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.LiveOps.Streaks;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Levels;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Match.PreMatch;

/// <summary>Shows a level's opponent, how to win, and the player's loadout. Bosses also say something.</summary>
public sealed partial class PreMatchPopup : FreshPopup
{
    /// <summary>The width of the column for the target and of that for the rounds.</summary>
    private const float ColumnWidth = 384;

    /// <summary>
    /// The distance between the centres of neighbouring rounds. As each is 80 wide, 16 remain
    /// between them.
    /// </summary>
    private const float RoundDistance = 96;

    // The heights of the captions and of what is below them, relative to the centre of the panel.
    private const float CaptionY = 48, ValueY = -24;

    /// <summary>
    /// Keeps the bubble at scale 0 until .35, lets it overshoot to 1.12 at .5 and settles it at 1
    /// at .62.
    /// </summary>
    private static readonly Clip Speak = new(new ClipTrack(ClipProperty.Scale, Curve.Through((0, 0), (.35f, 0), (.5f, 1.12f), (.62f, 1))));

    private PreMatchService _preMatchService = null!;

    [Injected] private partial UIService UIService { get; }
    [Injected] private partial BoosterPurchaseService BoosterPurchaseService { get; }
    [Injected] private partial ILevelParametersProvider Levels { get; }
    [Injected] private partial IPowerUpsConfigProvider PowerUps { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial InventoryManager InventoryManager { get; }
    [Injected] private partial ISagaService SagaService { get; }
    [Injected] private partial IStreakFusionService Streaks { get; }

    /// <summary>
    /// The field is still null when the constructor runs. The lambda reads it only on dismissal,
    /// after OnResolved has set it.
    /// </summary>
    public PreMatchPopup() => OnDismiss = () => _preMatchService.ClosePopups();

    public override PopupMenu ViewType => PopupMenu.PreMatch;

    // Other modules only see the interface. This popup also needs the contents that the service has prepared for it.
    partial void OnResolved(ServiceDependencyResolver dependencyResolver) =>
        _preMatchService = (PreMatchService)dependencyResolver.GetDependency<IPreMatchService>();

    /// <summary>
    /// A boss counts as introduced as soon as the popup is shown, whether or not the player goes on
    /// to play.
    /// </summary>
    protected override void EnableView()
    {
        base.EnableView();
        if (_preMatchService.ActiveDisplay?.Opponent is MainCharacterProfile { Level: var bossLevel }) MarkBossAsIntroduced(bossLevel);
        _preMatchService.NotifyDisplayed();
    }

    /// <summary>
    /// Records nothing if the main saga has no progress set for its characters.
    /// </summary>
    private void MarkBossAsIntroduced(int level) => SagaService.MainSaga.NodeManager.CharacterNodeProgressSet?.SetIntroduced(level);

    protected override IEnumerable<Stagenode> Build()
    {
        if (_preMatchService.ActiveDisplay is not { } display) yield break;
        yield return new PopupFrame(display.Title.ToUpper())
        {
            Person = display.Opponent == null ? null : BuildFace(display.Opponent),
            Lead = [.. BuildLead(display)],
            Body =
            [
                .. BuildRules(display.Level),
                .. StreakFusionInfoPanel.Build(Streaks, display.Level),
                new PrematchLoadout(CharacterManager.Player, PlayerState.NextLevel, PowerUps) { OnBoostSelected = EquipOrOffer, OnPerkSelected = Explain },
            ],
            Main = new MainButton(Phrases.ButtonPlay, display.Play),
            Close = _preMatchService.ClosePopups,
            Front = display.Opponent is MainCharacterProfile { ChallengeResponse: { Length: > 0 } line } ? BuildSpeechBubble(CombinedText.FromTable(line)) : null,
        };
    }

    /// <summary>Builds the lines with the level's chapter and the opponent.</summary>
    private IEnumerable<Stagenode> BuildLead(PreMatchDisplay display)
    {
        // The level is checked first, so that no config is looked up for a match that isn't a
        // level.
        if (display.Level > 0 && Levels.GetLevelConfig(display.Level).Chapter is { } chapter)
            yield return new("Chapter", Rect.Around(0, 0, PopupFrame.ContentWidth, 48))
            {
                new Label(DescribeChapter(chapter, display.Level), ColorScheme.Panel.TextStyle(FontSize.Line) with { Color = Palette.Sun })
                {
                    Fit = TextFit.Shrink,
                },
            };
        if (DescribeOpponent(display) is { } opponent)
            yield return new("Opponent", Rect.Around(0, 0, PopupFrame.ContentWidth, 40)) { new Label(opponent, Typography.Caption) };
    }

    /// <summary>Shows how to win a level. Returns nothing for other matches.</summary>
    private IEnumerable<Stagenode> BuildRules(int level)
    {
        if (level <= 0) yield break;
        // A level without a list of rounds counts as having none, which looks the same as a single
        // round.
        var rounds = Levels.GetLevelParameters(level).Match.Rounds ?? [];
        // The saga's table takes precedence, then comes the first round's target, then 0. Later
        // rounds may have other targets, but they aren't shown.
        yield return BuildRules(rounds.Count, SagaService.MainSaga.GetTargetFromSingleTable(level) ?? rounds.FirstOrDefault()?.WinTargetScore ?? 0);
    }

    /// <summary>
    /// Bosses are described by their level, other characters by name. Null, for example without an
    /// opponent or with an empty CharacterId, leaves out the whole line.
    /// </summary>
    private static CombinedText? DescribeOpponent(PreMatchDisplay display) => display.Opponent switch
    {
        MainCharacterProfile => Phrases.PrematchBoss(display.Level),
        NodeCharacterProfile { CharacterId: { Length: > 0 } name } => Phrases.PrematchAgainst(Cast.NameOf(name)).ToUpper(),
        _ => null,
    };

    /// <summary>Returns the name of a level's chapter. If this is the chapter's first level, the text also says that the chapter is new.</summary>
    private CombinedText DescribeChapter(string chapter, int level)
    {
        var name = CombinedText.FromTable(chapter);
        // A chapter begins where the previous level's chapter differs. If level 20 has another
        // chapter than level 21, level 21 is announced as new. BuildLead only passes levels from
        // 1, so the lowest level looked up here is 0.
        var isFirstLevel = Levels.GetLevelConfig(level - 1).Chapter != chapter;
        return isFirstLevel ? Phrases.ChapterNew(name) : name;
    }

    private static AvatarFrame BuildFace(CharacterProfile opponent)
    {
        // Created once outside the lambda, so that the face gets the same scene object each time
        // it asks.
        var scene = new SceneChange(opponent.GetAvatarView().Scene);
        var face = new AvatarFrame(Palette.Opponent)
        {
            IsTicklish = true,
            IsBoss = opponent is MainCharacterProfile,
            Scene = () => scene,
        };
        face.Show(opponent.Outfit);
        return face;
    }

    private static Stagenode BuildRules(int roundCount, int target)
    {
        // The target is in the middle unless the rounds are beside it.
        var targetX = roundCount > 1 ? -ColumnWidth / 2 : 0;
        // With several rounds, the target's column is centred at -192 and that of the rounds at
        // 192, so together they span 768.
        return new("Match", Rect.Around(0, 0, PopupFrame.ContentWidth, 176))
        {
            new Picture(SlabArt.Socket),
            new Stagenode("Target caption", Rect.Around(targetX, CaptionY, ColumnWidth, 32)) { new Label(Phrases.MatchFirstTo, Typography.Caption) },
            new Stagenode("Target", Rect.Around(targetX, ValueY, ColumnWidth, 96))
            {
                new Label(
                    CombinedText.Number(target),
                    ColorScheme.Panel.TextStyle(FontSize.Action) with { Color = Palette.Sun }),
            },
            BuildRounds(roundCount),
            new RtlLayout(),
        };
    }

    /// <summary>Shows the number of rounds. Returns nothing if there is only one.</summary>
    private static IEnumerable<Stagenode> BuildRounds(int count)
    {
        // This limit must match the condition for targetX in BuildRules. Otherwise the rounds
        // would overlap a centred target, or the target would stand beside an empty column.
        if (count < 2) yield break;
        const float middle = ColumnWidth / 2;
        yield return new("Rounds caption", Rect.Around(middle, CaptionY, ColumnWidth, 32)) { new Label(Phrases.MatchRounds, Typography.Caption) };
        // Centres the row in the right column. Three rounds start at 192 - 1 * 96 = 96 and stand
        // at 96, 192 and 288. Four take up 3 * 96 + 80 = 368 of the column's 384, so a fifth would
        // need a smaller distance.
        var firstX = middle - (count - 1) / 2f * RoundDistance;
        for (var i = 0; i < count; i++)
        {
            // The highlight is always on the first round, as the popup comes before the match.
            var colorScheme = i == 0 ? ColorScheme.Sun : ColorScheme.Off;
            yield return new("Round", Rect.Around(firstX + i * RoundDistance, ValueY, 80, 64))
            {
                new Picture(SlabArt.Slab(colorScheme, SlabArt.Pill, 6)),
                new Label(CombinedText.Number(i + 1), colorScheme.TextStyle(FontSize.Line)),
            };
        }
    }

    private static Stagenode BuildSpeechBubble(CombinedText line) => new Stagenode("Line", Grid.Box(32, 248, 336, 184))
    {
        new ClipPlayer(Speak) { PlaysOnEnable = true },
        new Picture(SlabArt.Bubble(new(212, 48))),
        new Stagenode("Words") { new Label(line, Typography.Plain with { Color = Color.Hex(0x3A2478), Size = 38 }) { Fit = TextFit.WrapAndShrink } }.Fill(24),
    }.Turned(-3);

    /// <summary>Adds a boost to the loadout. If that isn't possible or the player has none left, offers to sell more.</summary>
    private void EquipOrOffer(BoostKind kind)
    {
        var player = CharacterManager.Player;
        // Null if the inventory has no entry for this boost. An entry alone doesn't mean that any
        // are left, which is why HasPowerupAvailable is asked below.
        var boost = player.MultiWareInventory.GetMultiWareContents<Powerup>().Find(owned => owned.ID == kind.PowerupId);
        // Empty slots are null entries in the loadout.
        var hasFreeSlot = player.Loadout.Boosts.Contains(null);
        // Tapping a boost that is already equipped doesn't remove it, but offers more of it. A
        // full loadout leads to the offer too, and nothing is replaced.
        if (boost == null || player.Loadout.IsEquipped(boost) || !hasFreeSlot)
        {
            OfferMore(kind);
            return;
        }
        // The boost takes its slot before the check for remaining ones, so it stays equipped even
        // if the player then buys nothing. Saving comes after the change so as to include it.
        InventoryManager.SetBoost(boost);
        PlayerState.ScheduleSave();
        // Boosts that have run out can be in the loadout, too.
        if (player.HasPowerupAvailable(boost)) Refresh();
        else OfferMore(kind);
    }

    private void OfferMore(BoostKind kind)
    {
        // ShowPopup is only told which popup to open, so the boost's ID and the place of the offer
        // go through the purchase service beforehand.
        BoosterPurchaseService.SetBoosterPurchaseSource(kind.Id, "saga_pre_match");
        UIService.ShowPopup(PopupMenu.BoosterPurchasePopup);
    }

    private void Explain(BoostKind kind) => Notice.Show(Content!, kind.Effect, kind.Icon);
}
