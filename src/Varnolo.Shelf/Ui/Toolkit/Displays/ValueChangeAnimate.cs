using Stagix;
using Varnolo.Ui.Toolkit.Effects;

namespace Varnolo.Ui.Toolkit.Displays;

/// <summary>Celebrates each new text of a label on its node: with a motion, an effect, or both.</summary>
internal sealed class ValueChangeAnimate : Stagelet
{
    private string? _lastValue;

    public required Label TrackText { get; init; }
    public required Clip ValueChangeAnimation { get; init; }

    protected override void Update()
    {
        if (TrackText.Text != _lastValue) OnChange();
        _lastValue = TrackText.Text;
    }

    public void OnChange()
    {
        Node.Get<Animatable>()?.Play(ValueChangeAnimation);
        Node.Get<Effect>()?.Show();
    }
}
