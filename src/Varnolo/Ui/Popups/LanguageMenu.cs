/*
 * Builds a grid of language buttons from the available locales, two to a row. Each button adds its
 * check mark to a shared list while it is built. A tap changes the locale and then goes through
 * that list, so that the mark moves without rebuilding the popup.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Languages;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Popups;

/// <summary>
/// Lists the game's languages, each in its own script. If this device has no font for a language, its name is grey and in English. Choosing a language changes
/// all visible texts, and the popup stays open.
/// </summary>
internal sealed partial class LanguageMenu : FreshPopup
{
    private const int Columns = 2;
    private const float RowHeight = 112;

    /// <summary>
    /// Filled by BuildSocket and read by ShowChosen. It must hold just the marks of the current
    /// content.
    /// </summary>
    private readonly List<(Locale Locale, Stagenode Check)> _checks = [];

    [Injected] private partial LocalizationService LocalizationService { get; }
    [Injected] private partial UIService UIService { get; }

    public LanguageMenu() => OnDismiss = Close;

    public override PopupMenu ViewType => PopupMenu.Language;

    protected override IEnumerable<Stagenode> Build() => Build(LocalizationService.AvailableLocales, locale => LocalizationService.ChangeLocale(locale.Code));

    /// <summary>
    /// Takes the locales and the reaction to a choice as arguments, so this overload doesn't use
    /// the localization service itself. Five locales make three rows, the last with a single
    /// button.
    /// </summary>
    internal Stagenode[] Build(IReadOnlyList<Locale> locales, Action<Locale> choose)
    {
        // Without this, a second build would add its marks to those of the content before it.
        _checks.Clear();
        var languages = new Stagenode("Languages")
        {
            new ColumnGroup { Spacing = Grid.Gap, Gap = Grid.Gap },
            new RtlLayout(),
            locales.Chunk(Columns).Select(row => BuildRow(row, choose)),
        };
        // Comes after the rows, because the marks are only in the list once their buttons are
        // built.
        ShowChosen();
        return [new PopupFrame(Phrases.LanguageTitle) { Body = [languages], Close = Close }];
    }

    private Stagenode BuildRow(Locale[] locales, Action<Locale> choose) => new("Row", Rect.Around(0, 0, PopupFrame.ContentWidth, RowHeight))
    {
        locales.Select((locale, column) => BuildSocket(locale, column, choose)),
        new RtlLayout(),
    };

    /// <summary>Builds the button for a language.</summary>
    private Stagenode BuildSocket(Locale locale, int column, Action<Locale> choose)
    {
        // The columns and the gap between them together fill the content width.
        const float width = (PopupFrame.ContentWidth - Grid.Gap) / Columns;
        // Offsets from the middle of the row: with two columns the factors are -0.5 and 0.5. They
        // depend on the column and not on the row's length, so a lone last button stays in the
        // first column.
        var x = (column - (Columns - 1) / 2f) * (width + Grid.Gap);
        var check = BuildCheck(right: width / 2, top: RowHeight / 2);
        _checks.Add((locale, check));
        // Decides three things below: whether the button reacts, which name it shows and how
        // strong its colour is.
        var canBeWritten = locale.CanBeWritten;
        return new Stagenode(locale.Name, Rect.Around(x, 0, width, RowHeight))
        {
            new Picture(SlabArt.Socket),
            new Button(() =>
            {
                choose(locale);
                // Must follow the choice, because it reads the locale then in use.
                ShowChosen();
            }) { IsInteractable = canBeWritten },
            new Stagenode("Name")
            {
                new Label(CombinedText.Untranslated(canBeWritten ? locale.NativeName : locale.Name), Typography.Plain)
                {
                    Fit = TextFit.Shrink,
                    Color = canBeWritten ? Color.White : new(1, 1, 1, .4f),
                },
            }.Fill(24),
            check,
        };
    }

    /// <summary>Builds the sign that marks the chosen language, on the corner of its button.</summary>
    private static Stagenode BuildCheck(float right, float top) => new("Check", Rect.Around(right - 24, top - 24, 64, 64))
    {
        new Picture(SlabArt.Slab(ColorScheme.Player, SlabArt.Pill, 6)),
        new Stagenode("Sign") { new Picture(IconArt.Check) }.Fill(10),
    };

    private void ShowChosen()
    {
        // Compares with the translator's locale and not with the tapped button, so the mark shows
        // the language actually in effect.
        foreach (var (locale, check) in _checks) check.Active = locale == Translator.Locale;
    }

    private void Close() => UIService.GoBackPopup();
}
