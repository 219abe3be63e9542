using Stagix;
using Varnolo.Art;
using Varnolo.Core;
using Varnolo.Core.Services;
using Varnolo.Economy.StandIns;
using Varnolo.Languages;
using Varnolo.Players;
using Varnolo.Settings;
using Varnolo.Tracking;
using Varnolo.Ui.Menus;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Popups;

/// <summary>The settings, with buttons for the rules, the legal texts and contacting the developers.</summary>
internal sealed partial class SettingsPopup : View, IView<PopupMenu>
{
    /// <summary>The first level at which players can change their name. The map is unlocked then, and they only meet others from there.</summary>
    private const int NameUnlockLevel = 7;

    private const int MaxIdLineLength = 40;
    private const float RowHeight = 112, RowInset = 32, IconSize = 64;

    /// <summary>How long a change to or from full screen may take, in seconds.</summary>
    private const float FullScreenDelay = 2;

    /// <summary>The file with the licences of third-party components. Only packages contain it, because it describes their contents.</summary>
    private static readonly string Notices = Path.Combine(AppContext.BaseDirectory, "notices.txt");

    private static readonly Rect ButtonArea = Rect.Around(0, 0, 540, 2 * FontSize.Line);

    private readonly Switch _sfx = new(), _music = new(), _vibration = new(), _fullScreen = new(), _testStore = new();
    private readonly Stagenode _privacyNode, _languageNode, _vibrationRow, _testStoreRow, _licencesNode;
    private readonly SideButton _languageButton;
    private readonly Label _info = new(CombinedText.Empty, Typography.Caption) { Fit = TextFit.Shrink },
        _name = new(CombinedText.Empty, Typography.Plain) { Align = TextAlign.Left, Fit = TextFit.Shrink };

