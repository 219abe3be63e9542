/*
 * Shows one new boost at a time, taken from BoosterIntroService. The button and dismissing the
 * popup both run ShowNextBoost, so either way the boost counts as known. The popup then refreshes
 * for the next boost, or goes back if none is left.
 */
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Players.Powerups;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Match.PreMatch;

/// <summary>Introduces the boosts that the player has just received, one after another.</summary>
internal sealed partial class BoosterIntroPopup : FreshPopup
{
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial IBoosterIntroService BoosterIntroService { get; }
    [Injected] private partial IPowerUpsConfigProvider PowerUps { get; }

    public BoosterIntroPopup() => OnDismiss = ShowNextBoost;

    public override PopupMenu ViewType => PopupMenu.BoosterIntro;

    protected override IEnumerable<Stagenode> Build()
    {
        if (BoosterIntroService.CurrentBooster is not { } boost) yield break;
        var cost = PowerUps.GetBoostCosts()[boost.Id];
        Stagenode[] costLine = cost > 0 ? [new Paragraph(Phrases.BoostCost(cost))] : [];
        yield return new PopupFrame(boost.Title)
        {
            Hero = boost.Tile,
            Lead = [new Paragraph(Phrases.BoostNew(boost.Effect))],
            Body = [RuleDemo.RowOf(boost)],
            IsBodyApart = true,
            Foot = costLine,
            Main = new MainButton(Phrases.ButtonGotIt, ShowNextBoost),
        };
    }

    /// <summary>
    /// The boost must be marked first, because CurrentBooster is worked out afresh from what the
    /// player knows. Checked before that, it would still return the boost just shown.
    /// </summary>
    private void ShowNextBoost()
    {
        BoosterIntroService.MarkAsTaught();
        if (BoosterIntroService.CurrentBooster == null) UIService.GoBackPopup();
        else Refresh();
    }
}
