using Stagix;
using Timer = Varnolo.Core.Timing.Timer;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>Opens the popup book on its node for a few seconds. Another tap keeps it open for longer.</summary>
public sealed class TooltipDisplay : GComponent
{
    private string? _timeoutId;

    /// <summary>How long the tooltip stays open, in seconds.</summary>
    public float ShowInterval { get; init; } = 3;

    /// <summary>For the button that opens the tooltip.</summary>
    public void OnTapDisplay()
    {
        Timer.Abort(_timeoutId);
        Node.Get<PopupBook>()?.Popup();
        _timeoutId = Timer.Run(Hide, ShowInterval);
    }

    public void Hide() => Node.Get<PopupBook>()?.Hide();
}
