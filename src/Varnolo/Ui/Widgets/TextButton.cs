using Stagix;

namespace Varnolo.Ui.Widgets;

/// <summary>A button with a text, and with a sign before it where that helps.</summary>
public abstract class TextButton : PillButton
{
    private protected TextButton(PillLook look, CombinedText words, Action? clicked) : base(look)
    {
        Text = words;
        Clicked = clicked;
    }

    public CombinedText Text { get => IconLabel.Label.Phrase as CombinedText ?? CombinedText.Empty; set => IconLabel.Label.Phrase = value; }

    public Sprite? Sign { get => IconLabel.Icon.Sprite; set => IconLabel.Icon.Sprite = value; }
}

/// <summary>The green button for the main action.</summary>
public sealed class MainButton(CombinedText words, Action? clicked = null) : TextButton(PillLook.Main, words, clicked);

/// <summary>The button for all other actions.</summary>
public sealed class SideButton(CombinedText words, Action? clicked = null) : TextButton(PillLook.Side, words, clicked);
