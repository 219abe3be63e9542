using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Parts;

/// <summary>Shows what the player has just got.</summary>
public static class ThankYouPopup
{
    private static Action? _goOn;

    /// <summary>Ends when the player goes on.</summary>
    public static Task ShowPopup(params IReadOnlyList<Reward> items) => Dialog.Ask(true, close => new(Phrases.ThanksTitle)
    {
        Body = [new RewardSlots(items) { PopsUp = false }],
        Main = new MainButton(Phrases.ButtonContinue, _goOn = () => close(true)),
    });

    /// <summary>Goes on in the player's place.</summary>
    public static void HidePopup() => _goOn?.Invoke();
}
