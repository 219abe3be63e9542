/*
 * Puts a consent step in front of an action. Display stores the action, opens the first tab and
 * shows the popup; Accept is what runs the action, so a caller must put everything that depends on
 * consent into it. Both tabs share one label and one scroll view, and Open swaps the text in them.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Languages;
using Varnolo.LiveOps.Consent;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Pages;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Popups;

/// <summary>Lets the player read how we treat his data, and under which terms he plays, and agree to both.</summary>
internal sealed partial class TermsAgreementDisplay : PopupDisplay
{
    private const float TextHeight = 860;

    /// <summary>
    /// In the order of the tabs in _tabs, because Open uses the tab's index to pick the text: 0 is
    /// privacy, 1 is the terms.
    /// </summary>
    private static readonly string[] Texts = ["Legal/Privacy", "Legal/Terms"];

    private readonly TabRow _tabs = new(Phrases.TermsPrivacy, Phrases.TermsTerms);
    private readonly Label _content = new(Words.Text) { Fit = TextFit.Wrap, Align = TextAlign.Left };
    private readonly ScrollView _view;
    private Action? _callback;

    [Injected] private partial IATTPromptService? Prompt { get; }

    private TermsAgreementDisplay()
    {
        // Set here because a field initializer can't refer to other instance members; the same
        // goes for the scroll view, which contains _content.
        _tabs.Changed = Open;
        _view = new()
        {
            Content = new("Text", Rect.Around(0, 0, PopupFrame.Room, 0))
            {
                new VerticalGroup { Padding = new(Grid.Gap) },
                new Stagenode("Words", Rect.Around(0, 0, PopupFrame.Room - 2 * Grid.Gap, 0)) { _content },
            },
        };
    }

    /// <summary>The popup in a book of its own; call <see cref="Display(Action)"/> to open it.</summary>
    public static Stagenode Build()
    {
        var display = new TermsAgreementDisplay();
        var backdrop = Toolkit.Pages.Backdrop.Build();
        return new Stagenode("Terms agreement")
        {
            backdrop,
            new Stagenode("Book") { new PopupBook { BackCast = backdrop.Get<Animatable>() }, display, display.BuildPage() }.Fill(),
        }.Fill();
    }

    /// <param name="accepted">What follows when the player agrees.</param>
    public void Display(Action accepted)
    {
        _callback = accepted;
        _tabs.Open = 0;
        // Called directly, so the first text is loaded and its scroll position reset even if
        // setting the tab to the value it already has raises no change.
        Open(0);
        Display();
        Prompt?.CreateViewOpenedTrackingEvent("native_tos_popup");
    }

    private Stagenode BuildPage()
    {
        Stagenode frame = new PopupFrame(Phrases.TermsTitle)
        {
            Body =
            [
                _tabs.In(Rect.Around(0, 0, PopupFrame.Room, 104)),
                new("Reading", Rect.Around(0, 0, PopupFrame.Room, TextHeight)) { new Picture(SlabArt.Socket), new Mask { Corner = 40 }, _view, _view.Content },
            ],
            Main = new MainButton(Phrases.TermsAgree, Accept),
        };
        frame.Add(new Page());
        return frame;
    }

    private void Open(int tab)
    {
        _content.Says = new LegalText(Texts[tab]);
        _view.NormalizedPosition = new(0, 1);
    }

    private void Accept()
    {
        // Prompt may be null, and then only the tracking is left out.
        Prompt?.CreateTOSUserResponseTrackingEvent();
        _callback?.Invoke();
        Close();
    }
}
