using Stagix;

namespace Varnolo.Ui.Toolkit.Utilities;

/// <summary>Shows lines of text in a label, for experiments. It has nothing to do with the log.</summary>
public sealed class Print(Label text) : Stagelet
{
    private static Print? _instance;

    public static void Log(string message)
    {
        if (_instance is { IsDestroyed: false, Node.ActiveInTree: true } print) print.Write(message);
    }

    protected override void Awake() => _instance = this;

    private void Write(string message) => text.Phrase = CombinedText.Untranslated($"{text.Text}\n{message}");
}
