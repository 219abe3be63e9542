/*
 * Puts an icon and a text into the picture and label supplied at creation, replacing both on each
 * call.
 */
using Stagix;

namespace Varnolo.Ui.Match;

/// <summary>Shows the effect of a player's stone.</summary>
public sealed class PlayerBuffDisplay : Stagelet
{
    public required Picture BuffIcon { get; init; }
    public required Label BuffDescription { get; init; }

    public void DisplayBuff(Sprite? icon, CombinedText description)
    {
        BuffIcon.Sprite = icon;
        BuffDescription.Phrase = description;
    }
}
