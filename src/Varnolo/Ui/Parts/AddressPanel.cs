/*
 * Builds a popup frame with the given texts, the address in a box below them, and two buttons: one
 * copies the address, the other runs the caller's close action.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Parts;

/// <summary>Shows the address of a page or file that the game can't open itself. The player can copy it.</summary>
internal static class AddressPanel
{
    public static PopupFrame Build(CombinedText title, Sprite icon, string address, Action close, params IEnumerable<CombinedText> texts)
    {
        var copy = new SideButton(Phrases.ButtonCopy) { Icon = MenuIcons.Paper };
        // Assigned after construction because the handler changes the button's own caption. The
        // caption then stays on the copied text, and further taps copy the address again.
        copy.Clicked = () =>
        {
            Stage.Current.Input.Clipboard.Text = address;
            copy.Text = Phrases.ButtonCopied;
        };
        // The label shrinks a long address to fit, but the clipboard gets the full string.
        return new(title)
        {
            Hero = icon,
            Body =
            [
                .. texts.Select(static text => (Stagenode)new Paragraph(text)),
                new("Address", Rect.Around(0, 0, PopupFrame.ContentWidth, 96))
                {
                    new Picture(SlabArt.Socket),
                    new Stagenode("Words") { new Label(CombinedText.Untranslated(address), Typography.Plain) { Fit = TextFit.Shrink } }.Fill(24),
                },
            ],
            Second = copy,
            Main = new MainButton(Phrases.ButtonOk, close),
        };
    }
}
