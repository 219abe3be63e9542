/*
 * Builds two popups around a win streak: one that invites to it or shows its progress, and one
 * that hands out its reward. Each yields its frame from `Build`, or nothing when the service finds
 * no offer or the save data has no outstanding reward. In the first, whether a streak is active
 * decides the button's label, its action and what gets recorded; in the second, `Take` grants what
 * `Build` has displayed.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Chests;
using Varnolo.LiveOps;
using Varnolo.LiveOps.Streaks;
using Varnolo.Match.Session;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Events;

/// <summary>Invites the player to a win streak or, if they already take part, shows their progress.</summary>
internal sealed partial class StreakFusionPopUpView() : InvitationPopup(LiveEventType.StreakFusion)
{
    [Injected] private partial IStreakFusionService Streaks { get; }

    public override PopupMenu ViewType => PopupMenu.StreakFusionMain;

    protected override IEnumerable<Stagenode> Build()
    {
        // The pattern fails on null, so without an offer the sequence ends before anything is
        // reported or set.
        if (Streaks.FindOffer() is not var (offer, end)) yield break;
        var running = Streaks.Active;
        // A running streak is reported here, but an invitation isn't: its report follows in
        // `Activate`, once the player has joined.
        if (running != null) Streaks.ReportShown(isOpenedByPlayer: true);
        else Invitation = offer.VariantID;
        yield return Build(
            offer,
            [.. offer.ChestIds.Select(Rewards.Find)],
            Sprites.Resource,
            current: running?.CurrentStreak,
            end,
            mainAction: running == null ? Join : Leave,
            close: Leave,
            ended: () => GameEvent.PopupTimerExpired(ViewType));
    }

    /// <param name="current">The number of wins so far. Null for an invitation.</param>
    internal static PopupFrame Build(
        StreakFusionOfferData offer, IReadOnlyList<Chest> chests, SpriteRepository? sprites, int? current, DateTime end,
        Action mainAction, Action close, Action ended)
    {
        // Null and 0 draw the same empty bar but differ at the button: null gives the offer's own
        // text, while 0, a streak without a win yet, gives `ButtonGotIt`. Callers must therefore
        // pass null only for an invitation, with a matching `mainAction`.
        var texts = offer.StreakFusionViewData;
        return new(CombinedText.FromTable(texts.Title))
        {
            ColorScheme = EventLook.GetColorScheme(texts),
            Hero = TreasureArt.Flame,
            Body =
            [
                .. EventLook.BuildLines(
                    CombinedText.FromTable(texts.SubTitle),
                    EventLook.Write(texts.InstructionText1, offer.StreakGoal),
                    CombinedText.FromTable(texts.InstructionText2),
                    CombinedText.FromTable(texts.InstructionText3)),
                StreakFusionInfoPanel.BuildBar(offer.StreakGoal, current ?? 0),
                new RewardSlots([.. offer.RewardItems.Select(item => PrizeFace.GetReward(item, sprites)), .. EventLook.Describe(chests, sprites)]),
            ],
            Foot = [EventLook.BuildClock(end, ended, texts.TimerText)],
            Main = new MainButton(current == null ? CombinedText.FromTable(texts.ButtonText) : Phrases.ButtonGotIt, mainAction),
            Close = close,
        };
    }

    /// <summary>
    /// Leaves only if `TryBegin` returns true; otherwise the popup stays open.
    /// </summary>
    private void Join()
    {
        if (TryBegin(Activate)) Leave();
    }

    private void Activate()
    {
        Streaks.ActivateStreakFusion();
        Streaks.ReportShown(isOpenedByPlayer: false);
    }
}

/// <summary>Gives the reward for a completed streak.</summary>
internal sealed partial class StreakFusionRewardsPopUpView : EventRewardPopup
{
    [Injected] private partial IStreakFusionSaveDataProvider SaveData { get; }

    public override PopupMenu ViewType => PopupMenu.StreakFusionReward;

    protected override IEnumerable<Stagenode> Build()
    {
        if (!SaveData.HasOutstandingReward(out var reward)) yield break;
        var chestContents = EventLook.Describe(reward.ChestIds.Select(FindChest), Sprites);
        // The goal is passed as the progress too, so a goal of 5 is drawn as 5 of 5.
        var fullBar = StreakFusionInfoPanel.BuildBar(reward.StreakGoal, reward.StreakGoal);
        yield return Build(
            Phrases.StreakReward,
            TreasureArt.Flame,
            EventLook.GetColorScheme(OfferBackGroundColor.Red),
            story: [fullBar],
            rewards: [.. reward.RewardItems.Select(GetReward), .. chestContents],
            Claim);
    }

    /// <summary>
    /// The grant is made here, apart from `Build`, which only reads the reward to display it.
    /// </summary>
    protected override IReadOnlyList<PaidChest> Take() => SaveData.GrantReward();
}
