using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Parts;

/// <summary>Shows what the player has just received.</summary>
public static class ThankYouPopup
{
    private static Action? _continue;

    /// <summary>Shows the popup. The task completes when the player continues.</summary>
    public static Task ShowPopup(params IReadOnlyList<Reward> items) => Dialog.Ask(escape: true, close =>
    {
        _continue = () => close(true);
        return new(Phrases.ThanksTitle)
        {
            Body = [new RewardSlots(items) { PopsUp = false }],
            Main = new MainButton(Phrases.ButtonContinue, _continue),
        };
    }, isHarmless: true);

    /// <summary>Closes the popup as if the player had continued.</summary>
    public static void HidePopup() => _continue?.Invoke();
}