    [Injected] private partial GameSettings GameSettings { get; }
    [Injected] private partial EMailManager Mail { get; }
    [Injected] private partial IUserConsent Consent { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial LocalizationService LocalizationService { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial StandInAnswers Answers { get; }

    /// <summary>From this time on, the switch for full screen follows the window again.</summary>
    private double _nextWindowCheck;

    public SettingsPopup()
    {
        OnDismiss = ClosePopup;
        _sfx.Changed = isOn => Apply(GameSettings.SetSFX, isOn);
        _music.Changed = isOn => Apply(GameSettings.SetMusic, isOn);
        _vibration.Changed = isOn => Apply(GameSettings.SetVibration, isOn);
        _fullScreen.Changed = SetFullScreen;
        _testStore.Changed = isOn => Answers.HasTestStore = isOn;

        _privacyNode = new SideButton(Phrases.ConsentTitle, ToggleGDPR) { Icon = MenuIcons.Shield }.In(ButtonArea);
        _languageButton = new(CombinedText.Empty, () => UIService.ShowPopup(PopupMenu.Language)) { Icon = MenuIcons.Globe };
        _languageNode = _languageButton.In(ButtonArea);
        _licencesNode = new SideButton(Phrases.SettingsLicences, static () => Stage.Current.OpenText(Notices)) { Icon = MenuIcons.Paper }.In(ButtonArea);
        _vibrationRow = BuildRow(MenuIcons.Vibration, Phrases.SettingsVibration, _vibration);
        _testStoreRow = BuildRow(MenuIcons.Shop, Phrases.SettingsTestStore, _testStore);

        Content = new PopupFrame(Phrases.SettingsTitle)
        {
            Body =
            [
                BuildRows(),
                _languageNode,
                _privacyNode,
                // HowToPlayButton handles the taps on this button.
                new Stagenode("Rules", ButtonArea) { new SideButton(Phrases.SettingsHowToPlay) { Icon = MenuIcons.Mystery }, new HowToPlayButton() },
                new SideButton(Phrases.TermsTitle, static () => LegalPages.Show()) { Icon = MenuIcons.Paper }.In(ButtonArea),
                _licencesNode,
                .. BuildContactButton(),
                .. BuildPages(),
                new Stagenode("Info", Rect.Around(0, 0, PopupFrame.ContentWidth, 88)) { _info, new Button(OnTapPlayerID) },
            ],
            Close = ClosePopup,
        };
    }

    public PopupMenu ViewType => PopupMenu.SettingsPopup;

    public static Stagenode Build()
    {
        var popup = new SettingsPopup();
        return new("Settings") { new ClipPlayer(), popup, popup.Content! };
    }

    protected override void EnableView()
    {
        Show(
            hasSounds: GameSettings.Sfx, hasMusic: GameSettings.Music, vibrates: GameSettings.Vibration, hasTestStore: Answers.HasTestStore,
            CharacterManager.Player.PlayerId, CharacterManager.Player.Username);
        // Hide rows that have no use on this device or in this build.
        _vibrationRow.Active = GameSettings.Haptics.CanVibrate;
        _testStoreRow.Active = TesterBuild.IsOn;
        _licencesNode.Active = File.Exists(Notices);
        _privacyNode.Active = Consent.IsGdprRegion;
        _languageNode.Active = LocalizationService.AvailableLocales.Count > 1;
        FollowWindow();
        base.EnableView();
    }

    protected override void UpdateView()
    {
        if (Stage.Clock.UnscaledTime >= _nextWindowCheck) FollowWindow();
    }

    /// <summary>
    /// Requests full screen or a window. The switch only follows the window again after a moment, because the change takes time and some desktops don't allow
    /// it.
    /// </summary>
    private void SetFullScreen(bool isOn)
    {
        Stage.Window.FillsScreen = isOn;
        _nextWindowCheck = Stage.Clock.UnscaledTime + FullScreenDelay;
    }

    /// <summary>Updates the switch to the window's state, because the player can also change it with a key.</summary>
    private void FollowWindow() => _fullScreen.IsOn = Stage.Window.FillsScreen;

    internal void Show(bool hasSounds, bool hasMusic, bool vibrates, bool hasTestStore, string playerId, string username = "")
    {
        _sfx.IsOn = hasSounds;
        _music.IsOn = hasMusic;
        _vibration.IsOn = vibrates;
        _testStore.IsOn = hasTestStore;
        _languageButton.Text = Phrases.LanguageName;
        _name.Phrase = username.Length > 0 ? CombinedText.Untranslated(username) : Phrases.SettingsName;
        // Split long IDs into two lines.
        _info.Phrase = Describe(playerId.Length > MaxIdLineLength ? playerId.Insert(playerId.Length / 2, "\n") : playerId);
    }

    private static CombinedText Describe(string playerId) =>
        Phrases.SettingsInfo(CombinedText.Untranslated(playerId), CombinedText.Untranslated(BuildInfo.ApplicationVersion));

    /// <summary>Copies the player's ID and the game's version. Players need them when they write to the developers, and the ID is tedious to type.</summary>
    private void OnTapPlayerID()
    {
        Stage.Input.Clipboard.Text = $"{Describe(CharacterManager.Player.PlayerId)}";
        _info.Phrase = Phrases.ButtonCopied;
    }

    /// <summary>Builds the rows with the switches and the player's name.</summary>
    private Stagenode BuildRows() => new("Switches", Rect.Around(0, 0, PopupFrame.ContentWidth, 0))
    {
        new Picture(SlabArt.Socket),
        new VerticalGroup { Padding = new(0, RowInset / 2) },
        BuildRow(MenuIcons.Sound, Phrases.SettingsSounds, _sfx),
        BuildRow(MenuIcons.Music, Phrases.SettingsMusic, _music),
        _vibrationRow,
        BuildRow(MenuIcons.FullScreen, Phrases.SettingsFullScreen, _fullScreen),
        _testStoreRow,
        BuildNameRow(),
    };

    private static Stagenode BuildRow(Sprite icon, CombinedText name, Switch control) =>
        BuildRow(icon, new Label(name, Typography.Plain) { Align = TextAlign.Left, Fit = TextFit.Shrink }, control.PreferredSize.X, control);

    /// <param name="controls">The controls at the right end of the row. Only one of them is shown at a time.</param>
    private static Stagenode BuildRow(Sprite icon, Label name, float controlWidth, params ReadOnlySpan<Stagenode> controls)
    {
        const float right = PopupFrame.ContentWidth / 2 - RowInset, left = -right, nameLeft = left + IconSize + Grid.Gap;
        var nameRight = right - controlWidth - Grid.Gap;
        var row = new Stagenode((name.Phrase as CombinedText)?.ToEnglish() ?? "", Rect.Around(0, 0, PopupFrame.ContentWidth, RowHeight))
        {
            new Stagenode("Sign", Rect.Around(left + IconSize / 2, 0, IconSize, IconSize)) { new Picture(icon) { Color = Typography.Soft } },
            new Stagenode("Name", new Rect(nameLeft, -32, nameRight - nameLeft, 64)) { name },
            new RtlLayout(),
        };
        foreach (var control in controls)
        {
            control.Position = new(right - controlWidth / 2, 0);
            row.Add(control);
        }
        return row;
    }

    /// <summary>Builds the row with the player's name, and a button to change it. Until that is unlocked, the row shows the required level instead.</summary>
    private Stagenode BuildNameRow()
    {
        var controlArea = Rect.Around(0, 0, 264, 88);
        var change = new SideButton(Phrases.SettingsChange, () => UIService.ShowPopup(PopupMenu.UserNameInput)).In(controlArea);
        var level = new IconLabel { Icon = { Sprite = IconArt.Lock, Color = Typography.Soft } };
        level.Label.Phrase = Phrases.CardLock(NameUnlockLevel);
        level.Label.Style = Typography.Plain with { Color = Typography.Soft };
        var locked = new Stagenode("Locked", controlArea) { level };
        locked.Active = false;
        var row = BuildRow(MenuIcons.Friends, _name, controlArea.Width, change, locked);
        row.Add(new ChangeUsernameSettingsButtonDisplay { UnlockLevel = NameUnlockLevel, ChangeUsernameEnabled = change, ChangeUsernameDisabled = locked });
        return row;
    }

    /// <summary>Builds the button for contacting the developers, if there is an address for it.</summary>
    private IEnumerable<Stagenode> BuildContactButton()
    {
        if (EMailManager.SupportEmail != null)
            yield return new SideButton(Phrases.SettingsContact, ToggleEmailContact) { Icon = MenuIcons.Mail }.In(ButtonArea);
    }

    /// <summary>Builds a row of buttons for the game's pages on other sites, if there are any.</summary>
    private static IEnumerable<Stagenode> BuildPages()
    {
        const float side = 96, step = side + 2 * Grid.Gap;
        var pages = URLs.Read(Stage.Current.Resources);
        if (pages.Count == 0) yield break;
        var row = new Stagenode("Pages", Rect.Around(0, 0, PopupFrame.ContentWidth, side));
        for (var i = 0; i < pages.Count; i++)
        {
            var (icon, link) = pages[i];
            var x = (i - (pages.Count - 1) / 2f) * step;
            row.Add(new RoundButton(icon, () => Stage.Current.OpenLink(link)).In(Rect.Around(x, 0, side, side)));
        }
        yield return row;
    }

    private static void Apply(Action<bool> set, bool isOn)
    {
        set(isOn);
        SettingsManager.Instance?.ApplySettings();
    }

    /// <summary>Asks for the player's consent again, so that they can change their answer.</summary>
    private async void ToggleGDPR() => await GameSettings.LoadAndShowCmpFlow();

    /// <summary>Starts an email to the developers.</summary>
    private void ToggleEmailContact() => Mail.ContactSupport(CharacterManager.Player.PlayerId);

    private void ClosePopup() => UIService.GoBackPopup();
}
