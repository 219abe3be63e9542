using Stagix;

namespace Varnolo.Ui.Widgets;

/// <summary>A text with its style.</summary>
internal sealed record Phrase(CombinedText Text, TextStyle Style);
