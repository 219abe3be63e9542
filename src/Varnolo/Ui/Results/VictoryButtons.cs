using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Menus;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results;

/// <summary>The buttons below a won level: one pair while the meter multiplies the gems, and another to go to the next level.</summary>
internal sealed class VictoryButtons
{
    // The player stops the meter and watches an advert for the multiplied gems, or claims them as they are.
    private readonly PriceButton _stopButton, _claimButton;
    private readonly Group _claimGroup = new();

    // The player goes to the next level, or watches an advert for more gems first.
    private readonly MainButton _nextButton;
    private readonly SideButton _moreButton;

    private readonly ClipPlayer _arrival = new();

    public VictoryButtons(Action stopMeter, Action goOn, Action getMore)
    {
        _stopButton = new(Price.Gems(0), stopMeter, isMain: true) { Purpose = Phrases.EventClaim };
        _claimButton = new(Price.Gems(0), goOn) { Purpose = Phrases.EventClaim };
        _nextButton = new(Phrases.ButtonNext, goOn);
        _moreButton = new(CombinedText.Empty, getMore) { Icon = MenuIcons.Film };

        // Only one of the two pairs is visible at a time, so they share their places. The stop button is wider, because it has two icons.
        var mainPlace = Rect.Around(0, 0, ResultPanel.Main.Width, ResultPanel.Main.Height);
        var sidePlace = Rect.Around(0, -160, 360, 88);
        Node = new("Buttons", ResultPanel.Main)
        {
            _arrival,
            _stopButton.In(Rect.Around(0, 0, 660, ResultPanel.Main.Height)), _claimButton.In(sidePlace),
            _nextButton.In(mainPlace), _moreButton.In(sidePlace),
        };
        _claimButton.Node.Add(_claimGroup);
    }

    public Stagenode Node { get; }

    public Stagenode NextButton => _nextButton.Node;

    /// <summary>Shows the buttons for the meter.</summary>
    /// <param name="gems">What the player gets without an advert.</param>
    public void ShowForMeter(int gems)
    {
        _claimButton.Price = Price.Gems(gems);
        Show(_stopButton, _claimButton);
    }

    /// <summary>Updates what the player would get for stopping the meter now.</summary>
    /// <param name="hasAdvert">
    /// Whether an advert is available. The button says so even while the needle is on x1, where it shows none: the needle moves on too fast for players who
    /// want free gems.
    /// </param>
    public void UpdateForMeter(int gems, bool hasAdvert)
    {
        _stopButton.Price = Price.Gems(gems);
        _stopButton.HasAdvert = hasAdvert;
        // Without adverts, both buttons pay the same. Hide the claim button, but let it accept the tap of a player who was about to press it.
        _claimGroup.Alpha = hasAdvert ? 1 : 0;
    }

    /// <summary>Shows the buttons that lead to the next level.</summary>
    /// <param name="extraGems">What the player gets for watching an advert first. 0 if they can't.</param>
    public void ShowNext(int extraGems)
    {
        _moreButton.Text = Phrases.VictoryMore(extraGems);
        Show(_nextButton, extraGems > 0 ? _moreButton : null);
    }

    private void Show(PillButton main, PillButton? side)
    {
        foreach (var button in (PillButton[])[_stopButton, _claimButton, _nextButton, _moreButton])
            button.Node.Active = button == main || button == side;
        ResultPanel.Appear(Node, _arrival, wiggles: main == _nextButton);
    }
}
