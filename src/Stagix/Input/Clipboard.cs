namespace Stagix;

/// <summary>Holds the text that was copied last. Without a window, it isn't shared with other programs.</summary>
public class Clipboard
{
    public virtual string Text { get; set; } = "";
}
