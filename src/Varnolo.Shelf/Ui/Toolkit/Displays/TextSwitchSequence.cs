using System.Collections;
using Stagix;

namespace Varnolo.Ui.Toolkit.Displays;

/// <summary>Shows several texts in turn, in the first label on or below its node.</summary>
internal sealed class TextSwitchSequence : Stagelet
{
    /// <summary>The text to show next.</summary>
    private int _index;

    public float Interval { get; set; } = 1;
    public required IReadOnlyList<CombinedText> Texts { get; init; }

    protected override void OnEnable() => StartRoutine(Switch());

    protected override void OnDisable() => StopRoutines();

    private IEnumerator Switch()
    {
        var label = Node.GetBelow<Label>(onlyActive: false);
        while (label != null && Texts.Count > 0)
        {
            yield return Wait.Seconds(Interval);
            label.Phrase = Texts[_index];
            _index = (_index + 1) % Texts.Count;
        }
    }
}
