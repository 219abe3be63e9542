using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Economy.StandIns;
using Varnolo.Players;
using Varnolo.Settings;
using Varnolo.Tracking;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Popups;

/// <summary>What the player can choose at any time, and the ways to the people behind the game.</summary>
public sealed partial class SettingsPopup : View, IView<PopupMenu>
{
    private const float RowHeight = 124, RowInset = 32, SignSize = 64;

    private static readonly Rect Way = Rect.Around(0, 0, 480, 2 * Words.Line);

    private readonly Switch _sfx = new(), _music = new(), _vibration = new(), _testStore = new();
    private readonly Stagenode _privacy;
    private readonly Label _info = new(Words.Caption);

    [Injected] private partial GameSettings GameSettings { get; }
    [Injected] private partial EMailManager Mail { get; }
    [Injected] private partial IUserConsent Consent { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial StandInAnswers Answers { get; }

    public SettingsPopup()
    {
        _sfx.Changed = isOn => Apply(GameSettings.SetSFX, isOn);
        _music.Changed = isOn => Apply(GameSettings.SetMusic, isOn);
        _vibration.Changed = isOn => Apply(GameSettings.SetVibration, isOn);
        _testStore.Changed = isOn => Answers.HasTestStore = isOn;
        _privacy = new SideButton(Phrases.SettingsPrivacy, ToggleGDPR) { Sign = Signs.Shield }.In(Way);
        Content = new PopupFrame(Phrases.SettingsTitle)
        {
            Body =
            [
                new("Switches", Rect.Around(0, 0, PopupFrame.Room, 4 * RowHeight + RowInset))
                {
                    new Picture(SlabArt.Socket),
                    BuildRow(0, Signs.Sound, Phrases.SettingsSounds, _sfx),
                    BuildRow(1, Signs.Music, Phrases.SettingsMusic, _music),
                    BuildRow(2, Signs.Vibration, Phrases.SettingsVibration, _vibration),
                    BuildRow(3, Signs.Shop, Phrases.SettingsTestStore, _testStore),
                },
                _privacy,
                new SideButton(Phrases.SettingsHowToPlay, () => UIService.ShowPopup(PopupMenu.HowToPlay)) { Sign = Signs.Mystery }.In(Way),
                new SideButton(Phrases.SettingsContact, ToggleEmailContact) { Sign = Signs.Mail }.In(Way),
                new("Pages", Rect.Around(0, 0, PopupFrame.Room, 96)) { URLs.All.Select(BuildPageButton) },
                new("Info", Rect.Around(0, 0, PopupFrame.Room, 88)) { _info },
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

    public override bool GoBack()
    {
        ClosePopup();
        return true;
    }

    protected override void EnableView()
    {
        Show(GameSettings.Sfx, GameSettings.Music, GameSettings.Vibration, Answers.HasTestStore, CharacterManager.Player.PlayerId);
        _privacy.Active = Consent.IsGdprRegion;
        base.EnableView();
    }

    internal void Show(bool hasSounds, bool hasMusic, bool vibrates, bool hasTestStore, string playerId)
    {
        (_sfx.IsOn, _music.IsOn, _vibration.IsOn, _testStore.IsOn) = (hasSounds, hasMusic, vibrates, hasTestStore);
        _info.Says = Phrases.SettingsInfo(CombinedText.Untranslated(playerId), CombinedText.Untranslated(BuildInfo.ApplicationVersion));
    }

    private static Stagenode BuildRow(int index, Sprite sign, CombinedText name, Switch control)
    {
        var edge = PopupFrame.Room / 2 - RowInset;
        return new(name.ToEnglish(), Rect.Around(0, (1.5f - index) * RowHeight, PopupFrame.Room, RowHeight))
        {
            new Stagenode("Sign", Rect.Around(-edge + SignSize / 2, 0, SignSize, SignSize)) { new Picture(sign) { Color = Words.Soft } },
            new Stagenode("Name", Rect.Around(0, 0, 2 * (edge - SignSize - Grid.Gap), 64)) { new Label(name, Words.Plain) { Align = TextAlign.Left } },
            control.In(Rect.Around(new Vector2(edge - control.PreferredSize.X / 2, 0), control.PreferredSize)),
        };
    }

    private static Stagenode BuildPageButton((Sprite Sign, string Link) page, int index)
    {
        const float step = 96 + 2 * Grid.Gap;
        return new RoundButton(page.Sign, () => Stage.Current.OpenLink(new(page.Link))).In(Rect.Around((index - (URLs.All.Count - 1) / 2f) * step, 0, 96, 96));
    }

    private static void Apply(Action<bool> set, bool isOn)
    {
        set(isOn);
        SettingsManager.Instance?.ApplySettings();
    }

    private async void ToggleGDPR() => await GameSettings.LoadAndShowCmpFlow();

    private void ToggleEmailContact() => Mail.SendSupportEmail(EMailManager.BuildEmailBody(Mail.DescribeGame(CharacterManager.Player.PlayerId)));

    private void ClosePopup() => UIService.GoBackPopup();
}
