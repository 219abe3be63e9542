/*
 * Shows one rule per tab, with a text and a demo board. Opening the popup selects the first tab,
 * and each change of tab calls Show with its index. Show looks up the level that unlocks the rule,
 * compares it with the player's next level, and then fills in the text and switches the board on
 * or off.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Match.Session.Levels;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Popups;

/// <summary>The rules that the player has met, each played on a small board. Those to come are named and no more.</summary>
public sealed partial class HowToPlayPopup : View, IView<PopupMenu>
{
    /// <summary>
    /// A tab's index is an index into this array, so the order here is the order of the tabs. The
    /// keys must match those of the unlock sets and the slides.
    /// </summary>
    private static readonly (string Key, CombinedText Name)[] Rules = [("Sow", Phrases.RulesSow), ("ExtraTurn", Phrases.RulesAgain), ("Capture", Phrases.RulesCapture)];

    private readonly TabRow _tabs = new([.. Rules.Select(static rule => rule.Name)]);
    private readonly RuleDemo _demo = new();
    private readonly Stagenode _board;
    private readonly Label _text = new(Words.Text) { Fit = TextFit.WrapAndShrink };

    [Injected] private partial IBoardRulesUnlockConfigDataProvider BoardRules { get; }
    [Injected] private partial IBoardRulesSlidesConfigDataProvider Slides { get; }
    [Injected] private partial INextLevelProvider NextLevelProvider { get; }
    [Injected] private partial UIService UIService { get; }

    public HowToPlayPopup()
    {
        _tabs.Changed = Show;
        _board = new Stagenode("Board", Rect.Around(0, 0, RuleDemo.Size.X, RuleDemo.Size.Y)) { _demo };
        WayOut = Close;
        Content = new PopupFrame(Phrases.SettingsHowToPlay)
        {
            Body =
            [
                _tabs.In(Rect.Around(0, 0, PopupFrame.Room, 104)),
                new("Rule", Rect.Around(0, 0, PopupFrame.Room, RuleDemo.Size.Y + 24)) { _board },
                new("Words", Rect.Around(0, 0, PopupFrame.Room, 250)) { _text },
            ],
            Main = new MainButton(Phrases.ButtonGotIt, Close),
            Close = Close,
        };
    }

    public PopupMenu ViewType => PopupMenu.HowToPlay;

    protected override void EnableView()
    {
        _tabs.Open = 0;
        // Called even if the first tab was already open, because the player's next level may have
        // changed since the last opening.
        Show(0);
        base.EnableView();
    }

    private void Show(int tab)
    {
        var rule = Rules[tab].Key;
        // A rule without an unlock set or a level counts as unlocked from level 1. For a rule of
        // level 5, a next level of 4 shows it as still to come, and 5 shows it as known.
        var level = BoardRules.GetAllRuleUnlockSetsOfTypeLevel().Find(set => set.Key == rule)?.UnlockCriteria?.Level ?? 1;
        var isKnown = NextLevelProvider.NextLevel >= level;
        // A rule still to come names its level, a known one lists the body of each slide on its
        // own line, and a known one without slides has no text.
        _text.Says = !isKnown ? Phrases.RulesLater(level)
            : Slides.GetSlides(rule, out var deck) ? CombinedText.Lines([.. deck.Slides.Select(static slide => CombinedText.FromTable(slide.Body))]) : null;

        // Off and on again, it begins from the start.
        _board.Active = false;
        // Set while the board is off, so that the demo comes on with the new rule. For a rule
        // still to come, the board stays off.
        _demo.Rule = rule;
        _board.Active = isKnown;
    }

    private void Close() => UIService.GoBackPopup();
}
