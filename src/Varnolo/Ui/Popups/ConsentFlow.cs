using Stagix;
using Varnolo.Core.Services;
using Varnolo.Settings;
using Varnolo.Tracking;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Pages;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Popups;

/// <summary>Asks whether the game may tell us how it is played. Whoever leaves without an answer has changed nothing.</summary>
public sealed partial class ConsentFlow() : BaseService(autoInitialize: false), IConsentFlow
{
    private readonly PopupBook _book = new() { BackCast = Toolkit.Pages.Backdrop.Build().Get<Animatable>() };
    private Stagenode? _popup;
    private TaskCompletionSource<bool>? _answer;

    [Injected] private partial IUserConsent Consent { get; }

    public Task<bool> Ask()
    {
        if (_popup == null) Stage.Current.Scenes.Persistent.Add(_popup = Build());
        _answer ??= new();
        _book.Popup();
        return _answer.Task;
    }

    public override void Dispose()
    {
        _popup?.Destroy();
        base.Dispose();
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    private Stagenode Build()
    {
        Stagenode frame = new PopupFrame(Phrases.ConsentTitle)
        {
            Body = [new Paragraph(Phrases.ConsentQuestion)],
            Second = new SideButton(Phrases.ConsentNo, () => Answer(false)),
            Main = new MainButton(Phrases.ConsentYes, () => Answer(true)),
            Close = () => Answer(null),
        };
        frame.Add(new Page());
        return new Stagenode("Consent") { _book.BackCast!.Node, new Stagenode("Book") { _book, new WayOut(_book, () => Answer(null)), frame }.Fill() }.Fill();
    }

    private void Answer(bool? isGiven)
    {
        if (isGiven is { } given) Consent.IsGiven = given;
        _book.Hide();
        var answer = _answer;
        _answer = null;
        answer?.SetResult(isGiven != null);
    }

    private sealed class WayOut(PopupBook book, Action leave) : Stagelet, PopupBook.BackcastHideReceiver, IBackTarget
    {
        public void OnBackcastHide() => leave();

        public bool GoBack()
        {
            if (!book.IsShowingPopup()) return false;
            leave();
            return true;
        }
    }
}
