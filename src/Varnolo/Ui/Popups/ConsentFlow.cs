using Varnolo.Core.Services;
using Varnolo.Settings;
using Varnolo.Tracking;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Popups;

/// <summary>Asks for permission to report how the player uses the game. Closing the question without an answer changes nothing.</summary>
internal sealed partial class ConsentFlow() : BaseService(autoInitialize: false), IConsentFlow
{
    private Task<bool>? _question;

    [Injected] private partial IUserConsent Consent { get; }

    public Task<bool> Ask()
    {
        // If the question is already open, wait for its answer instead of asking twice.
        if (_question == null || _question.IsCompleted) _question = AskOnce();
        return _question;
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    private async Task<bool> AskOnce()
    {
        var answer = await Dialog.Ask<bool?>(escape: null, answer => new PopupFrame(Phrases.ConsentTitle)
        {
            Body = [new Paragraph(Phrases.ConsentQuestion)],
            Second = new SideButton(Phrases.ConsentNo, () => answer(false)),
            Main = new MainButton(Phrases.ConsentYes, () => answer(true)),
            Close = () => answer(null),
        });
        if (answer is { } isGiven) Consent.IsGiven = isGiven;
        return answer != null;
    }
}
