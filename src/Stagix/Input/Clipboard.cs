namespace Stagix;

/// <summary>Text to copy and paste. Without a window it stays within the stage.</summary>
public class Clipboard
{
    public virtual string Text { get; set; } = "";
}
