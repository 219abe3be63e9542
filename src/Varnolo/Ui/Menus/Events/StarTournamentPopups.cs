/*
 * Takes the player through a star tournament with three popups: an invitation, an explanation and
 * a reward. Each instance Build asks IStarTournamentService for its data and yields nothing if
 * there is none, so that the base class closes the popup; otherwise it passes the data to a static
 * Build that lays out the frame. Joining activates the tournament and claiming grants the reward.
 * Both go through guards in the base classes, so repeated taps have no effect.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Chests;
using Varnolo.LiveOps;
using Varnolo.LiveOps.Tournaments;
using Varnolo.Match.Session;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Events;

/// <summary>Invites the player to a star tournament.</summary>
internal sealed partial class StarTournamentStartPopUpView() : InvitationPopup(LiveEventType.StarTournament)
{
    [Injected] private partial IStarTournamentService Tournaments { get; }

    public override PopupMenu ViewType => PopupMenu.StarTournamentStart;

    protected override IEnumerable<Stagenode> Build()
    {
        // The pattern fails on null, so without an offer the popup stays empty. Invitation is then
        // still null, and leaving doesn't update the cooldown.
        if (Tournaments.FindOffer() is not var (offer, end)) yield break;
        // From here on, closing the popup in any way makes BeginLeaving update the cooldown for
        // this variant.
        Invitation = offer.VariantID;
        var firstPrize = Rewards.Find(offer.GetReward(1)?.ChestId ?? "");
        yield return Build(
            offer,
            firstPrize,
            Sprites.Resource,
            end,
            join: Join,
            close: Leave,
            help: () => UIService.ShowPopup(PopupMenu.StarTournamentInfo),
            ended: () => GameEvent.PopupTimerExpired(ViewType));
    }

    internal static PopupFrame Build(
        StarTournamentOfferData offer, Chest firstPrize, SpriteRepository? sprites, DateTime end, Action join, Action close, Action help, Action ended)
    {
        var texts = offer.StarTournamentViewData;
        return new(CombinedText.FromTable(texts.Title))
        {
            ColorScheme = EventLook.GetColorScheme(texts),
            Hero = TreasureArt.Cup,
            Body =
            [
                .. EventLook.BuildLines(EventLook.Write(texts.SubTitle, offer.StarsToEnter), CombinedText.FromTable(texts.StartPanelBody)),
                EventLook.BuildPrizeLine(Phrases.TournamentFirstPrize),
                new RewardSlots([.. EventLook.Describe([firstPrize], sprites)]),
            ],
            Foot = [EventLook.BuildClock(end, ended, texts.TimeLeftText)],
            Main = new MainButton(CombinedText.FromTable(texts.StartPanelButtonText), join),
            Close = close,
            Help = help,
        };
    }

    private void Join()
    {
        // TryBegin returns true for the first tap even if activation throws an
        // InvalidOperationException, so the player isn't stuck here. It returns false for later
        // taps, which would otherwise go back a second time and could close another popup.
        if (TryBegin(Tournaments.ActivateStarTournament)) UIService.GoBackPopup();
    }
}

/// <summary>Explains the star tournament.</summary>
internal sealed partial class StarTournamentInfoPopUpView : EventPopup
{
    [Injected] private partial IStarTournamentService Tournaments { get; }
    [Injected] private partial IStarTournamentSaveDataProvider SaveData { get; }

    public override PopupMenu ViewType => PopupMenu.StarTournamentInfo;

    /// <summary>
    /// Counts the view before Build runs, so it counts even if there is no offer to explain.
    /// </summary>
    protected override void EnableView()
    {
        SaveData.IncrementInfoPopupViewCount();
        base.EnableView();
    }

    protected override IEnumerable<Stagenode> Build()
    {
        if (Tournaments.FindOffer() is not var (offer, _)) yield break;
        // Before the player has joined, there is no active tournament and the bar starts at 0. The
        // static Build caps the count: with 20 stars to enter and 35 collected, the bar shows 20
        // of 20.
        var stars = SaveData.HasActiveTournament(out var active) ? active.PlayerStarCount : 0;
        yield return Build(offer, stars, Tournaments.CountsAllStars, close: Leave);
    }

    internal static PopupFrame Build(StarTournamentOfferData offer, int stars, bool countsAllStars, Action close) =>
        new(CombinedText.FromTable(offer.StarTournamentViewData.Title))
    {
        ColorScheme = EventLook.GetColorScheme(offer.StarTournamentViewData),
        Hero = TreasureArt.Cup,
        Body =
        [
            new PictureLine(TreasureArt.Star, countsAllStars ? Phrases.TournamentHelpAllStars : Phrases.TournamentHelpStars),
            new PictureLine(MenuIcons.Friends, Phrases.TournamentHelpEnter(offer.StarsToEnter)),
            new PictureLine(ChestArt.Closed(ChestLook.Star), Phrases.TournamentHelpPrize),
            new ProgressBar(offer.StarsToEnter, Math.Min(stars, offer.StarsToEnter), TreasureArt.Star),
        ],
        Main = new MainButton(Phrases.ButtonGotIt, close),
        Close = close,
    };
}

/// <summary>Gives the player the reward for their position in a finished tournament.</summary>
internal sealed partial class StarTournamentRewardPopUpView : EventRewardPopup
{
    [Injected] private partial IStarTournamentService Tournaments { get; }

    public override PopupMenu ViewType => PopupMenu.StarTournamentReward;

    protected override IEnumerable<Stagenode> Build()
    {
        if (Tournaments.FindOutstandingReward() is not { } reward) yield break;
        // A missing list counts as empty, and OfType drops the items for which ToRewardItem
        // returns null. The query runs only when the rewards are gathered for the frame below,
        // where the items come before the chest contents.
        var items = (reward.RewardItems ?? []).Select(static item => item.ToRewardItem()).OfType<Players.Wallets.RewardItem>();
        var chestContents = EventLook.Describe([FindChest(reward.ChestId)], Sprites);
        yield return Build(reward.FinalPosition, [.. items.Select(GetReward), .. chestContents], Claim);
    }

    internal static PopupFrame Build(int position, IReadOnlyList<Reward> rewards, Action claim)
    {
        var place = new Stagenode("Place", Rect.Around(0, 0, PopupFrame.ContentWidth, 160))
        {
            new Label(Phrases.TournamentPlace(position).ToUpper(), Typography.Bold(FontSize.Prize)) { Fit = TextFit.Shrink },
        };
        return Build(Phrases.TournamentOver, TreasureArt.Cup, EventLook.GetColorScheme(OfferBackGroundColor.Blue), [place], rewards, claim);
    }

    /// <summary>
    /// Claim calls this at most once each time the popup is enabled, also when the player dismisses
    /// the popup. It then goes back and opens the returned chests.
    /// </summary>
    protected override IReadOnlyList<PaidChest> Take() => Tournaments.GrantReward();
}
