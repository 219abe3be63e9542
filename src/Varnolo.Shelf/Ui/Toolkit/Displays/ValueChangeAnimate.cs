using Stagix;
using Varnolo.Ui.Toolkit.Effects;

namespace Varnolo.Ui.Toolkit.Displays;

/// <summary>Plays an animation, an effect or both on its node whenever the text of a label changes.</summary>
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
