using Stagix;

namespace Varnolo.Ui.Widgets;

/// <summary>A button with a text and an optional icon before it.</summary>
public abstract class TextButton : PillButton
{
    private protected TextButton(PillLook look, CombinedText text, Action? clicked) : base(look)
    {
        Text = text;
        Clicked = clicked;
    }

    public CombinedText Text { get => IconLabel.Label.Phrase as CombinedText ?? CombinedText.Empty; set => IconLabel.Label.Phrase = value; }

    public Sprite? Icon { get => IconLabel.Icon.Sprite; set => IconLabel.Icon.Sprite = value; }
}

/// <summary>The green button for the main action.</summary>
public sealed class MainButton(CombinedText text, Action? clicked = null) : TextButton(PillLook.Main, text, clicked);

/// <summary>The button for all other actions.</summary>
public sealed class SideButton(CombinedText text, Action? clicked = null) : TextButton(PillLook.Side, text, clicked);
